// Pairs of notes that contradict each other, as they are kept and reconciled.

import { basenameTitle } from './header/title.ts';

export interface TensionRecord {
  /** Vault paths of the two notes. */
  a: string;
  b: string;
  reason: string;
  /** Milliseconds since the epoch. */
  detectedAt: number;
  resolved: boolean;
}

/** The same for both orders of the two paths. */
function tensionPairKey(a: string, b: string): string {
  return a < b ? `${a}\u001f${b}` : `${b}\u001f${a}`;
}

/** The stored records as they are, then those of `fresh` whose pair is new. */
export function mergeContradictionPairs<Known extends Pair>(
  stored: readonly Known[],
  fresh: readonly Known[],
): Known[] {
  const merged = [...stored];
  const known = new Set(stored.map(({ a, b }) => tensionPairKey(a, b)));
  for (const record of fresh) {
    const key = tensionPairKey(record.a, record.b);
    if (known.has(key)) continue;
    known.add(key);
    merged.push(record);
  }
  return merged;
}

/** What a note begins with in which the two are reconciled. */
export function tensionNoteBody(a: string, b: string): string {
  const [nameOfA, nameOfB] = [basenameTitle(a), basenameTitle(b)];
  return [
    `Tension : [[${nameOfA}]] ↔ [[${nameOfB}]]`,
    ...['', 'Résolution :', '-', '', 'Sources :'],
    ...[`- [[${a}|${nameOfA}]]`, `- [[${b}|${nameOfB}]]`, ''],
  ].join('\n');
}

interface Pair {
  a: string;
  b: string;
}
