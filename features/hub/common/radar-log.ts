// One reading of the five scores for each day, the last two dozen of them.

import { isNumber, isRecord, listOf } from '#base/common/records.ts';
import { type AxisValue, computeIntelArchetype, joinArchetypeNames } from './archetype.ts';

export interface RadarSnapshot {
  /** "2026-03-05", where the user is. */
  date: string;
  axes: AxisValue[];
  /** In French, whatever language people read. */
  archetypeTitle: string;
  domain?: string;
}

const DAYS = 24;

const TITLES = {
  acquisition: "L'Éclaireur",
  structuration: "L'Architecte",
  application: "L'Artisan",
  connexion: 'Le Tisserand',
  consolidation: 'Le Gardien',
};
const POLYMATH_TITLE = 'Le Polymathe';

export function archetypeTitle(axes: readonly AxisValue[]): string {
  const { primary, secondary, polymath } = computeIntelArchetype(axes);
  if (polymath) return POLYMATH_TITLE;
  return joinArchetypeNames(TITLES[primary], secondary ? TITLES[secondary] : undefined);
}

/** In place of the reading of the same day. */
export function appendRadarSnapshot(log: unknown, snapshot: RadarSnapshot): RadarSnapshot[] {
  return [...readSnapshots(log).filter(({ date }) => date !== snapshot.date), snapshot]
    .sort((a, b) => (a.date < b.date ? -1 : 1))
    .slice(-DAYS);
}

/** The newest reading that made something else of the user. */
export function previousArchetype(log: unknown, title: string): RadarSnapshot | undefined {
  const snapshots = readSnapshots(log);
  if (snapshots.length < 2) return undefined;
  return snapshots.findLast(({ archetypeTitle }) => archetypeTitle && archetypeTitle !== title);
}

function readSnapshots(log: unknown): RadarSnapshot[] {
  return listOf(log).filter(
    (entry): entry is RadarSnapshot =>
      isRecord(entry) && typeof entry.date === 'string' && Array.isArray(entry.axes),
  );
}

/** The scores of a stored reading. */
export function axesOfSnapshot({ axes }: Pick<RadarSnapshot, 'axes'>): AxisValue[] {
  return axes.filter((axis) => isRecord(axis) && isNumber(axis.value));
}
