// What can be set about the look of the home page, tab by tab.

import { APPEARANCE_BOUNDS, type AppearanceGroup } from '../../../common/dashboard/appearance.ts';

/**
 * Group and key together address one value of the appearance; joined by a dot they also name the
 * control in the dialog.
 */
export interface SettingsField {
  group: AppearanceGroup;
  key: string;
  kind: 'bool' | 'text' | 'range' | 'choice';
  unit?: string;
  hasHint?: true;
}

const ALIGNMENTS = ['left', 'center'] as const;

/**
 * The dialog shows the tabs in the order of these keys, and the fields in the order of each list.
 * "satisfies" checks the lists but keeps the literal keys, from which SettingsTab is made. The
 * general tab has no fields because the dialog builds its panel by hand.
 */
export const DASHBOARD_SETTINGS_TABS = {
  general: [],
  header: [
    field('header', 'showTitle', 'bool'),
    field('header', 'titleText', 'text'),
    field('header', 'titleSize', 'range', { unit: 'px' }),
    field('header', 'align', 'choice'),
    field('header', 'showLogo', 'bool'),
    field('header', 'logoSize', 'range', { unit: 'px' }),
    field('header', 'showSearch', 'bool'),
    field('header', 'barAlign', 'choice'),
    field('header', 'gap', 'range', { unit: 'px' }),
  ],
  layout: [
    field('layout', 'contentWidth', 'range', { unit: 'px', hasHint: true }),
    field('layout', 'fitToPage', 'bool', { hasHint: true }),
  ],
  style: [
    field('style', 'cardOpacity', 'range', { unit: '%' }),
    field('style', 'blur', 'range', { unit: '%' }),
    field('style', 'radius', 'range', { unit: 'px' }),
    field('style', 'border', 'range', { unit: 'px' }),
  ],
  background: [field('background', 'blur', 'range', { unit: '%' })],
} satisfies Record<string, SettingsField[]>;

export type SettingsTab = keyof typeof DASHBOARD_SETTINGS_TABS;

/**
 * Meant for range fields: each needs an entry such as "header.gap" among the bounds, or the result
 * is undefined in spite of its type.
 */
export function boundsOf({ group, key }: SettingsField): readonly [low: number, high: number] {
  return APPEARANCE_BOUNDS[`${group}.${key}`]!;
}

/**
 * The background group is shortened in the keys, so its blur is labelled by "dashset.bg.blur".
 */
export function labelKeyOf({ group, key }: SettingsField): string {
  return `dashset.${group === 'background' ? 'bg' : group}.${key}`;
}

/** The values of a choice; all of them are alignments. */
export const CHOICES = ALIGNMENTS.map((value) => ({ value, labelKey: `dashset.align.${value}` }));

function field(
  group: AppearanceGroup,
  key: string,
  kind: SettingsField['kind'],
  more: Pick<SettingsField, 'unit' | 'hasHint'> = {},
): SettingsField {
  return { group, key, kind, ...more };
}
