// The notes that a search has brought, read back from what the model was told.

import type { ToolOutcome } from '#features/commands/common/tool-records.ts';
import { basenameTitle } from '#vault/common/header/title.ts';

export interface SearchHit {
  path: string;
  title: string;
  excerpt: string;
}

export function searchHits(outcome: ToolOutcome): SearchHit[] {
  if (outcome.status !== 'ok' || outcome.tool !== 'search_vault') return [];
  const lines = outcome.observation.split('\n').slice(1);
  return (outcome.sources ?? []).map((path, index) => {
    const title = basenameTitle(path);
    const [head, line] = [`${noteLine(path)} : `, lines[index] ?? ''];
    return { path, title, excerpt: line.startsWith(head) ? line.slice(head.length) : '' };
  });
}

/** The same search, as if only these notes had been found. */
export function restrictSearch(
  outcome: ToolOutcome,
  query: string,
  paths: readonly string[],
): ToolOutcome {
  if (outcome.status !== 'ok' || outcome.tool !== 'search_vault') return outcome;
  const { tool, provenance, sources = [] } = outcome;
  if (sources.every((path) => paths.includes(path))) return outcome;
  const lines = outcome.observation.split('\n').slice(1);
  const kept = sources.filter((path) => paths.includes(path));
  const known = [...(provenance ?? [])].filter(([path]) => kept.includes(path));
  return {
    status: 'ok',
    tool,
    ...searchAnswer(
      query,
      lines.filter((_line, index) => kept.includes(sources[index] ?? '')),
    ),
    ...(kept.length > 0 && { sources: kept }),
    ...(known.length > 0 && { provenance: new Map(known) }),
  };
}

export function searchAnswer(query: string, lines: readonly string[]): { observation: string } {
  const observation =
    lines.length === 0
      ? `Aucune note ne correspond à « ${query} ».`
      : [`${lines.length} note(s) pour « ${query} » :`, ...lines].join('\n');
  return { observation };
}

export function noteLine(path: string): string {
  return `- ${basenameTitle(path)} (${path})`;
}
