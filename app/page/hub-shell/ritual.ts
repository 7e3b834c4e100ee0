// The ritual of the day and the day's objectives.

import { loadedOnce } from '#base/common/loaded-once.ts';
import { openWhenLoaded } from '#base/ui/open-when-loaded.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { pauseFrames } from '#features/graph/page/frame/loop.ts';
import type { HubOptions } from '#features/hub/page/options.ts';
import { getFlashcardDeck, upsertGeneratedDeck } from '#features/learning/page/decks.ts';
import { createDailyObjectives } from '#features/learning/page/objectives/service.ts';
import {
  reportObjectivesFailure,
  startObjectives,
} from '#features/learning/page/objectives/start.ts';
import { startRitual } from '#features/learning/page/ritual/start.ts';
import { markDemoRitual } from '#features/learning/page/ritual/telemetry.ts';
import { countNotesToSort } from '#features/review/page/inbox/to-sort.ts';
import { createDemoSeedStore, startDemoUniverse } from '#features/universes/page/demo-seed.ts';
import type { Doors } from './doors.ts';
import type { joinLearning } from './learning.ts';

/** The home page shows the objectives from its first moment. */
export function joinObjectives() {
  const objectives = createDailyObjectives(countNotesToSort);
  startObjectives(objectives);
  const regenerate = () => objectives.regenerate().then(() => {}, reportObjectivesFailure);
  return {
    leads: {
      getDailyObjectives: () => objectives.peek()?.objectives ?? null,
      toggleDailyObjective: (id) => void objectives.toggleDone(id),
      regenerateDailyObjectives: regenerate,
      onDailyObjectivesChange: objectives.onChange,
    } satisfies Partial<HubOptions>,
    ports: { regenerateDailyObjectives: regenerate } satisfies ActionPorts,
  };
}

export function joinRitual(
  { data, nodeById, selectNode }: PanelHandles,
  doors: Doors,
  { reviews, openReviewer }: ReturnType<typeof joinLearning>,
) {
  const openNote = (path: string) => doors.openNote(path);

  // Nothing of it loads before it is shown for the first time.
  const ritual = loadedOnce(async () => {
    const [{ createDailyResurface }, { createRecallServices }] = await Promise.all([
      import('#features/learning/page/ritual/ritual.ts'),
      import('#features/learning/page/recall/services.ts'),
    ]);
    return createDailyResurface({
      sources: { nodes: data.nodes, nodeById },
      recall: createRecallServices({ reviews, openNote }),
      openNote,
      focusNode: (path) => void (nodeById.has(path) && selectNode(path)),
      openReview(id) {
        const cardId = /^flashcard:(.*)$/s.exec(id)?.[1];
        if (cardId === undefined) openNote(id);
        else void openReviewer(undefined, cardId);
      },
      openTensions: doors.openTensions,
      openLinkReview: (batch) => doors.openReview({ filter: 'lier', ...batch }),
    });
  });
  async function show(): Promise<void> {
    const resumeFrames = pauseFrames(); // the first card does not wait for the universe behind it
    try {
      await openWhenLoaded(ritual, (made) => made.show());
    } finally {
      resumeFrames();
    }
  }
  startRitual({
    show,
    showIfAny: async () => (await ritual()).showIfAny(),
    async isFirstDay() {
      const { isFirstRunRitual } = await import('#features/learning/page/ritual/inputs.ts');
      return isFirstRunRitual(data.nodes);
    },
  });
  const decks = { get: getFlashcardDeck, create: upsertGeneratedDeck };
  void startDemoUniverse(createDemoSeedStore(null, decks), async () => {
    reviews.load();
    markDemoRitual();
    await ritual(); // while it loads, `show` would take the keys of who writes
    return () => void show();
  });
  const ports: ActionPorts = { showResurface: () => void show() };
  return { show, ports };
}
