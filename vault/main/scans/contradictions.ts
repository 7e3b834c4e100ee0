// Which notes say that they contradict others, and how often each name is linked to.

import { writeFileSync } from 'node:fs';
import { createPacer } from '#base/main/slices.ts';
import type { ContradictionsAndLinks } from '#contract/channels/vault-scans.ts';
import { readText } from '../catalogue/read-text.ts';

const MOST_CITERS = 8;
const LINK = /\[\[([^[\]|#]+)(?:[|#][^[\]]+)?\]\]/g;
/** The lines below the callout's own; one without an end of line does not count. */
const CALLOUT = /^>[^\S\n]*\[!contradiction\][^\n]*\n((?:>[^\n]*\n)+)/gim;

/** The answer to `vault:scanContradictionsAndLinks`, as JSON. */
export async function writeContradictions(
  file: string,
  root: string,
  paths: readonly string[],
): Promise<void> {
  const answer = createAnswer();
  const pacer = createPacer();
  for (const path of paths) {
    const text = readText(`${root}/${path}`);
    if (text !== null) answer.add(path, text);
    if (pacer.isDue()) await pacer.rest();
  }
  writeFileSync(file, JSON.stringify(answer.value()), { mode: 0o600 });
}

/** Gathers the answer, note by note. */
export function createAnswer() {
  const contradictions: ContradictionsAndLinks['contradictions'] = [];
  const counts = new Map<string, { count: number; citers: string[] }>();
  return {
    add(path: string, text: string): void {
      for (const target of linkTargets(text)) {
        const known = counts.get(target) ?? { count: 0, citers: [] };
        known.count++;
        if (known.citers.length < MOST_CITERS && !known.citers.includes(path))
          known.citers.push(path);
        counts.set(target, known);
      }
      for (const [, body = ''] of text.matchAll(CALLOUT)) {
        for (const target of linkTargets(body)) contradictions.push({ a: path, b: target });
      }
    },
    value: (): ContradictionsAndLinks => ({
      contradictions,
      linkCounts: Object.fromEntries(counts),
    }),
  };
}

function linkTargets(text: string): string[] {
  return Array.from(text.matchAll(LINK), ([, target = '']) => target.trim()).filter(Boolean);
}
