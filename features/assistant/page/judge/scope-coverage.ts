// Which of the things that were asked for an answer treats, and in which of its sections.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import { headingMatches, termMatches, wordIndex } from '../request/terms.ts';
import { type AnswerSection, answerWordCount, outlineSections, stripMarkdown } from './measures.ts';

/** A shorter name of a note may be an ordinary word: only a link to it counts. */
const LEAST_NAME_LENGTH = 8;

export interface ScopeSections {
  /** By the ids of the scope items. */
  sections: ReadonlyMap<string, AnswerSection>;
  /** The answer has followed the outline that it was given. */
  structured: boolean;
}

function itemCoveredBy(item: ScopeItem, text: string): boolean {
  return (
    (item.path !== undefined && namesNote(item.path, text)) ||
    headingMatches(wordIndex(text), item.terms, item.kind === 'subquestion' ? 'half' : 'head')
  );
}

function namesNote(path: string, text: string): boolean {
  const folded = foldForMatch(text);
  const name = foldForMatch(basenameTitle(path)).trim();
  return (
    folded.includes(`[[${name}`) || (name.length >= LEAST_NAME_LENGTH && folded.includes(name))
  );
}

/** `hasOutline` says that the answer was given the outline of its sections. */
export function mapScopeToSections(
  answer: string,
  scope: readonly ScopeItem[],
  hasOutline: boolean,
): ScopeSections {
  const outline = outlineSections(answer);
  const items = scope.filter(({ kind }) => kind !== 'domain');
  const sections = new Map<string, AnswerSection>();
  for (const item of items) {
    const section = outline.find(({ heading }) => itemCoveredBy(item, heading));
    if (section) sections.set(item.id, section);
  }
  const topLevel = Math.min(...outline.map(({ level }) => level));
  const top = outline.filter(({ level }) => level === topLevel);
  if (hasOutline && top.length === items.length) {
    const taken = new Set(sections.values());
    for (const [index, { id }] of items.entries()) {
      const section = top[index]!;
      if (sections.has(id) || taken.has(section)) continue;
      sections.set(id, section);
      taken.add(section);
    }
  }
  return { sections, structured: hasOutline && top.length >= 2 };
}

export function scopeCoverage(
  answer: string,
  scope: readonly ScopeItem[],
  hasOutline: boolean,
): { covered: ScopeItem[]; missing: ScopeItem[] } {
  const { sections, structured } = mapScopeToSections(answer, scope, hasOutline);
  const isCovered = (item: ScopeItem) =>
    structured && item.kind !== 'domain' ? sections.has(item.id) : itemCoveredBy(item, answer);
  const { covered = [], missing = [] } = Object.groupBy(scope, (item) =>
    isCovered(item) ? 'covered' : 'missing',
  );
  return { covered, missing };
}

/** The covered items whose section has fewer than `floor` words. */
export function thinSections(
  answer: string,
  covered: readonly ScopeItem[],
  { floor, scope, hasOutline }: { floor: number; scope: readonly ScopeItem[]; hasOutline: boolean },
): ScopeItem[] {
  if (floor <= 0 || outlineSections(answer).length < 2) return [];
  const { sections } = mapScopeToSections(answer, scope, hasOutline);
  return covered.filter(({ id }) => {
    const section = sections.get(id);
    return section !== undefined && answerWordCount(section.fullBody) < floor;
  });
}

export function sectionForItem(
  item: ScopeItem,
  sections: readonly AnswerSection[],
): AnswerSection | null {
  const [head] = item.terms;
  const isAbout = ({ heading }: AnswerSection) =>
    (head !== undefined && termMatches(wordIndex(heading), head)) || itemCoveredBy(item, heading);
  return sections.find(isAbout) ?? null;
}

export function sentencesAbout(answer: string, { terms }: ScopeItem): string {
  const sentences = stripMarkdown(answer).split(/(?<=[.!?])\s+|\n/);
  return sentences
    .filter((sentence) => {
      const index = wordIndex(sentence);
      return terms.some((term) => termMatches(index, term));
    })
    .map((sentence) => sentence.trim())
    .join(' ');
}
