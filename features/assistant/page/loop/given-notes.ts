// The notes whose words a model has been given: a new note that it writes then is as private as they are.

import type { ToolOutcome } from '#features/commands/common/tool-records.ts';
import { notesBehind } from '#features/thinking/page/handed-texts.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import { followsOn, isAboutConversation } from '../request/follow-up.ts';
import { saidInPrompt } from '../request/history.ts';
import { currentTitleMatcher, wikilinkedNotes } from '../request/titles.ts';
import { isGeneralKnowledgeQuestion } from '../request/wants.ts';
import { searchHits } from '../tools/search-outcome.ts';
import type { AgentLoopInput, AgentStep } from './types.ts';

type Given = Pick<AgentLoopInput, 'question' | 'mentions' | 'history' | 'enclosed'>;

/**
 * For what a model writes. Earlier answers count while they stand in its prompt; those that it has in
 * short (`isSummed`), where the request builds on them.
 */
export function notesGiven(
  input: Given,
  { steps = [], isSummed = false }: { steps?: readonly AgentStep[]; isSummed?: boolean } = {},
): string[] {
  const { history = [] } = input;
  const own = ownNotes(input, steps);
  const said =
    isSummed && buildsOnEarlier(input, own)
      ? history
      : withFirstQuestion(saidInPrompt(history), history);
  return [...new Set([...own, ...notesOf(said)])];
}

/** For the answer itself: else one private note would cling to all that is said after it. */
export function notesOfAnswer(input: Given, steps: readonly AgentStep[]): string[] {
  const own = ownNotes(input, steps);
  return buildsOnEarlier(input, own) ? notesGiven(input, { steps }) : own;
}

/** A note of which only the title was named does not count. */
export function notesToldBy(outcome: ToolOutcome): readonly string[] {
  if (outcome.status === 'error') return outcome.sources ?? [];
  if (outcome.status !== 'ok' || outcome.tool === 'list_recent') return [];
  if (outcome.tool !== 'search_vault') return outcome.sources ?? [];
  return searchHits(outcome).flatMap(({ path, excerpt }) => (excerpt ? path : []));
}

function ownNotes(
  { question, mentions = [], enclosed = [] }: Given,
  steps: readonly AgentStep[],
): string[] {
  const named = mentions.flatMap(({ path, excerpt }) => (excerpt.trim() ? path : []));
  const found = steps.flatMap(({ outcome }) => notesToldBy(outcome));
  return [...new Set([...named, ...enclosed, ...notesBehind(question), ...found])];
}

/** A page is called after its question, and an old answer tells its notes by it, though the prompt lacks it. */
function withFirstQuestion(
  said: readonly ChatMessage[],
  history: readonly ChatMessage[],
): readonly ChatMessage[] {
  const before = history.at(-said.length - 1);
  return said[0]?.role === 'assistant' && before?.role === 'user' ? [before, ...said] : said;
}

function notesOf(messages: readonly ChatMessage[]): string[] {
  return messages.flatMap(({ role, content, madeFrom }, at) => {
    if (role === 'user') return notesBehind(content);
    return madeFrom ?? notesLinkedIn(`${messages[at - 1]?.content ?? ''}\n${content}`);
  });
}

/** Conversations from before answers remembered their notes tell them only by their links. */
function notesLinkedIn(text: string): string[] {
  const titles = currentTitleMatcher();
  return titles ? wikilinkedNotes(text, titles) : [];
}

function buildsOnEarlier({ question, history = [] }: Given, own: readonly string[]): boolean {
  const isAlone = own.length > 0 || isGeneralKnowledgeQuestion(question);
  return !isAlone || followsOn(question, history) || isAboutConversation(question);
}
