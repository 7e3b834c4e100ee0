// The domains as people meet them: what they are called, and how many of their notes are shown.

import { currentLanguage, currentLocale, translate } from '#base/page/i18n.ts';
import type { Vec3 } from '../layout/geometry.ts';
import type { PlacedIslet } from '../layout/islet-caps.ts';
import type { Planet, PlanetIslet } from '../layout/planet-body.ts';
import type { UniverseLayout } from '../layout/universe-layout.ts';

export interface RegionRecord {
  key: string;
  label: string;
  /** Where its hub stands. */
  position: Vec3;
  dir: Vec3;
  /** Half the angle of its cap. */
  capAngle: number;
  hubId: string | null;
  bodyIds: readonly string[];
  fringeIds: readonly string[];
  islets: readonly IsletRecordShown[];
  planet?: Planet;
  /** Notes of the domain, notes still to be linked, and both. */
  notes: number;
  fringe: number;
  weight: number;
}

export type IsletRecordShown = (PlacedIslet | PlanetIslet) & {
  body?: PlanetIslet['body'];
  count: number;
};

export function regionsOfLayout({ anchors }: Pick<UniverseLayout, 'anchors'>): RegionRecord[] {
  return anchors
    .filter(({ synthetic }) => !synthetic)
    .map(({ synthetic: _, islets = [], ...anchor }) => ({
      ...anchor,
      islets: islets.map((islet) => ({ ...islet, count: islet.ids.length })),
      notes: anchor.bodyIds.length,
      fringe: anchor.fringeIds.length,
      weight: anchor.bodyIds.length + anchor.fringeIds.length,
    }));
}

/** The regions of which something is shown, counted by what is. */
export function visibleRegionWeights(
  regions: readonly RegionRecord[],
  notes: ReadonlyMap<string, { visible: boolean }>,
): RegionRecord[] {
  const isVisible = (id: string) => notes.get(id)?.visible === true;
  const count = (ids: readonly string[]) => ids.reduce((sum, id) => sum + Number(isVisible(id)), 0);
  return regions.flatMap((region) => {
    const shown = count(region.bodyIds);
    const fringe = count(region.fringeIds);
    const isEmpty = shown + fringe === 0 && !(region.hubId !== null && isVisible(region.hubId));
    if (isEmpty) return [];
    const islets = region.islets
      .map((islet) => ({ ...islet, count: count(islet.ids) }))
      .filter((islet) => islet.count > 0);
    return [{ ...region, islets, notes: shown, fringe, weight: shown + fringe }];
  });
}

/** "12 notes · 3 islets · 4 to link": what applies. */
export function regionCountLine({
  notes,
  islets = 0,
  moons = 0,
  fringe = 0,
}: {
  notes?: number;
  islets?: number;
  moons?: number;
  fringe?: number;
}): string {
  return [
    notes !== undefined && (notes > 0 || fringe === 0) && countText('notes', notes),
    islets > 0 && countText('islets', islets),
    moons > 0 && countText('moons', moons),
    fringe > 0 && translate('armillary.count.toLink', { n: figure(fringe) }),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** "12 notes · Compost, Roses": the domains are those that it gathers under another name. */
export function isletCountLine({
  count,
  largest = [],
}: Pick<IsletRecordShown, 'count' | 'largest'>): string {
  return [countText('notes', count), largest.join(', ')].filter(Boolean).join(' · ');
}

function countText(what: 'notes' | 'islets' | 'moons', n: number): string {
  const isOne = currentLanguage() === 'fr' ? n <= 1 : n === 1;
  return translate(`armillary.count.${what}.${isOne ? 'one' : 'many'}`, { n: figure(n) });
}

let format: Intl.NumberFormat | undefined;
let formatLocale = '';

/** Grouped as the interface language does it. */
export function figure(n: number): string {
  const locale = currentLocale();
  if (formatLocale !== locale) format = undefined;
  formatLocale = locale;
  format ??= new Intl.NumberFormat(locale);
  return format.format(n);
}

/** A planet's moons count apart, and a single islet is the planet itself. */
export function regionIsletCount({ islets, planet }: RegionRecord): number {
  if (!planet) return islets.length;
  return islets.filter(({ body }) => !body?.moon && !body?.sole).length;
}
