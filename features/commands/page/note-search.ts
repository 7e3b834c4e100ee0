// Notes by what they say, or else by what they mean, for when no title does.

import { iconHtml } from '#base/common/icons.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { plainText } from '#features/search/common/plain-text.ts';
import { findNotesByMeaning } from '#features/search/page/semantic.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { noteBaseName, parentPath } from '#vault/common/paths/entries.ts';
import type { CommandItem } from './rows.ts';

const FOUND_NOTES = 8;
const EXCERPT_CHARACTERS = 160;
/** They are in almost every note, unlike two signs of another script. */
const TOO_SHORT = /^[a-z0-9]{0,2}$/i;
/** "UX" is a word, which only notes on it have. */
const MAY_BE_INITIALS = /^[a-z]{2}$/i;

/** Of lists, tasks and tables. */
const LINE_MARKS = /^\s*(?:(?:[-*+]|\d+[.)])\s+(?:\[.\]\s+)?|[|: -]+$)/gm;

export interface NoteSearchOptions {
  titleOf(path: string): string | undefined;
  openNote(path: string): unknown;
}

interface NoteText {
  path: string;
  content: string;
}

/** The best first. */
export function createNoteSearch({ titleOf, openNote }: NoteSearchOptions) {
  const icon = iconHtml('doc');

  function rowOf({ path, content }: NoteText, text: string, reason = ''): CommandItem {
    return {
      id: `n:${path}`,
      title: titleOf(path) || noteBaseName(path),
      category: 'Note',
      icon,
      place: parentPath(path).replaceAll('/', ' / '),
      subtitle: reason + excerptAround(frontmatterBody(content), text),
      run: () => openNote(path),
    };
  }

  return async (text: string): Promise<CommandItem[]> => {
    const isShort = TOO_SHORT.test(text.trim());
    if (isShort && !MAY_BE_INITIALS.test(text.trim())) return [];
    const named = (await getOrvane()?.vault?.findTyped?.(text)) ?? [];
    const isSure = named.some(({ holds }) => holds !== 'alike');
    const known = new Set(named.map(({ path }) => path));
    const meant = isSure || isShort ? [] : await findNotesByMeaning(text, FOUND_NOTES);
    const kept = meant.length > 0 ? named.slice(0, FOUND_NOTES / 2) : named;
    return [
      ...kept.map((note) => ({
        ...rowOf(note, text),
        ...(note.holds === 'all' && { isExact: true as const }),
      })),
      ...meant
        .filter(({ path }) => !known.has(path))
        .map((note) => rowOf(note, text, `${translate('cmdbar.byMeaning')} · `)),
    ].slice(0, FOUND_NOTES);
  };
}

/** What stands around the first of the words, without marks. */
function excerptAround(body: string, text: string): string {
  const plain = plainText(body.replace(LINE_MARKS, '').replaceAll('![[', '[['), body.length);
  const folded = foldLetters(plain);
  const places = foldLetters(text)
    .split(/\s+/)
    .map((word) => folded.indexOf(word))
    .filter((at) => at >= 0);
  const before = places.length > 0 ? Math.min(...places) - EXCERPT_CHARACTERS / 4 : 0;
  const from = before > 0 ? plain.indexOf(' ', before) + 1 : 0; // with a whole word
  const cut = plain.slice(from, from + EXCERPT_CHARACTERS);
  return `${from > 0 ? '…' : ''}${cut}${from + EXCERPT_CHARACTERS < plain.length ? '…' : ''}`;
}
