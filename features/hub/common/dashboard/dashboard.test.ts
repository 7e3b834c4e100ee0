/*
 * Checks the dashboard's calculations on plain data, without a page: reading stored layouts,
 * placing and folding cards, turning pixels into cells, and the look of boards. Most layouts here
 * are small literals whose results can be worked out by hand on a grid of 24 columns. Stored
 * layouts go through one shared reader, whose counter for new board ids runs on from test to test.
 * Several cases feed a result back in, to show that reading twice or undoing a step ends where it
 * began.
 */
import { expect, test } from 'vitest';
import { PRESET_MODULES } from '#vault/common/universe-manifest.ts';
import {
  appearanceOfBoard,
  normalizeDashboardAppearance,
  setBoardOverride,
  writeAppearanceValue,
} from './appearance.ts';
import { foldEmptyRows } from './folding.ts';
import { cellToPixels, gestureTarget, rowHeightOf } from './geometry.ts';
import { configIn, parseDashboardLayout, withCardSetting } from './layout.ts';
import { presetLayout } from './modules.ts';
import { inLanes, lanesFor } from './narrow.ts';
import {
  type Box,
  firstFreeSlot,
  placeAsBefore,
  placeMovedWidget,
  placementsOverlap,
  placeSteppedWidget,
  type WidgetPlacement,
} from './placement.ts';

/**
 * Never set back, so the number in a new id depends on which tests ran before. Expectations should
 * match only the "d" in front.
 */
let made = 0;
const read = (stored: unknown) =>
  parseDashboardLayout(stored, {
    // Any id that starts with "future" plays a card this version does not know.
    isKnown: (id) => !id.startsWith('future'),
    newBoardId: () => `d${++made}`,
  });
/**
 * The default stands in for undefined only, so the null of the first case below really reaches the
 * reader as a version.
 */
const boardOf = (widgets: unknown[], v: unknown = 2) => read({ v, tabs: [{ id: 'a', widgets }] })!;

test.each([
  ['of the first version, in cells of twice the size', null, { x: 2, y: 0, w: 12, h: 6 }],
  ['of this version', 2, { x: 1, y: 0, w: 6, h: 4 }],
  ['of a later version, whose cells are not doubled', 3, { x: 1, y: 0, w: 6, h: 4 }],
])('a layout %s', (_case, v, box) => {
  // Nothing lies above the card, so y goes from 2 to 0 in each case. The height of 3 is raised to
  // the least of 4, or doubled to 6 in the first version.
  const { tabs } = boardOf([{ id: 'clock', x: 1, y: 2, w: 6, h: 3 }], v);
  expect(tabs[0]!.widgets).toEqual([{ id: 'clock', ...box }]);
});

test('a damaged layout is repaired, and no card loses its settings', () => {
  const cfg = { path: 'a.png', size: 4 };
  // Each card is wrong in several ways: x is no number, 30 columns are more than 24, the height is
  // missing, and they share one row. There is also one more than a board shows.
  const many = Array.from({ length: 13 }, (_, i) => ({ id: `image#${i}`, x: 'left', y: 0, w: 30 }));
  const stored = {
    v: 2,
    activeId: 'gone',
    tabs: ['no board', { id: 'a', widgets: [{ id: 'future', cfg }, null, ...many] }, { id: 'a' }],
  };
  // Cards get the path without the size, yet the untouched `cfg` has to survive in `kept`, as
  // checked below.
  expect(configIn(stored, 'future')).toEqual({ path: 'a.png' }); // as cards read them
  const layout = read(stored)!;
  const [first, second] = layout.tabs;
  expect(layout.activeId).toBe('a');
  // The text among the tabs is dropped, and the second board named "a" gets a new id, as two
  // boards cannot share one.
  expect(second).toMatchObject({ id: expect.stringMatching(/^d/), name: '', widgets: [] });
  expect(first!.widgets).toHaveLength(12);
  // Full width leaves no room side by side, so the cards stack in steps of 4 rows.
  for (const [i, one] of first!.widgets.entries()) {
    expect(one).toMatchObject({ x: 0, w: 24, h: 4, y: i * 4 });
  }
  // An unknown card and the thirteenth image are set aside with their settings; the null entry is
  // gone.
  expect(first!.kept?.map(({ id }) => id)).toEqual(['future', 'image#12']);
  expect(first!.kept![0]!.cfg).toEqual(cfg);
  // Reading what was already repaired must change nothing, or a layout would drift with each load.
  expect(read(JSON.parse(JSON.stringify(layout)))).toEqual(layout);
  expect(read({ v: 2, tabs: [] })).toBeNull();
});

test('a moved card keeps its place, and the others flow around it', () => {
  const cards = [
    { id: 'a', x: 0, y: 0, w: 12, h: 4 },
    { id: 'b', x: 12, y: 0, w: 12, h: 4 },
    { id: 'c', x: 0, y: 4, w: 24, h: 4 },
  ];
  // The card now covers columns 6 to 17 in rows 1 to 4. Card a overlaps it and has only one free
  // row above, so it goes to row 5 and pushes c to row 9.
  const moved = placeMovedWidget(cards, { ...cards[1]!, x: 6, y: 1 });
  expect(Object.fromEntries(moved.map(({ id, x, y }) => [id, [x, y]]))).toEqual({
    b: [6, 1],
    a: [0, 5],
    c: [0, 9],
  });
  expect(moved.some((one) => moved.some((two) => one !== two && placementsOverlap(one, two)))).toBe(
    false,
  );
  // Uses the cards before the move, which fill rows 0 to 7 completely, so the first free corner is
  // in row 8.
  expect(firstFreeSlot(cards, 4, 4)).toEqual({ x: 0, y: 8 });
});

test('a card passes by keyboard what lies above and below it', () => {
  const stack = ['a', 'b', 'c'].map((id, at) => ({ id, x: 0, y: 4 * at, w: 24, h: 4 }));
  const orderAfter = (cards: readonly WidgetPlacement[], id: string, dy: number) =>
    placeSteppedWidget(cards, cards.find((card) => card.id === id)!, [0, dy]);
  // A step of one cell would leave a overlapping b, so a passes the whole card and b moves up to
  // row 0.
  const down = orderAfter(stack, 'a', 1);
  expect(down.map(({ id, y }) => `${id}${y}`)).toEqual(['b0', 'a4', 'c8']);
  expect(orderAfter(down, 'a', -1)).toEqual(stack);
  // The top card has nothing to pass, so the step changes nothing.
  expect(orderAfter(stack, 'a', -1)).toEqual(stack);
});

test('a move that is taken back leaves alone what else was done since', () => {
  const before = ['a', 'b'].map((id, at) => ({ id, x: 8 * at, y: 0, w: 8, h: 4 }));
  // Card a takes the place of b, which has to give way.
  const moved = placeMovedWidget(before, { ...before[0]!, x: 8 });
  const added = { id: 'new', x: 0, y: 0, w: 8, h: 4 }; // where the first card lay
  const board = { id: 'home', name: '', widgets: [...moved, added] };
  const { widgets } = withCardSetting(board, 'a', 'path', 'Tea.md');
  // Both old cards return to their places and a keeps the setting made since. The new card lies
  // where a belongs, so it moves down to row 4.
  expect(placeAsBefore(widgets, before)).toEqual([
    { ...before[0], cfg: { path: 'Tea.md' } },
    before[1],
    { ...added, y: 4 },
  ]);
});

test('what the pointer does becomes cells, within what a card may be', () => {
  const canvas = { width: 960, rowHeight: 31 };
  const card = { id: 'a', x: 2, y: 1, w: 6, h: 6 };
  const { width, height } = cellToPixels(card, canvas);
  // A column is (960 + 14) / 24, about 40.6 pixels. The card starts at 81.2, and 81 more make
  // 162.2, which is column 4. The upward move would end above the board and stops at row 0.
  expect(gestureTarget('move', card, { dx: 81, dy: -400 }, canvas)).toMatchObject({ x: 4, y: 0 });
  const smallest = gestureTarget('resize', card, { dx: -width, dy: -height }, canvas);
  expect(smallest).toMatchObject({ x: 2, w: 4, h: 4 });
  // Of 1000 - 200 - 30 = 770 pixels, 10 rows get 77 each, less the gap 63, held to the usual 31.
  // With 19 rows, 40 - 14 gives 26, the least allowed. With 20 it would be 24, so the usual height
  // returns.
  const fitted = [10, 19, 20].map((h) => rowHeightOf(true, [{ ...card, y: 0, h }], 200, 1000));
  expect(fitted).toEqual([31, 26, 31]); // the last one would still scroll
});

test('the modules of a preset fill the first board from its top left corner', () => {
  const places = (preset: keyof typeof PRESET_MODULES, isKnown?: (id: string) => boolean) =>
    presetLayout(preset, PRESET_MODULES[preset], isKnown).map(
      ({ id, x, y, w, h }) => `${id} ${x},${y} ${w}x${h}`,
    );
  // The third card is 12 wide and does not fit in the 6 columns left beside firmware, so it starts
  // a new row. The smaller fourth card then fills that gap.
  expect(places('build')).toEqual([
    ...['decisions 0,0 12x6', 'firmware 12,0 6x6', 'projects 0,6 12x6'],
    ...['resurface 18,0 6x6', 'tensions 12,6 6x6', 'activity 18,6 6x6'],
  ]);
  expect(places('learn')).toEqual([
    ...['flashcards 0,0 6x12', 'coverage 6,0 12x6', 'resurface 18,0 6x6'],
    ...['activity 6,6 6x6', 'atomq 12,6 12x6', 'questions 0,12 6x6'],
  ]);
  // An unknown module leaves no hole: the next one takes the corner.
  expect(places('build', (id) => id !== 'decisions')[0]).toBe('firmware 0,0 6x6');
});

test('rows that only empty cards fill are left out', () => {
  const box = (id: string, x: number, y: number, w: number, h: number) => ({ id, x, y, w, h });
  const board = [
    ...[box('ritual', 0, 0, 14, 8), box('cards', 14, 0, 10, 8)],
    ...[box('tensions', 0, 8, 24, 6), box('goals', 0, 14, 24, 7)],
  ];
  const rows = (...empty: [string, number][]) =>
    foldEmptyRows(board, new Map(empty)).map(({ y, h }) => `${y}+${h}`);
  // Ritual needs 3 rows and cards only 2, but they lie side by side, so both get 3. What follows
  // moves up: tensions to row 3 with 2 rows, goals to row 5.
  expect(rows(['ritual', 3], ['cards', 2], ['tensions', 2])).toEqual(['0+3', '0+3', '3+2', '5+7']);
  // Ritual has data here and keeps its 8 rows, and cards beside it does too. Asking for 9 rows
  // does not make goals higher than its 7.
  expect(rows(['cards', 2], ['goals', 9])).toEqual(['0+8', '0+8', '8+6', '14+7']);
  // Rows without any card are kept, so the gap above the clock stays.
  const lowered = [box('clock', 0, 2, 6, 6)]; // where its user left it
  expect(foldEmptyRows(lowered, new Map())).toEqual(lowered);
});

test('a look of the first version, with one board that differs', () => {
  // No version is given, so the flat opacity and blur are read as the base beneath the stored
  // groups.
  const look = normalizeDashboardAppearance({
    cardOpacity: 40,
    blur: 10,
    userName: 'Ada'.repeat(20),
    style: { radius: '40' },
    header: { align: 'center', logoSize: '200', titleSize: 'abc' },
    boards: {
      home: { header: { align: 'left', nonsense: 1 }, background: { image: null } },
      empty: { style: {} },
    },
  });
  expect(look).toMatchObject({
    userName: 'Ada'.repeat(20).slice(0, 40),
    header: { align: 'center', logoSize: 96, titleSize: 28 },
    style: { cardOpacity: 40, blur: 65, radius: 32 },
    background: { image: null, blur: 10 },
    boards: { home: { header: { align: 'left' } } },
  });
  // Compared exactly, unlike above: the unknown field and the board without values must be gone,
  // while the null image must remain.
  expect(look.boards).toEqual({
    home: { header: { align: 'left' }, background: { image: null } },
  });
  const withImage = { ...look, background: { ...look.background, image: 'sea.jpg' } };
  expect(appearanceOfBoard(withImage, 'home').background.image).toBeNull();
  expect(appearanceOfBoard(withImage, 'other').background.image).toBe('sea.jpg');
});

test('a value of one board leaves the others alone, and goes again', () => {
  const look = normalizeDashboardAppearance(null);
  const own = setBoardOverride(look, 'b', 'style', 'blur', 20);
  // The board has a blur of its own by now, so this changes that one and not the common value.
  const changed = writeAppearanceValue(own, 'b', 'style', 'blur', 30);
  expect(appearanceOfBoard(changed, 'b').style.blur).toBe(30);
  expect(appearanceOfBoard(changed, 'a').style.blur).toBe(65);
  // Equal to the start only if the emptied group and then the emptied board are removed as well.
  expect(setBoardOverride(changed, 'b', 'style', 'blur')).toEqual(look);
});

test('on a narrow page the cards lie in fewer columns, arranged apart from the full page', () => {
  const build = presetLayout('build', PRESET_MODULES.build);
  const places = (widgets: readonly Box[]) => widgets.map(({ x, y, w }) => `${x},${y} ${w}`);
  // Undefined means that the full page arrangement is used.
  expect([1000, 800, 500, 320].map((width) => lanesFor(build, width))).toEqual([
    ...[undefined, 3, 2, 1],
  ]);
  expect(lanesFor([{ id: 'a', x: 0, y: 0, w: 12, h: 4 }], 500)).toBeUndefined();
  const shown = inLanes(build, 2);
  // Each of the six cards becomes 12 columns wide, half of the 24, so they lie in pairs.
  expect(places(shown)).toEqual(['0,0 12', '12,0 12', '0,6 12', '12,6 12', '0,12 12', '12,12 12']);
  const wide = inLanes([...build, { id: 'clock', x: 0, y: 12, w: 8, h: 6 }], 2);
  expect(places(wide).at(-1)).toBe('0,18 24'); // nothing stands beside it
  // Puts the last card at the top right, an arrangement for two lanes that differs from the
  // computed one.
  const moved = placeMovedWidget(shown, { ...shown[5]!, y: 0 });
  const layout = read({ v: 2, tabs: [{ id: 'a', widgets: build, narrow: { 2: moved } }] })!;
  const [board] = layout.tabs;
  // A stored narrow arrangement must not change the cards of the full page.
  expect(board!.widgets).toEqual(boardOf(build).tabs[0]!.widgets);
  // The stored arrangement now names a card that is gone and lacks one that is new.
  const added = [...build, { id: 'clock', x: 0, y: 12, w: 8, h: 6 }].slice(1);
  const again = inLanes(added, 2, board!.narrow![2]);
  // Cards that are still there keep their narrow places despite both changes.
  expect(again.find(({ id }) => id === moved[1]!.id)).toMatchObject({ x: 12, y: 0 });
  // Five old cards and the new one; the removed card does not come back from the stored
  // arrangement.
  expect(again).toHaveLength(6);
  expect(again.some((a) => again.some((b) => a !== b && placementsOverlap(a, b)))).toBe(false);
});
