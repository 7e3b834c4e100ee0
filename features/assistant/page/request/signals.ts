// A request read once: all that decides how much work it deserves.

import type { Language } from '#contract/texts/languages.ts';
import { isNotePracticeQuestion, mentionsOwnNotes, needsDeepReading } from '../policy/questions.ts';
import type { ChatRoute } from './chat-route.ts';
import { type RequestCues, readCues } from './cues.ts';
import {
  type Comparison,
  collectDesignatedNotes,
  type DesignatedNote,
  detectComparison,
} from './designated.ts';
import { isFirstPerson } from './first-person.ts';
import { instructionOf } from './instruction.ts';
import {
  countPerimeters,
  countSubRequests,
  isContextFreeFollowUp,
  isJudgmentQuestion,
  isQuestionLike,
  requestedWordCount,
  startsInterrogative,
  writeToolsForTopic,
} from './lexicon.ts';
import { maskRequestText } from './masking.ts';
import { folderWords } from './note-words.ts';
import { detectSelfDisclosure } from './self-disclosure.ts';
import type { TitleMatcher } from './titles.ts';
import { isGeneralKnowledgeQuestion, wantsWebSearch } from './wants.ts';

export interface TurnSignals extends Omit<RequestCues, 'crossCutting'> {
  words: number;
  route: ChatRoute['route'];
  why: string;
  designated: readonly DesignatedNote[];
  compare: Comparison['kind'];
  operands: Comparison['operands'];
  /** Whole notes have to be read, and several of them. */
  synthesis: boolean;
  /** Parts of the vault that the request names. */
  perimeters: number;
  subRequests: number;
  requestedWords: number | null;
  /** The request names the user's own notes. */
  vaultMarker: boolean;
  firstPerson: boolean;
  inquiry: boolean;
  interrogative: boolean;
  generalQuestion: boolean;
  /** Advice or an opinion is wanted. */
  judgment: boolean;
  /** Means nothing without the turn before it. */
  noContent: boolean;
  /** The tools that write what is asked for, the likeliest first. */
  writeTools: readonly string[];
  /** How clearly the user wants to be known. */
  identity: 'explicit' | 'implicit' | null;
  attachmentChars: number;
  web: boolean;
  deep: boolean;
  appRequest: boolean;
  noteFocus: boolean;
  editIntent: boolean;
}

export interface SignalContext {
  lang: Language;
  /** Paths of the notes that the user chose. */
  mentions: readonly string[];
  /** Those of them that only came with the book or the author that is asked. */
  sources?: readonly string[] | undefined;
  titles: TitleMatcher | null;
  attachmentChars: number;
  webAllowed: boolean;
  /** An order to the application itself. */
  appRequest: boolean;
  /** The request is about the open note alone. */
  noteFocus: boolean;
  /** A note is to be changed. */
  editIntent: boolean;
}

export function buildTurnSignals(routed: ChatRoute, turn: SignalContext): TurnSignals {
  const { route, why, deep = false, hintedTool } = routed;
  const question = instructionOf(routed.question);
  const { mentions, sources, titles, noteFocus, editIntent, appRequest } = turn;
  const masked = maskRequestText(question, titles);
  const inquiry = isQuestionLike(masked);
  const { crossCutting, ...cues } = readCues(masked, inquiry);
  const isAboutPractice = isNotePracticeQuestion(question);
  const designated = collectDesignatedNotes(question, masked, { mentions, sources, titles });
  const named = designated.filter(({ kind }) => kind !== 'source');
  const { kind: compare, operands } = detectComparison(masked, named, titles);
  const identity =
    routed.selfDisclosure && route !== 'create'
      ? (detectSelfDisclosure(question)?.strength ?? 'implicit')
      : null;
  return {
    ...cues,
    words: masked.match(/[a-z0-9]+(?:['-][a-z0-9]+)*/g)?.length ?? 0,
    route,
    why,
    designated,
    compare,
    operands,
    identity,
    inquiry,
    synthesis: crossCutting || needsDeepReading(masked),
    wholeScope: cues.wholeScope && !isAboutPractice,
    wholeVault: cues.wholeVault && !isAboutPractice,
    pluralVault: cues.pluralVault && !isAboutPractice && designated.length === 0,
    perimeters: countPerimeters(masked, folderWords(titles)),
    subRequests: countSubRequests(masked),
    requestedWords: requestedWordCount(masked),
    vaultMarker: mentionsOwnNotes(question),
    firstPerson: isFirstPerson(question, turn.lang),
    interrogative: startsInterrogative(masked),
    generalQuestion: isGeneralKnowledgeQuestion(question),
    judgment: isJudgmentQuestion(masked),
    noContent: isContextFreeFollowUp(masked),
    writeTools: writeTools(masked, { route, identity }, hintedTool),
    attachmentChars: turn.attachmentChars,
    web: turn.webAllowed && wantsWebSearch(question),
    deep,
    appRequest,
    noteFocus,
    editIntent,
  };
}

function writeTools(
  masked: string,
  { route, identity }: Pick<TurnSignals, 'route' | 'identity'>,
  hintedTool?: string,
): string[] {
  if (identity === 'implicit') return ['propose_identity'];
  const tools = route === 'create' ? writeToolsForTopic(masked) : [];
  return [...new Set([...(hintedTool === undefined ? [] : [hintedTool]), ...tools])];
}
