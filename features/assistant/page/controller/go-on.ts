// What a question takes from the turn before it.

import type { ChatMessage } from '#vault/common/chat-note.ts';
import type { ChatRoute } from '../request/chat-route.ts';
import {
  goesOn,
  maySpeakOfAnswer,
  notesAnsweredFrom,
  saysNothingAlone,
  withQuestionBefore,
} from '../request/follow-up.ts';
import { currentTitleMatcher } from '../request/titles.ts';

export interface EarlierTurn {
  /** After an answer from the notes, a question that goes on stays with them. */
  routed: ChatRoute;
  /** As in the agent's input. */
  sought?: readonly string[];
  /** Paths of notes that the last answer rests on, where the question may mean little without it. */
  notes: readonly string[];
}

export function goOn(routed: ChatRoute, history: readonly ChatMessage[]): EarlierTurn {
  const { question } = routed;
  const cited = notesAnsweredFrom(history, currentTitleMatcher());
  const notes = saysNothingAlone(question) ? cited : [];
  const both = withQuestionBefore(question, history);
  if (both === undefined) return { routed, notes };
  if (!goesOn(question, history)) {
    // On the route `chat` nothing is looked up.
    const isLoose = routed.route === 'chat' && maySpeakOfAnswer(question);
    return {
      routed,
      notes: isLoose ? cited : notes,
      ...(cited.length > 0 && { sought: [question, both] }),
    };
  }
  const staysWithNotes = cited.length > 0 && routed.route === 'chat' && !routed.selfDisclosure;
  const fromNotes = { route: 'vault', vaultBridge: false, why: 'follow-up' } as const;
  return { routed: staysWithNotes ? { ...routed, ...fromNotes } : routed, notes, sought: [both] };
}
