// Which blocks show, in which order and how large: as people left them, else as their first answers say.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, listOf, recordOf } from '#base/common/records.ts';
import { readStoredJson, readStoredString, writeStoredJson } from '#base/page/storage/index.ts';
import { BLOCK_SIZES, type BlockSize, HUB_BLOCKS } from './catalogue.ts';

export interface BlockStackLayout {
  order: readonly string[];
  hidden: readonly string[];
  sizes: Readonly<Record<string, BlockSize>>;
}

const isDefault = (id: string) => HUB_BLOCKS.some((block) => block.id === id && block.isDefault);

export const DEFAULT_BLOCK_STACK: BlockStackLayout = {
  order: ['resurface-cta', 'sr-dues', 'objectives', 'inbox'],
  hidden: HUB_BLOCKS.map(({ id }) => id).filter((id) => !isDefault(id)),
  sizes: {},
};

export function loadBlockStack(): BlockStackLayout {
  const stored = readStoredJson<unknown>('DASHBOARD_BLOCKS', null);
  if (!isRecord(stored)) return blockStackFromOnboarding() ?? DEFAULT_BLOCK_STACK;
  const texts = (value: unknown) => listOf(value).filter((id) => typeof id === 'string');
  const sizes = Object.entries(recordOf(stored.sizes)).filter(([, size]) => isSize(size));
  return {
    order: texts(stored.order),
    hidden: texts(stored.hidden),
    sizes: Object.fromEntries(sizes) as Record<string, BlockSize>,
  };
}

export function saveBlockStack(layout: BlockStackLayout): void {
  writeStoredJson('DASHBOARD_BLOCKS', layout);
}

type Wish = readonly [id: string, size: BlockSize];

const FOR_FRICTION: Readonly<Record<string, readonly Wish[]>> = {
  lose: [['inbox', 'M']],
  'never-review': [
    ['sr-dues', 'M'],
    ['past-sr-card', 'S'],
  ],
  'no-synthesis': [['review-concept', 'M']],
  'too-rigid': [['review-concept', 'S']],
};

const FOR_GOAL: Readonly<Record<string, readonly Wish[]>> = {
  research: [['review-concept', 'M']],
  write: [['past-note', 'M']],
  learn: [
    ['sr-dues', 'M'],
    ['past-sr-card', 'S'],
  ],
  teach: [['review-concept', 'S']],
  projects: [['inbox', 'M']],
};

/** Null without answers. */
function blockStackFromOnboarding(): BlockStackLayout | null {
  const profile = parseRecord(readStoredString('ONBOARDING_PROFILE'));
  if (!profile) return null;
  const { friction, goal } = recordOf(profile.quiz);
  const wishes = (table: typeof FOR_GOAL, answer: unknown) =>
    typeof answer === 'string' && Object.hasOwn(table, answer) ? table[answer] : undefined;
  const sizes = new Map<string, BlockSize>([
    ...([
      ['resurface-cta', 'M'],
      ['objectives', 'L'],
    ] as const),
    ...(wishes(FOR_FRICTION, friction) ?? [['sr-dues', 'M'] as const]),
    ...(wishes(FOR_GOAL, goal) ?? []),
  ]);
  if (profile.workType === 'study') sizes.set('sr-dues', 'L').set('past-sr-card', 'S');
  if (!sizes.has('inbox')) sizes.set('inbox', 'S');
  const order = [...sizes.keys()];
  const hidden = HUB_BLOCKS.map(({ id }) => id).filter((id) => !sizes.has(id));
  return { order, hidden, sizes: Object.fromEntries(sizes) };
}

/** In the order in which they show. */
export function visibleHubBlocks({ order, hidden }: BlockStackLayout): string[] {
  const isShown = (id: string) =>
    HUB_BLOCKS.some((block) => block.id === id) && !hidden.includes(id);
  const defaults = HUB_BLOCKS.map(({ id }) => id).filter(isDefault);
  return [...new Set([...order, ...defaults])].filter(isShown);
}

export function blockSize({ sizes }: BlockStackLayout, id: string): BlockSize {
  return sizes[id] ?? HUB_BLOCKS.find((block) => block.id === id)?.size ?? 'M';
}

function isSize(value: unknown): value is BlockSize {
  return (BLOCK_SIZES as readonly unknown[]).includes(value);
}
