// What stays of what one has read: the reviews and their window.

import { loadedOnce } from '#base/common/loaded-once.ts';
import { onPageActiveChange } from '#base/page/page-activity.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { openWhenLoaded } from '#base/ui/open-when-loaded.ts';
import { focusManagedWindow, registerManagedWindow } from '#base/ui/windows/manager.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import { setQuizRuntime } from '#features/editor/page/blocks/runtimes.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { scanQuizFences } from '#features/learning/common/quiz/fences.ts';
import { isDue } from '#features/learning/common/schedule.ts';
import {
  addCognitiveXp,
  readCognitiveXp,
  writeCognitiveXp,
} from '#features/learning/page/cognitive-xp.ts';
import { allFlashcardCards } from '#features/learning/page/decks.ts';
import { followMovedNotes } from '#features/learning/page/follow-moves.ts';
import { renderQuizCard } from '#features/learning/page/quiz/card.ts';
import { type OpenNotes, vaultQuizScoreIO } from '#features/learning/page/quiz/score.ts';
import { createSrStatusPanel } from '#features/learning/page/review-count.ts';
import {
  fireSrOpen,
  openDueReview,
  openQuizOf,
  takeQuizOf,
} from '#features/learning/page/reviews.ts';
import {
  createSrScheduler,
  restoreLearning,
  type SrState,
  srDueCount,
} from '#features/learning/page/schedule.ts';
import { createStreakStore } from '#features/learning/page/streak.ts';
import { createXpStore } from '#features/learning/page/xp.ts';
import { completeQuick } from '#features/models/page/complete.ts';
import type { Doors } from './doors.ts';

const MINUTE_MS = 60_000;

export function joinLearning({ nodeById, state }: PanelHandles, doors: Doors, notes: OpenNotes) {
  const reviews = createSrScheduler({ state: state as SrState });
  reviews.load();
  const xp = createXpStore();
  xp.load();
  const streak = createStreakStore();
  streak.load();
  const dueCount = () => srDueCount((path) => nodeById.has(path));
  const status = createSrStatusPanel({ srSys: { dueCount } });

  function refresh(): void {
    reviews.rebuildVisualCache();
    streak.reconcile();
    status.refreshCount();
  }
  refresh();
  setInterval(() => document.hidden || refresh(), MINUTE_MS);
  onPageActiveChange((isActive) => isActive && refresh()); // days may have passed
  void restoreLearning()
    .then((hasChanged) => {
      if (!hasChanged) return;
      reviews.load();
      refresh();
    })
    .catch((error) => console.error('[reviews] the second copy could not be read', error));
  followMovedNotes();

  // Only who reviews pays for the window.
  const reviewer = loadedOnce(async () => {
    const [{ createFlashcardsReviewer }, { vaultNoteAccess }] = await Promise.all([
      import('#features/learning/page/reviewer/reviewer.ts'),
      import('#features/learning/page/reviewer/note-access.ts'),
    ]);
    const quizScoreIO = vaultQuizScoreIO(notes);
    const made = createFlashcardsReviewer({
      sr: reviews,
      xp,
      streak,
      quizScoreIO,
      notes: vaultNoteAccess(quizScoreIO),
      openNoteInReader: (path) => doors.openNote(path),
      awardCognitiveMemorize(cardId) {
        writeCognitiveXp(addCognitiveXp(readCognitiveXp(), 'MEMORIZE_CARD', { cardId }));
      },
      model: async (prompt) => (await completeQuick(prompt)).text,
    });
    registerManagedWindow({
      id: 'flashcards-reviewer',
      labelKey: 'rail.flashcards.label',
      railAction: 'open-sr',
      rootSelector: '#flashcards-reviewer',
      defaultSnap: 'full',
      close: made.close,
      reopen: () => made.open(),
    });
    return made;
  });
  const openReviewer = (...target: Parameters<Awaited<ReturnType<typeof reviewer>>['open']>) =>
    openWhenLoaded(reviewer, (window) => {
      window.open(...target);
      focusManagedWindow('flashcards-reviewer');
    });
  onPageEvent('orvane:sr-open', (request) => {
    const mode = request?.mode === 'quiz' ? 'quiz' : 'review';
    void openReviewer(request?.deckId, undefined, mode);
  });
  setQuizRuntime({ scanQuizFences, renderQuizCard });

  const ports: ActionPorts = {
    openRevision: () => fireSrOpen(),
    startRevision() {
      const isStarted = openDueReview();
      if (!isStarted) fireSrOpen();
      return isStarted;
    },
    takeQuiz: takeQuizOf,
  };
  return {
    reviews,
    xp,
    streak,
    dueCount,
    openReviewer,
    ports,
    takeQuiz: openQuizOf,
    isDue(path: string): boolean {
      const record = state && (state as SrState).palaceSR?.[path];
      return record !== undefined && isDue(record, Date.now());
    },
    /** The cards that were made from it; the list of decks when there are none. */
    reviewNote(path: string): void {
      const card = allFlashcardCards().find(({ source }) => source === path);
      void openReviewer(undefined, card?.id);
    },
  };
}
