// Today's objectives: made once a day by a model, ticked by the user or by the notes they write.

import { afterThoughts } from '#features/models/common/thoughts.ts';
import { streamLlm } from '#features/models/page/client.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import {
  completionsBy,
  type DailyObjective,
  type DailyObjectives,
  fnv1aHex,
  type ManualEntry,
  manualObjective,
  parseObjectivesAnswer,
  setDone,
  yesterdayKey,
} from '../../common/objectives/objectives.ts';
import { dailyObjectivesPrompt, type SignalsSnapshot } from '../../common/objectives/prompt.ts';
import { createListeners } from '../listeners.ts';
import { withoutSelfWrites } from './self-writes.ts';
import { collectObjectiveSignals } from './signals.ts';
import {
  readDailyObjectives,
  readDayNoteTicks,
  saveDailyObjectives,
  ticksTaken,
  todaysKey,
} from './store.ts';

/** `background`: nobody asked, and a model that needs a yes first is not called. */
export type GenerationOrigin = 'background' | 'user';

export interface DailyObjectivesService {
  /** Rejects when the model fails; nothing is stored then. */
  getToday(origin?: GenerationOrigin): Promise<DailyObjectives>;
  /** New ones in place of those that a model made. What the user wrote stays, whatever happens. */
  regenerate(): Promise<DailyObjectives>;
  /** Answers the objectives that these notes ticked. */
  detectCompletions(changedPaths: readonly string[]): DailyObjective[];
  /** Counts what was ticked in the note of the day. */
  readTicks(): Promise<void>;
  /** Null when there is no such objective, neither today nor yesterday. */
  toggleDone(id: string): DailyObjective | null;
  addManualEntry(entry: ManualEntry): DailyObjective;
  /** Without asking a model; null when there are none yet. */
  peek(): DailyObjectives | null;
  /** Answers what unsubscribes. */
  onChange(listener: (record: DailyObjectives) => void): () => void;
}

/** `countToSort`: the notes that wait in the inbox. */
export function createDailyObjectives(countToSort: () => Promise<number>): DailyObjectivesService {
  const listeners = createListeners<DailyObjectives>('daily-objectives');
  let running: Promise<DailyObjectives> | undefined;
  ticksTaken.add(listeners.tell);

  function generate(origin: GenerationOrigin): Promise<DailyObjectives> {
    const made = generateDailyObjectives(origin, countToSort);
    running = made;
    made
      .then(listeners.tell, () => {}) // the caller hears of a failure
      .finally(() => {
        if (running === made) running = undefined;
      });
    return made;
  }

  function change(record: DailyObjectives): void {
    saveDailyObjectives(record);
    listeners.tell(record);
  }

  return {
    async getToday(origin = 'background') {
      return today() ?? running ?? generate(origin);
    },
    regenerate: () => generate('user'),
    detectCompletions(changedPaths) {
      const record = today();
      if (!record) return [];
      const done = completionsBy(record.objectives, withoutSelfWrites(changedPaths));
      for (const [objective, doneNote] of done) {
        Object.assign(objective, { done: true, doneAt: Date.now(), doneNote });
      }
      if (done.size > 0) change(record);
      return [...done.keys()];
    },
    readTicks: () => readDayNoteTicks(todaysKey()),
    toggleDone(id) {
      const isMeant = (objective: DailyObjective) => objective.id === id;
      // After midnight an open window still shows those of the day before.
      const days = [today(), readDailyObjectives(yesterdayKey(new Date()))];
      const record = days.find((day) => day?.objectives.some(isMeant));
      const at = record?.objectives.findIndex(isMeant) ?? -1;
      const objective = record?.objectives[at];
      if (!record || !objective) return null;
      const toggled = setDone(objective, !objective.done, Date.now());
      change({ ...record, objectives: record.objectives.with(at, toggled) });
      return toggled;
    },
    addManualEntry(entry) {
      const record = today() ?? {
        date: todaysKey(),
        generatedAt: Date.now(),
        signalsHashShort: '',
        objectives: [],
      };
      const objective = manualObjective(entry, record);
      record.objectives.push(objective);
      change(record);
      return objective;
    },
    peek: today,
    onChange: listeners.add,
  };
}

function today(): DailyObjectives | null {
  return readDailyObjectives(todaysKey());
}

async function generateDailyObjectives(
  origin: GenerationOrigin,
  countToSort: () => Promise<number>,
): Promise<DailyObjectives> {
  const idsDone = () => (today()?.objectives ?? []).flatMap(({ id, done }) => (done ? id : []));
  const doneBefore = new Set(idsDone());
  const signals = await collectObjectiveSignals(countToSort);
  const { system, user } = dailyObjectivesPrompt(signals, readProfilePreferences().outputLanguage);
  let answer = '';
  await streamLlm(
    {
      origin,
      tier: 'synthesis',
      temperature: 0.55,
      maxTokens: 4000,
      messages: [
        { role: 'system', content: system },
        { role: 'user', content: user },
      ],
    },
    {
      onChunk(delta) {
        answer += delta;
      },
    },
  );
  const date = todaysKey();
  const made = parseObjectivesAnswer(afterThoughts(answer), date);
  // What the user added or ticked while the model was at it counts too.
  const doneSince = new Set(idsDone()).difference(doneBefore);
  const own = (today()?.objectives ?? []).filter(
    ({ id, origin }) => origin === 'manual' || doneSince.has(id),
  );
  const record = {
    date,
    generatedAt: Date.now(),
    signalsHashShort: hashOf(signals),
    objectives: [...own, ...made.filter(({ id }) => !doneSince.has(id))],
  };
  saveDailyObjectives(record);
  return record;
}

function hashOf(signals: SignalsSnapshot): string {
  const { recent7Count: r, projectsInMotion, srDue: sr, streak: st, inboxCount: ib } = signals;
  const p = projectsInMotion.map(({ name }) => name).join(',');
  return fnv1aHex(JSON.stringify({ r, p, sr, st, ib }));
}
