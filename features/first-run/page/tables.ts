// What the first run asks and shows: the steps of the tours, the choices, the names it proposes.

import { KIVO_SHORTCUT_SPEC } from '#base/common/shortcuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import { stripFolderPrefix } from '#vault/common/structure/names.ts';
import { isAuxiliaryFolderName } from '#vault/common/structure/roles.ts';

export type TourSide = 'right' | 'bottom' | 'left' | 'top';

export interface TourStep {
  /** Also the stem of its texts. */
  key: string;
  /** Selector of what the step points at. */
  anchor?: string;
  placement?: TourSide;
  /** Opened for the step, and closed again after it. */
  reveal?: 'folder-tree';
  shortcut?: string;
  demo?: { open: string; close: string };
}

const DASHBOARD = '.vh-view[data-view="dashboard"]';

const TOUR_STEPS: readonly TourStep[] = [
  { key: 'welcome' },
  { key: 'dashboard', anchor: DASHBOARD, placement: 'left' },
  { key: 'tree', anchor: '#folder-tree', placement: 'right', reveal: 'folder-tree' },
  {
    key: 'cmdk',
    anchor: '#cmdbar.on .cmdbar-modal',
    placement: 'right',
    shortcut: 'mod+K',
    demo: { open: 'cmdk', close: '#cmdbar .cmdbar-backdrop' },
  },
  {
    key: 'flashcards',
    anchor: '#flashcards-reviewer.on',
    placement: 'left',
    demo: {
      open: '.vh-rail [data-action="open-sr"]',
      close: '#flashcards-reviewer .tx-close',
    },
  },
  { key: 'map3d', anchor: '.vh-rail [data-action="hide-hub"]', placement: 'right' },
  { key: 'settings', anchor: '.vh-rail [data-action="open-settings"]', placement: 'right' },
  { key: 'pdfDrop' },
  { key: 'resurface', shortcut: 'mod+alt+R' },
  { key: 'end' },
];

const FIRST_SESSION_TOUR_STEPS: readonly TourStep[] = [
  { key: 'fsCards', anchor: DASHBOARD, placement: 'left' },
  { key: 'fsDocument', anchor: '.dash-qa[data-act="qa:ingest"]', placement: 'bottom' },
  {
    key: 'fsNote',
    anchor: '.dash-qa[data-act="qa:newNote"]',
    placement: 'bottom',
    shortcut: 'mod+N',
  },
  {
    key: 'fsKivo',
    anchor: '#kivo-orb',
    placement: 'left',
    shortcut: KIVO_SHORTCUT_SPEC,
  },
];

export type TourVariant = keyof typeof TOURS;

export const TOURS = {
  full: TOUR_STEPS,
  'first-steps': FIRST_SESSION_TOUR_STEPS,
};

/** Pixels. */
export const TOUR_SPOT_PADDING = 8;
export const TOUR_BUBBLE_GAP = 18;
export const TOUR_ARROW_SIZE = 9;
export const TOUR_EDGE_MARGIN = 14;
/** A step waits for what it points at, then the tour goes on without it. */
export const TOUR_ANCHOR_POLL_MS = 140;
export const TOUR_ANCHOR_WAIT_MS = 2000;

export const ACTIVE_PROJECT_RANGES = ['0-1', '2-5', '6-15'] as const;
export const ONBOARDING_PERSONAS = [
  { id: 'student', goal: 'learn' },
  { id: 'researcher', goal: 'research' },
  { id: 'creator', goal: 'write' },
  { id: 'other', goal: 'other' },
] as const;

/** Subfolders named in the proposal for an existing vault; the others are counted. */
export const SUBFOLDER_PREVIEW_MAX = 3;

export function personaForGoal(goal: string): string | null {
  return ONBOARDING_PERSONAS.find((persona) => persona.goal === goal)?.id ?? null;
}

export function isChatsFolderName(name: string): boolean {
  return /^chats?$/i.test(name.trim());
}

const NUMBERED_NAME = /^\d+[. _-]/;

/** An inbox that looks like the other folders of the vault: numbered and in capitals as they are. */
export function inboxFolderNameFor(topFolders: readonly string[]): string {
  const names = topFolders.filter((name) => !isAuxiliaryFolderName(name));
  const most = (matches: (name: string) => boolean) =>
    names.length > 0 && names.filter(matches).length * 2 >= names.length;
  const isInCapitals = (name: string) =>
    /^\p{Lu}{2,}$/u.test(stripFolderPrefix(name).replace(/\P{L}/gu, ''));
  const word = most(isInCapitals) ? 'INBOX' : 'Inbox';
  const hasFirst = names.some((name) => /^00[. _-]/.test(name));
  return most((name) => NUMBERED_NAME.test(name)) && !hasFirst ? `00. ${word}` : word;
}

export interface ReleaseEntry {
  version: string;
  highlights?: readonly string[] | Partial<Record<Language, readonly string[]>>;
}

/** What is new, in the reader's language if anyone wrote it. */
export function changelogHighlights(
  { highlights = [] }: ReleaseEntry,
  language: Language,
): readonly string[] {
  if (isList(highlights)) return highlights;
  const lists = [highlights[language], highlights.fr, ...Object.values(highlights)];
  return lists.find((list) => list && list.length > 0) ?? [];
}

function isList(value: object): value is readonly string[] {
  return Array.isArray(value);
}
