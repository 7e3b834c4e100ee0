// What a vault's five scores make of whoever writes in it.

import { stripOrderNumber } from '#vault/common/structure/names.ts';

export const INTEL_AXES = [
  'acquisition',
  'structuration',
  'application',
  'connexion',
  'consolidation',
] as const;

export type IntelAxisKey = (typeof INTEL_AXES)[number];

export interface AxisValue {
  key: string;
  /** From 0 to 1. */
  value: number;
}

export interface IntelArchetype {
  primary: IntelAxisKey;
  /** Null for whoever does all of it alike. */
  secondary: IntelAxisKey | null;
  polymath: boolean;
}

const POLYMATH_MAX_SPREAD = 0.15;
const POLYMATH_MIN_MEAN = 0.45;

export function computeIntelArchetype(axes: readonly AxisValue[]): IntelArchetype {
  const scoreOf = (key: string) => axes.find((axis) => axis.key === key)?.value ?? 0;
  const ranked = INTEL_AXES.toSorted((a, b) => scoreOf(b) - scoreOf(a));
  const values = ranked.map(scoreOf);
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length;
  const polymath = values[0]! - values.at(-1)! < POLYMATH_MAX_SPREAD && mean >= POLYMATH_MIN_MEAN;
  return { primary: ranked[0]!, secondary: polymath ? null : ranked[1]!, polymath };
}

/** "The Architect" and "The Weaver" make "The Architect-Weaver". */
export function joinArchetypeNames(first: string, second?: string): string {
  const rest = second ? stripArticle(second) : '';
  return rest ? `${first.trim()}-${rest}` : first.trim();
}

function stripArticle(name: string): string {
  return name.trim().replace(/^(?:[ld]['’]\s*|(?:les|le|la|the|los|las|el)\s+)/i, '');
}

/** What people call a domain: without the marks by which folders and maps are sorted. */
export function domainDisplayName(label: string): string {
  const name = stripOrderNumber(label.replace(/^\s*(?:moc|wiki):\s*/i, ''))
    .replace(/(?<!\d)[-_]+|[-_]+(?!\d)/g, ' ') // "2024-2025" stays whole
    .replace(/\s+/g, ' ')
    .trim();
  return name.charAt(0).toUpperCase() + name.slice(1);
}
