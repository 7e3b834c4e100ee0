// The objectives of each day as the page keeps them, and the note that shows them in the vault.

import { messageOf } from '#base/common/message-of.ts';
import { parseJson } from '#base/common/parse-json.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { scopedDynamicKey } from '#base/page/storage/index.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { dayNoteMarkdown, dayNotePath, updatedDayNote } from '../../common/objectives/day-note.ts';
import {
  type DailyObjectives,
  isoDayKey,
  soundObjectives,
} from '../../common/objectives/objectives.ts';

const ATTEMPTS = 2;

/** Null when there is no record of that day. */
export function readDailyObjectives(date: string): DailyObjectives | null {
  try {
    const text = localStorage.getItem(scopedDynamicKey('DAILY_OBJECTIVES_PREFIX', date));
    return text === null ? null : soundObjectives(parseJson(text), date);
  } catch {
    return null;
  }
}

/** The note follows, without a wait. */
export function saveDailyObjectives(record: DailyObjectives): void {
  const former = readDailyObjectives(record.date)?.objectives ?? [];
  try {
    const key = scopedDynamicKey('DAILY_OBJECTIVES_PREFIX', record.date);
    localStorage.setItem(key, JSON.stringify(record));
  } catch {
    // the note still tells of them
  }
  void writeDailyObjectivesNote(
    record,
    former.map(({ text }) => text),
  );
}

let lastWrite: Promise<void> = Promise.resolve();

/** One after the other, the newest last. `formerTexts` are objectives that the note may still show. */
export function writeDailyObjectivesNote(
  record: DailyObjectives,
  formerTexts: readonly string[] = [],
): Promise<void> {
  const shown = structuredClone(record);
  lastWrite = lastWrite.then(async () => {
    for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
      try {
        return await writeOnce(shown, formerTexts);
      } catch (error) {
        // It may have changed meanwhile: once more, on what it holds now.
        if (attempt === ATTEMPTS) {
          console.warn('[daily-objectives] vault persist failed:', messageOf(error));
        }
      }
    }
  });
  return lastWrite;
}

async function writeOnce(record: DailyObjectives, formerTexts: readonly string[]): Promise<void> {
  const { vault, app } = getOrvane() ?? {};
  if (!vault?.readSafe || !vault.writeNote || !vault.createNote) return;
  const path = dayNotePath(record.date);
  const { outputLanguage } = readProfilePreferences();
  const context = buildWriteContext('kivo', 'daily-objectives', [path], { origin: 'ai' });
  const note = await vault.readSafe(path);
  if (note === null) {
    const vaultId = (await app?.info?.())?.vaultRoot;
    const text = dayNoteMarkdown(record, outputLanguage);
    await vault.createNote(path, text, context, vaultId === undefined ? {} : { vaultId });
    return;
  }
  const text = updatedDayNote(note, record, outputLanguage, formerTexts);
  if (text === null || text === note) return;
  await vault.writeNote(path, text, context, { expectedContent: note });
}

/** What the user noted themselves on each of the last days, the newest first. */
export function recentObjectiveCaptures(
  days = 30,
  date = new Date(),
): { kind: string; done: boolean }[] {
  return Array.from({ length: Math.max(1, days) }, (_, back) => {
    const day = new Date(date);
    day.setDate(day.getDate() - back);
    return readDailyObjectives(isoDayKey(day))?.objectives ?? [];
  })
    .flat()
    .flatMap(({ origin, captureKind, done }) =>
      origin === 'manual' && captureKind ? [{ kind: captureKind, done }] : [],
    );
}
