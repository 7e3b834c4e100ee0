// How fast this machine embeds texts, measured once and kept until its hardware changes.

import { readFileSync } from 'node:fs';
import { recordOf } from '#base/common/records.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import type { StaticSignals } from './profile.ts';

/** A longer measurement was made while the machine slept. */
const MOST_PLAUSIBLE_MS = 60_000;

export function benchKey(
  cpuModel: string,
  { totalMemGB, arch }: Pick<StaticSignals, 'totalMemGB' | 'arch'>,
): string {
  return `${cpuModel}|${Math.round(totalMemGB)}GB|${arch}`;
}

/** Null when it was never measured on this hardware. */
export function readBench(path: string, key: string): number | null {
  try {
    const kept = recordOf(JSON.parse(readFileSync(path, 'utf8')));
    return kept.key === key && isPlausible(kept.ms) ? kept.ms : null;
  } catch {
    return null;
  }
}

export async function writeBench(path: string, key: string, ms: number): Promise<void> {
  if (!isPlausible(ms)) return;
  try {
    await atomicWriteText(path, JSON.stringify({ key, ms: Math.round(ms), at: Date.now() }));
  } catch {
    // it will be measured again
  }
}

function isPlausible(ms: unknown): ms is number {
  return typeof ms === 'number' && ms > 0 && ms <= MOST_PLAUSIBLE_MS;
}
