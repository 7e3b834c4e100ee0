// The name that the interface gives an archetype.

import { translate } from '#base/page/i18n.ts';
import { type AxisValue, computeIntelArchetype, joinArchetypeNames } from '../common/archetype.ts';

export function archetypeDisplayName(axes: readonly AxisValue[]): string {
  const { primary, secondary, polymath } = computeIntelArchetype(axes);
  const name = (key: string) => translate(`dash.intel.archetype.${key}`);
  if (polymath) return name('polymath');
  return joinArchetypeNames(name(primary), secondary ? name(secondary) : undefined);
}
