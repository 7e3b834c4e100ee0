// The name that the interface gives an archetype.

import { isNumber, isRecord, listOf, recordOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { type AxisValue, computeIntelArchetype, joinArchetypeNames } from '../common/archetype.ts';

export function archetypeDisplayName(axes: readonly AxisValue[]): string {
  const { primary, secondary, polymath } = computeIntelArchetype(axes);
  const name = (key: string) => translate(`dash.intel.archetype.${key}`);
  if (polymath) return name('polymath');
  return joinArchetypeNames(name(primary), secondary ? name(secondary) : undefined);
}

/** The scores as they were read last; null before the first time. */
export function lastScores(): { axes: AxisValue[]; domain: string } | null {
  const last = recordOf(listOf(readStoredJson<unknown>('INTELLIGENCE_RADAR_LOG', [])).at(-1));
  const axes = listOf(last.axes).flatMap((axis) =>
    isRecord(axis) && isNumber(axis.value) ? [{ key: String(axis.key), value: axis.value }] : [],
  );
  if (!last.archetypeTitle || axes.length === 0) return null;
  return { axes, domain: typeof last.domain === 'string' ? last.domain : '' };
}
