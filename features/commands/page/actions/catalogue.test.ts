/*
 * Tests the catalogue of actions against a window whose abilities can be changed. The ports given
 * to the dispatcher decide what the palette, the search and the model's call forms contain, and
 * every test starts with all of them present. The remaining cases check how requests in several
 * languages lead to an action, and how parameters are read, refused and described.
 */
import { beforeEach, expect, test } from 'vitest';
import { runActionSchemas } from './call-schemas.ts';
import { APP_ACTIONS, findAction, PALETTE_ORDER, paletteActions } from './catalogue.ts';
import { installActionDispatcher, offeredActions } from './offered.ts';
import { describeActionParams, type ParamFormats, validateActionParams } from './params.ts';
import type { ActionPorts } from './ports.ts';
import { searchActions } from './search.ts';

/**
 * Collected from the actions themselves, so a port that a new action needs is present without a
 * change here.
 */
const needed = APP_ACTIONS.flatMap((action) => (action.kind === 'runnable' ? action.needs : []));
const everyPort: ActionPorts = {
  ...Object.fromEntries(needed.map((port) => [port, () => {}])),
  // Has to return true, and so replaces the empty function that may stand under this name:
  // `undefined` would read as no selection.
  hasSelection: () => true,
};

// The dispatcher is shared by the whole module, and one test below installs a much smaller one;
// without this, later tests would inherit it.
beforeEach(() => installActionDispatcher({ ports: everyPort, servesTool: () => true }));

test('the command bar offers what the window can do at this moment', () => {
  const rows = (ports: ActionPorts) => paletteActions(ports).map(({ cmdk }) => cmdk?.id);
  expect(rows(everyPort)).toEqual(PALETTE_ORDER);
  const isUnselected = { ...everyPort, hasSelection: () => false };
  // The last two rows of the palette are those that need selected text.
  expect(rows(isUnselected)).toEqual(PALETTE_ORDER.slice(0, -2));
  expect(rows({ openMap() {}, showDashboard() {} })).toEqual(['a:dashboard', 'a:map']);
});

test('what has nothing behind it is neither found nor offered to a model', () => {
  // The actions without parameters share a single form, so ten forms are that one and nine for
  // actions that take some.
  expect([offeredActions().length, runActionSchemas().length]).toEqual([52, 10]);
  expect(searchActions('ouvre les tensions')[0]?.action.id).toBe('tensions.open');
  installActionDispatcher({ ports: { openNote() {}, showWriteHistory() {} } });
  expect(offeredActions().map(({ id }) => id)).toEqual(['note.open', 'history.open']);
  expect(searchActions('ouvre les tensions')).toEqual([]);
  // `note.open` takes a path and has its own form, which leaves `history.open` alone in the shared
  // one.
  expect(JSON.stringify(runActionSchemas().map(({ properties }) => properties.params))).toContain(
    '"enum":["history.open"]',
  );
});

// An `undefined` id means that nothing may be found: single words such as `notes` or `ajouter` are
// too vague to start an action.
test.each([
  ['ouvre les clés api', 'settings.open', 'keys'],
  ['open the map', 'map.open', undefined],
  ['renombra la nota', 'note.rename', undefined],
  ['passe en mode sombre', 'settings.open', 'appearance'],
  ['je veux donner mon avis', 'feedback.open', undefined],
  ['trie ma boîte de réception', 'revue.classify', undefined],
  ['haz un esquema de esta nota', 'visualize', undefined],
  ['notes', undefined, undefined],
  ['ajouter', undefined, undefined],
])('"%s" means %s', (text, id, section) => {
  const [hit] = searchActions(text, { surface: 'kivo' });
  expect([hit?.action.id, hit?.section]).toEqual([id, section]);
});

/**
 * Stands in for the real check of paths: it gives the trimmed path, or false to refuse it. ` a.md`
 * comes back as `a.md`, while `../a` lacks the ending and is refused.
 */
const formats: ParamFormats = { 'note-path': (path) => path.endsWith('.md') && path.trim() };

// Parameters may come as JSON text, as an object or as null. Small slips are mended, such as `KEYS
// ` for `keys` or 12 for `12`; an unknown name or value is refused with what would be allowed.
test.each([
  ['settings.open', '{"section":"KEYS "}', { section: 'keys' }],
  ['settings.open', null, {}],
  ['settings.open', { section: 'colors' }, /« section » = « colors » ; valeurs : appearance, /],
  ['settings.open', [1], /les paramètres doivent être un objet JSON$/],
  ['settings.open', { tab: 'keys' }, /« tab » inconnu ; paramètres permis : section$/],
  ['note.move', { path: ' a.md', folder: 12 }, { path: 'a.md', folder: '12' }],
  ['note.move', { path: 'a.md' }, /« folder » manquant \(le dossier/],
  ['note.open', { path: '../a' }, /« path » refusé : \.\.\/a$/],
])('%s with %j', (id, given, expected) => {
  const answer = validateActionParams(id, findAction(id)!.params, given, formats);
  if (expected instanceof RegExp) {
    expect(answer).toMatchObject({ error: expect.stringMatching(expected) });
  } else expect(answer).toEqual({ ok: true, values: expected });
});

test('parameters are described in a line', () => {
  // Spaces around the id do not keep the action from being found.
  const { params } = findAction(' visualize ')!;
  expect(describeActionParams(params)).toBe('path: chemin .md, passage?: string');
});
