// The plain blocks of the home page, which serve where its boards cannot be shown.

export interface HubBlock {
  id: string;
  /** B: fed from the vault. C: brings back what was forgotten. */
  type: 'B' | 'C';
  /** Stem of its texts. */
  textKey: string;
  isDefault: boolean;
  size: BlockSize;
}

/** In the order in which a click leads through them. */
export const BLOCK_SIZES = ['S', 'M', 'L', 'XL'] as const;

export type BlockSize = (typeof BLOCK_SIZES)[number];

export const HUB_BLOCKS: readonly HubBlock[] = [
  block('inbox', 'B', 'dash.inbox', true, 'S'),
  block('sr-dues', 'B', 'dash.flashcards', true),
  block('objectives', 'B', 'dash.objectives', true, 'L'),
  block('past-note', 'C', 'dash.pastNote', false),
  block('past-sr-card', 'C', 'dash.pastSr', false),
  block('review-concept', 'C', 'dash.reviewConcept', false),
  block('intelligence', 'B', 'dash.intelligence', true),
  block('practice', 'B', 'dash.practice', false, 'L'),
  block('resurface-cta', 'B', 'dash.resurface', true),
];

/** They stand in the page and are never shown any more. */
export const RETIRED_BLOCKS: readonly HubBlock[] = [
  block('streak', 'B', 'dash.streak', false),
  block('xp-monthly', 'B', 'dash.xp', false),
  block('kpi-connections', 'B', 'dash.kpiConnections', false),
  block('kpi-tensions', 'B', 'dash.kpiTensions', false),
  block('kpi-memorized', 'B', 'dash.kpiMemorized', false),
  block('kpi-atomized', 'B', 'dash.kpiAtomized', false),
  block('activity-heatmap', 'B', 'dash.heatmap', false),
];

function block(
  id: string,
  type: HubBlock['type'],
  textKey: string,
  isDefault: boolean,
  size: BlockSize = 'M',
): HubBlock {
  return { id, type, textKey, isDefault, size };
}
