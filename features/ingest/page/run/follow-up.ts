// What turns fresh notes into working knowledge: cards, links to the rest of the vault, and a look for
// what contradicts them. Each step may fail by itself; the notes are safe.

import { messageOf } from '#base/common/message-of.ts';
import { translateIn } from '#base/page/i18n.ts';
import { emitProcessAuth, emitProcessHarness } from '#base/page/process-events.ts';
import type { Language } from '#contract/texts/languages.ts';
import {
  addToGeneratedDeck,
  getFlashcardDeck,
  upsertGeneratedDeck,
} from '#features/learning/page/decks.ts';
import { generateFlashcardsForNotes } from '#features/learning/page/generation.ts';
import { checkHarness, type PermissionHarness } from '#vault/common/registry/permissions.ts';
import type { CreatedNote, IngestPhase } from '../../common/progress.ts';
import { linkFreshNotes } from '../links/session.ts';
import type { LinkDeps, LinkedNote } from '../links/suggest.ts';
import { watchModel } from '../watched-model.ts';
import type { Prompt } from './ask.ts';

export interface AutoAtomizeDeps {
  /** `strict` rejects when nobody answers; else the text is empty. */
  complete(prompt: Prompt, strict?: boolean, stop?: AbortSignal): Promise<string>;
  /** Looks for what contradicts these notes, and answers how many tensions are new. Rejects when nobody answers. */
  scanTensions?(paths: readonly string[], stop?: AbortSignal): Promise<number>;
  awardAtomize?(facts: {
    source: string;
    author: string;
    notes: number;
    cards: number;
    tensions: number;
  }): void;
}

export interface AutoAtomizeRequest {
  notesCreated: readonly CreatedNote[];
  author: string;
  source: string;
  deckId: string;
  deckTitle: string;
  readNote(path: string): Promise<string | null | undefined>;
  /** Links are only written with both of them. */
  changeNote?(path: string, change: (text: string) => string): Promise<unknown>;
  queryIndex?: LinkDeps['queryIndex'];
  harness?: PermissionHarness;
  auto: AutoAtomizeDeps;
  lang: Language;
  onProgress?(phase: IngestPhase, message: string, current: number, total: number): void;
  /** For which of the notes a step is still to be done. Defaults to all. */
  notesFor?(step: FollowUpStep): readonly CreatedNote[];
  /**
   * A step is done, or only a part of it, since not every call was answered. With it notes about which
   * nobody answers are left to a later run.
   */
  onStep?(step: FollowUpStep, isWhole: boolean): Promise<void>;
  /** The deck has cards of some notes, which get no others. Defaults to false: it is written anew. */
  addsCards?: boolean;
  /** Ends the calls that are under way. */
  stop?: AbortSignal | undefined;
}

export type FollowUpStep = 'cards' | 'links' | 'tensions';

const CARDS_PER_NOTE = 3;
const NOTES_AT_ONCE = 4;
/** Of the notes that get cards, at least. */
const LEAST_SHARE = 0.2;
const LIMIT_SECTION = /^#+\s.*(?:contradictions?|limites?|cas\s+limites?|⚠️)/im;

export async function autoAtomizeAfterIngest(
  request: AutoAtomizeRequest,
): Promise<{ cards: number; tensions: number }> {
  const { notesCreated, auto, lang, harness, onProgress, onStep, deckId, deckTitle, stop } =
    request;
  if (notesCreated.length === 0) return { cards: 0, tensions: 0 };
  const tell = (phase: IngestPhase, key: string) => {
    const message = translateIn(lang, `atomize.progress.${key}`);
    return (current = 0, total = 0) => onProgress?.(phase, message, current, total);
  };
  if (harness) emitProcessHarness(harness);

  const notesFor = request.notesFor ?? (() => notesCreated);
  const readNotes = async (step: FollowUpStep) => {
    const notes: LinkedNote[] = [];
    for (const { path, title } of notesFor(step)) {
      const content = await request.readNote(path).catch(() => null);
      if (content) notes.push({ path, title, content });
    }
    return notes;
  };

  const tellCards = tell('generating-cards', 'cards');
  tellCards();
  const known = request.addsCards ? (getFlashcardDeck(deckId)?.cards ?? []) : [];
  const forCards = pickLimitSectionNotes(await readNotes('cards')).filter(
    ({ path }) => !known.some(({ source }) => source === path),
  );
  const complete = (prompt: Prompt) => auto.complete(prompt, true, stop);
  const cardModel = watchModel(complete);
  const cards = await generateFlashcardsForNotes(forCards, cardModel, {
    max: CARDS_PER_NOTE,
    lang,
    concurrency: NOTES_AT_ONCE,
    onProgress: tellCards,
  });
  if (cards.length > 0) {
    const store = request.addsCards ? addToGeneratedDeck : upsertGeneratedDeck;
    await attempt('upsertGeneratedDeck', () => store({ deckId, deckTitle, cards }));
  }
  await onStep?.('cards', isDone(cardModel));

  const { changeNote, queryIndex } = request;
  const forLinks = changeNote && queryIndex ? await readNotes('links') : [];
  if (changeNote && queryIndex && forLinks.length > 0) {
    tell('linking-notes', 'linking')();
    const linkModel = watchModel(complete);
    const linked = await attempt('linking', () =>
      linkFreshNotes(
        forLinks,
        {
          queryIndex,
          complete: linkModel.complete,
          changeNote: harness ? guardedBy(harness, changeNote) : changeNote,
        },
        {
          lang,
          isStrict: onStep !== undefined,
          onProgress: (message, done, total) => onProgress?.('linking-notes', message, done, total),
        },
      ),
    );
    if (linked) await onStep?.('links', isDone(linkModel));
  }

  let tensions = 0;
  const paths = notesFor('tensions').map(({ path }) => path);
  if (auto.scanTensions && paths.length > 0) {
    tell('detecting-tensions', 'tensions')();
    const found = await attempt('tensions', () => auto.scanTensions!(paths, stop));
    if (found !== undefined) await onStep?.('tensions', true);
    tensions = found ?? 0;
  }
  const { source, author } = request;
  const facts = { source, author, notes: notesCreated.length, cards: cards.length, tensions };
  await attempt('awardAtomize', () => auto.awardAtomize?.(facts));
  return { cards: cards.length, tensions };
}

function isDone(model: ReturnType<typeof watchModel>): boolean {
  return !model.hasFailed() && !model.hasOnlyExcuses();
}

/** Those that say where their idea ends, and others in order until there are enough. */
export function pickLimitSectionNotes<Note extends { content: string }>(
  notes: readonly Note[],
): Note[] {
  const least = Math.max(1, Math.ceil(notes.length * LEAST_SHARE));
  const marked = notes.filter(({ content }) => LIMIT_SECTION.test(content));
  const others = notes.filter((note) => !marked.includes(note));
  return [...marked, ...others.slice(0, Math.max(0, least - marked.length))];
}

async function attempt<Result>(
  step: string,
  task: () => Result | Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await task();
  } catch (error) {
    console.warn(`[auto-atomize] ${step} failed (notes safe):`, messageOf(error));
    return undefined;
  }
}

function guardedBy(
  harness: PermissionHarness,
  changeNote: NonNullable<AutoAtomizeRequest['changeNote']>,
): typeof changeNote {
  return async (path, change) => {
    const verdict = checkHarness({ type: 'write', target: path }, harness);
    if (verdict.ok) return changeNote(path, change);
    emitProcessAuth('write', path, verdict.reason, verdict.suggestion);
    throw new Error(verdict.reason);
  };
}
