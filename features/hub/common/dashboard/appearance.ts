// How the home page is dressed: values for all boards, and what single boards say otherwise.

import { isNumber, recordOf } from '#base/common/records.ts';

/**
 * The four groups hold the values for all boards, and `boards` holds only what differs. What one
 * board really looks like comes from appearanceOfBoard, which lays the two over each other.
 */
export interface DashboardAppearance {
  v: 2;
  /** Greeted by it. */
  userName: string;
  header: {
    showTitle: boolean;
    showSearch: boolean;
    /** In place of "Welcome back"; empty for that. */
    titleText: string;
    showLogo: boolean;
    logoSize: number;
    logoImage: string | null;
    align: Alignment;
    barAlign: Alignment;
    titleSize: number;
    gap: number;
  };
  layout: {
    /** 0 for no limit. */
    contentWidth: number;
    fitToPage: boolean;
  };
  /** Opacity and blur in percent. */
  style: { cardOpacity: number; blur: number; radius: number; border: number };
  background: { image: string | null; blur: number };
  /**
   * Sparse: normalizing and withOverrides both leave out a board that has no values of its own.
   */
  boards: Readonly<Record<string, BoardOverrides>>;
}

type Alignment = 'left' | 'center';
/**
 * Written out apart from APPEARANCE_GROUPS, so a new group has to be added to both.
 */
export type AppearanceGroup = 'header' | 'layout' | 'style' | 'background';
/**
 * An absent field follows all boards. A null image is a value of its own and means that this board
 * has none.
 */
export type BoardOverrides = {
  readonly [Group in AppearanceGroup]?: Partial<DashboardAppearance[Group]>;
};
/** Of one board, its own values laid over those of all. */
export type BoardAppearance = Pick<DashboardAppearance, AppearanceGroup>;

/**
 * readGroups builds its result from this list and casts it, so the compiler would not notice a
 * group that is missing here.
 */
export const APPEARANCE_GROUPS = ['header', 'layout', 'style', 'background'] as const;

const USER_NAME_LENGTH = 40;
const TITLE_LENGTH = 120;

/**
 * Also decides what is read: a stored field without an entry here is dropped. A new number needs a
 * line in APPEARANCE_BOUNDS as well, and a new text needs its own case in readField, or it is read
 * as an alignment.
 */
const DEFAULTS: DashboardAppearance = {
  v: 2,
  userName: '',
  header: {
    showTitle: true,
    showSearch: true,
    titleText: '',
    showLogo: true,
    logoSize: 28,
    logoImage: null,
    align: 'left',
    barAlign: 'left',
    titleSize: 28,
    gap: 18,
  },
  layout: { contentWidth: 0, fitToPage: false },
  style: { cardOpacity: 62, blur: 65, radius: 18, border: 1 },
  background: { image: null, blur: 55 },
  boards: {},
};

/** The least and the most that each number may be. */
export const APPEARANCE_BOUNDS: Readonly<Record<string, readonly [low: number, high: number]>> = {
  'header.logoSize': [16, 96],
  'header.titleSize': [12, 48],
  'header.gap': [0, 64],
  'layout.contentWidth': [0, 2400],
  'style.cardOpacity': [0, 100],
  'style.blur': [0, 100],
  'style.radius': [0, 32],
  'style.border': [0, 3],
  'background.blur': [0, 100],
};

/** Complete, whatever was stored. */
export function normalizeDashboardAppearance(value: unknown): DashboardAppearance {
  const stored = recordOf(value);
  // Values of the flat first version become the base, so they count only where the stored groups
  // say nothing valid.
  const base = stored.v === 2 ? DEFAULTS : fromFlatRecord(stored);
  const global = readGroups(stored, base);
  const boards: Record<string, BoardOverrides> = {};
  for (const [id, overrides] of Object.entries(recordOf(stored.boards))) {
    // Needs the finished global values, since they are the fallback for what a board has stored in
    // unreadable form.
    const own = id === '' ? {} : readOverrides(recordOf(overrides), global);
    if (Object.keys(own).length > 0) boards[id] = own;
  }
  return { v: 2, userName: readUserName(stored.userName), ...global, boards };
}

/**
 * Cuts but does not trim; greetingWithName trims when the name is shown.
 */
export function readUserName(value: unknown): string {
  return typeof value === 'string' ? value.slice(0, USER_NAME_LENGTH) : '';
}

/** A number, or a text that is one, within the bounds; anything else gives the fallback. */
export function clampAppearanceNumber(
  value: unknown,
  [low, high]: readonly [number, number],
  fallback: number,
): number {
  // Number('') is 0, so blank text is kept out here and ends at the fallback instead of the lower
  // bound.
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  // Rounded first, then held within the bounds: '200' within 16 to 96 gives 96, while 'abc' gives
  // the fallback.
  return isNumber(number) ? Math.min(high, Math.max(low, Math.round(number))) : fallback;
}

export function appearanceOfBoard(
  appearance: DashboardAppearance,
  boardId: string,
): BoardAppearance {
  // Undefined for a board without overrides, and spreading that adds nothing. A null image of the
  // board does replace the common one.
  const own = appearance.boards[boardId];
  const { header, layout, style, background } = appearance;
  return {
    header: { ...header, ...own?.header },
    layout: { ...layout, ...own?.layout },
    style: { ...style, ...own?.style },
    background: { ...background, ...own?.background },
  };
}

export function hasBoardOverride(
  { boards }: DashboardAppearance,
  boardId: string,
  group: AppearanceGroup,
  field: string,
): boolean {
  // Asks whether the field is there, not what it holds, so null or a value equal to the common one
  // still counts as the board's own.
  return Object.hasOwn(boards[boardId]?.[group] ?? {}, field);
}

/** Without a value, the board follows the others again. */
export function setBoardOverride(
  appearance: DashboardAppearance,
  boardId: string,
  group: AppearanceGroup,
  field: string,
  value?: unknown,
): DashboardAppearance {
  // Spreading makes a copy, so the given appearance stays unchanged, and also copes with a board
  // or group that has no overrides yet.
  const { [field]: _old, ...rest } = { ...appearance.boards[boardId]?.[group] } as Fields;
  const fields: Fields = value === undefined ? rest : { ...rest, [field]: value };
  // A group that loses its last field is left out as a whole. withOverrides can then see that
  // nothing remains and drop the board too.
  const { [group]: _group, ...others } = appearance.boards[boardId] ?? {};
  const isEmpty = Object.keys(fields).length === 0;
  return withOverrides(appearance, boardId, isEmpty ? others : { ...others, [group]: fields });
}

/** Undefined overrides let the board follow the others in everything. */
export function withOverrides(
  appearance: DashboardAppearance,
  boardId: string,
  overrides: BoardOverrides = {},
): DashboardAppearance {
  const { [boardId]: _old, ...boards } = appearance.boards;
  const isEmpty = Object.keys(overrides).length === 0;
  return { ...appearance, boards: isEmpty ? boards : { ...boards, [boardId]: overrides } };
}

/** The board's own value where it has one for the field, else the one of all boards. */
export function writeAppearanceValue(
  appearance: DashboardAppearance,
  boardId: string,
  group: AppearanceGroup,
  field: string,
  value: unknown,
): DashboardAppearance {
  // Never starts an override: without one, the change goes to all boards. Neither path clamps the
  // value; bounds are applied on normalizing.
  if (hasBoardOverride(appearance, boardId, group, field)) {
    return setBoardOverride(appearance, boardId, group, field, value);
  }
  return { ...appearance, [group]: { ...appearance[group], [field]: value } };
}

/** With every picture where `follow` says that it lies now; the same value when none moved. */
export function withMovedImages(
  appearance: DashboardAppearance,
  follow: (path: string) => string | undefined,
): DashboardAppearance {
  let hasMoved = false;
  // The reviver visits every nested field, so pictures in the overrides of single boards are found
  // along with the common ones.
  const moved = JSON.parse(JSON.stringify(appearance), (field, value) => {
    // `follow` gets the path without leading slashes. What it returns is stored as it is.
    const path = isImage(field) && typeof value === 'string' && follow(value.replace(/^\/+/, ''));
    hasMoved ||= Boolean(path);
    return path || value;
  });
  // The parsed copy is a new object even if nothing changed, so the original goes back to let
  // callers compare by identity.
  return hasMoved ? moved : appearance;
}

export function greetingWithName(greeting: string, name: string): string {
  return name.trim() ? `${greeting}, ${name.trim()}` : greeting;
}

type Fields = Record<string, unknown>;

/** The first version knew an image, its blur and the opacity of the cards. */
function fromFlatRecord({ image, blur, cardOpacity }: Fields): DashboardAppearance {
  const { style, background } = DEFAULTS;
  // A blur alone does not count as a look of the first version; without image and opacity the
  // defaults stand.
  if (image === undefined && cardOpacity === undefined) return DEFAULTS;
  const percent = [0, 100] as const;
  const opacity = clampAppearanceNumber(cardOpacity, percent, style.cardOpacity);
  // The old blur belongs to the background. That of the cards keeps its default.
  return {
    ...DEFAULTS,
    style: { ...style, cardOpacity: opacity },
    background: {
      image: typeof image === 'string' && image ? image : null,
      blur: clampAppearanceNumber(blur, percent, background.blur),
    },
  };
}

function readGroups(stored: Fields, base: BoardAppearance): BoardAppearance {
  const groups = APPEARANCE_GROUPS.map((group) => {
    const values = recordOf(stored[group]);
    // Goes through the fields of the base, not the stored ones, so the result is complete and
    // unknown fields fall away.
    const fields = Object.entries(base[group]).map(([field, fallback]) => [
      field,
      readField(`${group}.${field}`, values[field], fallback),
    ]);
    return [group, Object.fromEntries(fields)];
  });
  return Object.fromEntries(groups) as BoardAppearance;
}

function readOverrides(stored: Fields, global: BoardAppearance): BoardOverrides {
  const read = readGroups(stored, global);
  const groups = APPEARANCE_GROUPS.flatMap((group) => {
    const values = recordOf(stored[group]);
    // The reading above is complete, so this keeps only the fields the board itself has stored.
    // One with an unreadable value stays its own, holding the common value.
    const own = Object.entries(read[group]).filter(([field]) => Object.hasOwn(values, field));
    // Here, null is a value: this board has no image.
    const fields = own.map(([field, value]) => [
      field,
      isImage(field) && values[field] === null ? null : value,
    ]);
    return fields.length > 0 ? [[group, Object.fromEntries(fields)]] : [];
  });
  return Object.fromEntries(groups) as BoardOverrides;
}

/**
 * The order matters: bounds by full name come first, then the type of the fallback, then the named
 * texts and images. What is left is taken for an alignment.
 */
function readField(name: string, value: unknown, fallback: unknown): unknown {
  const bounds = APPEARANCE_BOUNDS[name];
  if (bounds) return clampAppearanceNumber(value, bounds, fallback as number);
  if (typeof fallback === 'boolean') return typeof value === 'boolean' ? value : fallback;
  if (name === 'header.titleText') {
    return typeof value === 'string' ? value.slice(0, TITLE_LENGTH) : fallback;
  }
  // Empty text is no image and gives the fallback, as null does. readOverrides puts a board's null
  // back afterwards.
  if (isImage(name)) return typeof value === 'string' && value ? value : fallback;
  return value === 'left' || value === 'center' ? value : fallback;
}

/**
 * Takes both forms in use here, the bare field as in "image" and the full name as in
 * "background.image".
 */
function isImage(field: string): boolean {
  return /(?:^|\.)(?:logoImage|image)$/.test(field);
}
