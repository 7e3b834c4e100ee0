// Makes the card of one note: with a language model where one may be used, else from the note alone.

import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import { heuristicKeyIdeas, RECALL_LIMITS } from '#base/common/prose/key-ideas.ts';
import type { Language } from '#contract/texts/languages.ts';
import { parseJsonObjectLoose } from '#features/models/common/json-lenient.ts';
import { normalizedNoteBody } from '#vault/common/header/body.ts';
import type { Fiche, FicheEntry } from '../../common/fiche.ts';
import { parseFicheAnswer } from './answer.ts';
import { type FicheQuestion, ficheNoteTitle, fichePrompt } from './prompt.ts';

/** A shorter note is its own card: no model is called for it. */
const LEAST_BODY_CHARS = 120;

/** Answers with the model's text, or rejects. */
export type AskModel = (question: FicheQuestion) => Promise<string>;

export interface FicheNote {
  path: string;
  mtime: number;
}

export interface FicheServices {
  /** Rejects, or gives null, for a note that cannot be read. */
  readNote(path: string): Promise<string | null>;
  getFiche(path: string): Promise<Fiche | null>;
  /** False when the card is refused. */
  putFiche(path: string, fiche: Fiche, mtime: number, viaHosted: boolean): Promise<boolean>;
  /** Undefined where no model can be called. */
  askModel: AskModel | undefined;
  lang: Language;
  /** The model that is asked is the hosted AI. */
  isHosted: boolean;
  now(): number;
}

/** `touched`: the note still says what its card describes. `skipped`: there is nothing to describe. */
export type FicheOutcome = 'written' | 'touched' | 'skipped' | 'failed';

/** Rejects when the model or the bridge fails. */
export async function updateNoteFiche(
  { path, mtime }: FicheNote,
  entry: FicheEntry | undefined,
  services: FicheServices,
): Promise<FicheOutcome> {
  const text = await services.readNote(path).catch(() => null);
  const body = normalizedNoteBody(text ?? '');
  if (body.trim() === '') return 'skipped';
  const hash = textFingerprint(body);
  if (entry === undefined || entry.hash === hash) {
    const fiche = await services.getFiche(path).catch(() => null);
    if (fiche?.hash === hash && fiche.lang === services.lang) {
      const isStored = await services.putFiche(path, fiche, mtime, false);
      return isStored ? 'touched' : 'failed';
    }
  }
  const { fiche, isAsked } = await buildFiche(path, body, services);
  const isStored = await services.putFiche(path, fiche, mtime, services.isHosted && isAsked);
  return isStored ? 'written' : 'failed';
}

/** `isAsked` tells whether the model was called, however little came of it. */
async function buildFiche(
  path: string,
  body: string,
  { askModel, lang, now }: Pick<FicheServices, 'askModel' | 'lang' | 'now'>,
): Promise<{ fiche: Fiche; isAsked: boolean }> {
  const common = { v: 1, hash: textFingerprint(body), lang } as const;
  const title = ficheNoteTitle(path);
  const isAsked = askModel !== undefined && body.trim().length >= LEAST_BODY_CHARS;
  if (isAsked) {
    const answer = await askModel(fichePrompt(path, body, lang));
    const { ideas, claims, summary } = parseFicheAnswer(parseJsonObjectLoose(answer), body);
    if (ideas.length >= RECALL_LIMITS.IDEAS_MIN_VALID) {
      const details = { ideas, claims, summary: summary ?? title, source: 'llm' } as const;
      return { fiche: { ...common, ...details, at: now() }, isAsked };
    }
  }
  const details = { ideas: heuristicKeyIdeas(body), claims: [], summary: title } as const;
  return { fiche: { ...common, ...details, claims: [], source: 'heuristic', at: now() }, isAsked };
}
