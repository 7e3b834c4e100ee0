// The largest part of a choice that can be published: notes that carry something private are taken out,
// one round after the other, until nothing private is left.
//
// A note that leaves does not become private: its own text never makes another note suspect.

import type { ExclusionStep, PrivateFinding } from '../../common/leaks.ts';
import { isBlockingLevel } from '../../common/leaks.ts';
import { createScanCache, scanParts } from '../scan/scan.ts';
import { type ExportInput, type ExportResult, exportPublish } from './export.ts';

export interface MaximalSelection {
  /** May still have failed its scan: when a finding belongs to no single note. */
  result: ExportResult;
  excluded: ExclusionStep[];
  /** Findings that stop the site and that no note explains. */
  unattributed: PrivateFinding[];
}

export function computeMaximal(input: ExportInput, maxRounds = 200): MaximalSelection {
  const { cache = createScanCache() } = input;
  const excluded: ExclusionStep[] = [];
  for (let round = 1; round <= maxRounds; round++) {
    const blocked = [...(input.blocked ?? []), ...excluded.map(({ path }) => path)];
    const result = exportPublish({ ...input, cache, blocked });
    if (result.privateFindings.length === 0) return { result, excluded, unattributed: [] };

    const { privateNotes, context } = result.scanScope;
    const own = scanParts(result.surfaces, privateNotes, context);
    const inSite = new Map(result.privateFindings.map((finding) => [keyOf(finding), finding]));
    const steps = new Map<string, ExclusionStep>();
    const ids = new Map(result.report.published.map(({ path, id }) => [path, id]));
    for (const finding of own) {
      const { notePath: privateNote, term, rule, level } = finding;
      const where = inSite.get(keyOf(finding))?.where ?? [];
      for (const path of finding.where) {
        const step = steps.get(path) ?? { round, path, id: ids.get(path)!, because: [] };
        step.because.push({ privateNote, term, rule, level, where });
        steps.set(path, step);
      }
    }
    if (steps.size === 0) {
      const unattributed = result.privateFindings.filter(({ level }) => isBlockingLevel(level));
      return { result, excluded, unattributed };
    }
    excluded.push(...steps.values());
  }
  throw new Error('Sélection maximale : nombre de tours dépassé');
}

function keyOf({ notePath, rule, term }: PrivateFinding): string {
  return [notePath, rule, term].join('\u001f');
}
