// Holds a card that a page sends against the note itself: a page is no source of truth, and what it
// made up must not find its way into searches.

import { oneLine } from '#base/common/prose/cuts.ts';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import type { KeyIdea } from '#base/common/prose/key-ideas.ts';
import { locatePassage, type QuotableText, quotableText } from '#base/common/prose/quotes.ts';
import { isRecord } from '#base/common/records.ts';
import { isLanguage } from '#contract/texts/languages.ts';
import { normalizedNoteBody } from '#vault/common/header/body.ts';
import type { Fiche, FicheClaim } from '../../common/fiche.ts';

const VERIFY_LIMITS = {
  ideas: 5,
  claims: 4,
  ideaChars: 221,
  claimChars: 260,
  summaryChars: 200,
  passageLeast: 12,
  passageChars: 480,
  idChars: 8,
  ficheChars: 12_000,
} as const;

/** The card built anew from what it may hold; null when it does not describe the note. */
export function verifyFiche(sent: unknown, noteText: string, now: number): Fiche | null {
  if (!isRecord(sent) || sent.v !== 1) return null;
  const { hash, lang, source, at } = sent;
  if (!isLanguage(lang) || (source !== 'llm' && source !== 'heuristic')) return null;
  const body = normalizedNoteBody(noteText);
  if (body.trim() === '' || hash !== textFingerprint(body)) return null;

  const note = quotableText(body);
  const ideas = everyOf(sent.ideas, VERIFY_LIMITS.ideas, (entry) => verifyIdea(entry, note));
  const claims = everyOf(sent.claims, VERIFY_LIMITS.claims, (entry) => verifyClaim(entry, note));
  const summary = lineOf(sent.summary, VERIFY_LIMITS.summaryChars);
  if (!ideas || !claims || !summary || (source === 'llm' && ideas.length === 0)) return null;
  const time = typeof at === 'number' && Number.isFinite(at) ? at : now;
  const fiche: Fiche = { v: 1, hash, lang, ideas, claims, summary, source, at: time };
  return JSON.stringify(fiche).length <= VERIFY_LIMITS.ficheChars ? fiche : null;
}

/** What a search may find of a card: its own words, never those that it quotes. */
export function ficheContextText({ summary, ideas, claims }: Fiche): string {
  const texts = [summary, ...ideas.map(({ idea }) => idea), ...claims.map(({ claim }) => claim)];
  return texts.filter((text) => text !== '').join('\n');
}

function verifyIdea(entry: unknown, note: QuotableText): KeyIdea | undefined {
  if (!isRecord(entry)) return undefined;
  const id = idOf(entry.id);
  const idea = lineOf(entry.idea, VERIFY_LIMITS.ideaChars);
  const passage = quotedIn(note, entry.passage);
  return id !== undefined && idea && passage ? { id, idea, passage } : undefined;
}

function verifyClaim(entry: unknown, note: QuotableText): FicheClaim | undefined {
  if (!isRecord(entry)) return undefined;
  const id = idOf(entry.id);
  const claim = lineOf(entry.claim, VERIFY_LIMITS.claimChars);
  const evidence = quotedIn(note, entry.evidence);
  return id !== undefined && claim && evidence ? { id, claim, evidence } : undefined;
}

/** One bad entry spoils the whole list. */
function everyOf<Entry>(
  list: unknown,
  most: number,
  verify: (entry: unknown) => Entry | undefined,
): Entry[] | undefined {
  if (!Array.isArray(list) || list.length > most) return undefined;
  const verified = list.map(verify).filter((entry) => entry !== undefined);
  return verified.length === list.length ? verified : undefined;
}

function idOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value.slice(0, VERIFY_LIMITS.idChars) : undefined;
}

function lineOf(value: unknown, most: number): string | undefined {
  const line = typeof value === 'string' ? oneLine(value) : '';
  return line !== '' && line.length <= most ? line : undefined;
}

function quotedIn(note: QuotableText, passage: unknown): string | undefined {
  const { passageChars, passageLeast } = VERIFY_LIMITS;
  if (typeof passage !== 'string' || passage.length > passageChars) return undefined;
  return locatePassage(note, passage, passageLeast) ? passage : undefined;
}
