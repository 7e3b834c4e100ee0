// What is asked back when a request could mean several things.

import { contentWords } from '#base/common/prose/fold.ts';
import type { Language } from '#contract/texts/languages.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { kivoText } from '../kivo-text.ts';
import { maskRequestText } from '../request/masking.ts';
import { describedNoteCandidates, endsWithFolder, topFolders } from '../request/note-words.ts';
import { sharedNameIn, withNote } from '../request/shared-names.ts';
import type { TurnSignals } from '../request/signals.ts';
import type { TitleMatcher } from '../request/titles.ts';

export interface ClarifyRequest {
  kind: 'note' | 'perimeter';
  question: string;
  choices: readonly ClarifyChoice[];
}

export interface ClarifyChoice {
  label: string;
  /** The request with this choice made. */
  message: string;
}

export interface ClarifyContext {
  question: string;
  lang: Language;
  signals: TurnSignals;
  titles: TitleMatcher | null;
}

const LEAST_CHOICES = 2;
const MOST_NOTES = 4;
const MOST_NAMESAKES = 8;
const MOST_FOLDERS = 3;

/** They say that a report is wanted, not on what. */
const REPORT_WORDS: ReadonlySet<string> = new Set(
  `bilan plan rapport synthese dossier resume point recap recapitulatif complet complete detaille
  exhaustif global globale general generale fais fait prepare redige ecris donne moi report summary
  overview review full detailed make write give informe resumen balance completo completa detallado haz
  prepara escribe dame hazme preparame escribeme`.split(/\s+/),
);

/** "Que dit [[Sommeil]] ?", when there are several of that name. */
export function clarifyName({
  question,
  lang,
  titles,
}: Omit<ClarifyContext, 'signals'>): ClarifyRequest | undefined {
  const shared = sharedNameIn(question, titles);
  if (!titles || !shared) return undefined;
  const choices = shared.notes.slice(0, MOST_NAMESAKES).map((path) => {
    const message = withNote(question, shared, titles.links().linkTo(path));
    return { label: withoutMd(path), message };
  });
  return { kind: 'note', question: kivoText(lang, 'kivoContract.clarify.note'), choices };
}

/** "Ma note sur le café", when there are several. */
export function clarifyNote(context: ClarifyContext): ClarifyRequest | undefined {
  const { question, lang, signals, titles } = context;
  const { designated } = signals;
  if (designated.some(({ path, kind }) => path !== null && kind !== 'described')) return undefined;
  for (const { text, path } of designated) {
    const candidates = path === null ? describedNoteCandidates(text, titles, MOST_NOTES) : [];
    if (candidates.length < LEAST_CHOICES || candidates.length > MOST_NOTES) continue;
    const choices = candidates
      .map((path) => titles!.links().linkTo(path))
      .map((name) => ({
        label: name,
        message: `${question.trim()} — « ${name} »`,
      }));
    return { kind: 'note', question: kivoText(lang, 'kivoContract.clarify.note'), choices };
  }
  return undefined;
}

/** "Fais-moi un rapport complet", on anything. */
export function clarifyPerimeter(context: ClarifyContext): ClarifyRequest | undefined {
  const { question, lang, signals, titles } = context;
  const { deliverable, complete, designated, perimeters, wholeVault } = signals;
  if ((!deliverable && !complete) || endsWithFolder(question, titles)) return undefined;
  const namesSubject = contentWords(maskRequestText(question, titles)).some(
    (word) => !REPORT_WORDS.has(word),
  );
  if (designated.length > 0 || perimeters > 0 || wholeVault || namesSubject) return undefined;
  const folders = topFolders(titles)
    .map(([name]) => name)
    .filter((name) => !/^[_.]/.test(name))
    .slice(0, MOST_FOLDERS);
  if (folders.length < LEAST_CHOICES) return undefined;
  const say = (key: string) => kivoText(lang, `kivoContract.clarify.${key}`);
  const choose = (label: string, name: string) => ({
    label,
    message: `${question.trim()} — ${name}`,
  });
  const choices = [
    ...folders.map((name) => choose(name, name)),
    choose(say('everything'), say('everythingMessage')),
  ];
  return { kind: 'perimeter', question: say('perimeter'), choices };
}

export function clarifyText({ question, choices }: ClarifyRequest): string {
  return [question, '', ...choices.map(({ label }) => `- ${label}`)].join('\n');
}
