// What a recall needs: the ideas of a note, somebody to grade the answer, and a day to come back.

import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { completeQuick } from '#features/models/page/complete.ts';
import { resolveFicheAiMode } from '#features/search/page/fiches/ai-mode.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import {
  isInjectionOnlyAnswer,
  isTrivialAnswer,
  normalizeRecallAnswer,
} from '../../common/recall/answers.ts';
import type { KeyIdeasEntry } from '../../common/recall/cache.ts';
import {
  parseRecallGrade,
  type RecallGrade,
  recallGradingPrompt,
} from '../../common/recall/grade.ts';
import { type KeyIdeas, keyIdeasForNote } from '../../common/recall/key-ideas.ts';
import { pickRecallDistractors } from '../../common/recall/options.ts';
import { recallSrKey, seedRecallRecord } from '../../common/recall/returns.ts';
import type { SrGrade } from '../../common/schedule.ts';
import { readReviews, type SrScheduler } from '../schedule.ts';
import { keepKeyIdeas, readKeyIdeasCache } from './cache-store.ts';

export interface RecallServicesOptions {
  reviews: Pick<SrScheduler, 'update'>;
  openNote(path: string): void;
}

export interface GradeRequest {
  question: string;
  ideas: KeyIdeas['ideas'];
  answer: string;
}

export type GradeOutcome =
  | { kind: 'graded'; result: RecallGrade }
  /** The answer says nothing, or only gives orders. */
  | { kind: 'trivial'; onlyOrders?: true }
  | { kind: 'selfcheck'; reason: 'no-ai' | 'failed' };

export type RecallServices = ReturnType<typeof createRecallServices>;

export function createRecallServices({ reviews, openNote }: RecallServicesOptions) {
  const aiAvailable = async () => (await resolveFicheAiMode()) !== 'none';

  return {
    aiAvailable,

    /** Null when the note has nothing to remember. `offline` asks no model. */
    async loadIdeas(
      path: string,
      title: string,
      { offline = false } = {},
    ): Promise<KeyIdeas | null> {
      const vault = getOrvane()?.vault;
      if (!vault?.readNote) return null;
      const known = await readKeyIdeasCache();
      const found = new Map<string, KeyIdeasEntry>();
      const hasModel = !offline && (await aiAvailable());
      const ideas = await keyIdeasForNote(path, {
        title,
        lang: readProfilePreferences().outputLanguage,
        readNote: async (path) => vault.readNote!(path),
        ...(hasModel && {
          complete: async (system, user) => (await completeQuick({ system, user })).text,
        }),
        cache: {
          get: (path) => known.get(path),
          set: (path, entry) => found.set(path, entry),
        },
      });
      if (found.size > 0) keepKeyIdeas(found);
      return ideas;
    },

    async grade({ question, ideas, answer }: GradeRequest): Promise<GradeOutcome> {
      const clean = normalizeRecallAnswer(answer);
      if (isTrivialAnswer(answer, question) || isTrivialAnswer(clean, question)) {
        return { kind: 'trivial' };
      }
      if (isInjectionOnlyAnswer(clean, question)) return { kind: 'trivial', onlyOrders: true };
      if (!(await aiAvailable())) return { kind: 'selfcheck', reason: 'no-ai' };
      try {
        const { outputLanguage } = readProfilePreferences();
        const prompt = recallGradingPrompt(question, ideas, clean, outputLanguage);
        const { text } = await completeQuick(prompt);
        const result = parseRecallGrade(text, ideas, clean, question);
        return result ? { kind: 'graded', result } : { kind: 'selfcheck', reason: 'failed' };
      } catch {
        return { kind: 'selfcheck', reason: 'failed' };
      }
    },

    /** Answers when the note comes back. */
    schedule(path: string, quality: SrGrade, daysAgo: number): number | null {
      const key = recallSrKey(path);
      readReviews()[key] ??= seedRecallRecord(daysAgo);
      void reviews.update(key, quality);
      return readReviews()[key]?.next_review ?? null;
    },

    openPassage(path: string, passage: string): void {
      openNote(path);
      eventBus.emit('reader:reveal-passage', { path, passage });
    },

    async loadDistractors(path: string, ideas: KeyIdeas['ideas']): Promise<string[]> {
      return pickRecallDistractors(await readKeyIdeasCache(), path, ideas);
    },
  };
}
