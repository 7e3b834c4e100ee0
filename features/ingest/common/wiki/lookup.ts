// The wiki as a map of the vault: which pages speak of a question, and which notes they lead to.

import { cutText } from '#base/common/prose/cuts.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { indexEntryAt, type NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import type { WikiPage } from './pages.ts';

const LEAST_WORD = 3;
const MOST_PAGES = 3;
const MOST_HITS = 6;
const HIT_SCORE = 0.4;
const MOST_NAMES = 5;
const MOST_CHARS = 1200;

const KINDS = { domain: 'Domaine', concept: 'Concept', entity: 'Entité' } as const;

export function findWikiPages(pages: readonly WikiPage[], query: string): WikiPage[] {
  const words = foldLetters(query).split(/[^a-z0-9]+/);
  const terms = [...new Set(words.filter((word) => word.length >= LEAST_WORD))];
  return pages
    .map((page) => ({ page, score: scoreOf(page, terms) }))
    .filter(({ score }) => score > 0)
    .sort(
      (a, b) =>
        b.score - a.score ||
        b.page.members.length - a.page.members.length ||
        (a.page.id < b.page.id ? -1 : 1),
    )
    .slice(0, MOST_PAGES)
    .map(({ page }) => page);
}

function scoreOf({ title, summary, members }: WikiPage, terms: readonly string[]): number {
  const [inTitle, inSummary] = [title, summary].map(foldLetters) as [string, string];
  const names = members.map((path) => foldLetters(noteBaseName(path)));
  let score = 0;
  for (const term of terms) {
    if (inTitle.includes(term)) score += 3;
    if (inSummary.includes(term)) score += 2;
    if (names.some((name) => name.includes(term))) score += 1;
  }
  return score;
}

export function formatWikiPages(pages: readonly WikiPage[]): string {
  const lines = pages.flatMap(({ kind, title, members, summary, contradictions }) => {
    const names = members.slice(0, MOST_NAMES).map(noteBaseName).join(' · ');
    const rest = members.length > MOST_NAMES ? ` (+${members.length - MOST_NAMES})` : '';
    const tensions = contradictions.length;
    return [
      `- ${KINDS[kind]} « ${title} » · ${members.length} notes${summary && ` — ${summary}`}`,
      ...(names ? [`  Notes : ${names}${rest}`] : []),
      ...(tensions > 0 ? [`  Tensions connues : ${tensions}`] : []),
    ];
  });
  return cutText(lines.join('\n'), MOST_CHARS);
}

export interface WikiHit {
  path: string;
  snippet: string;
  score: number;
}

export function wikiMemberHits(
  pages: readonly WikiPage[],
  manifest: NoteIndexManifest | null,
): WikiHit[] {
  const paths = new Set(pages.flatMap(({ members }) => members));
  return [...paths].slice(0, MOST_HITS).map((path) => {
    const { title, summary } = (manifest && indexEntryAt(manifest, path)) ?? {};
    const snippet = [title, summary].filter(Boolean).join(' — ') || path;
    return { path, snippet, score: HIT_SCORE };
  });
}
