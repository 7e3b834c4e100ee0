// Writes down where captured notes would have been filed, and where the user filed them.

import { logDecision, readDecisionJournal, settleDecision } from '#base/page/decision-journal.ts';
import { nextTask } from '#base/page/next-task.ts';
import { runInSlices } from '#base/page/slices.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { inboxFolderAmong } from '#vault/common/structure/library.ts';
import {
  captureRecord,
  folderWords,
  planCaptures,
  predictFolder,
} from '../../common/inbox/capture-destination.ts';

const EXCERPT_LENGTH = 600;

/** Their texts say too little, as was found out: by path, with their hashes. */
const mute = new Map<string, string>();

let latest: Promise<void> = Promise.resolve();

/** One pass after the other. Never rejects. */
export function runCaptureDestinationPass(
  manifest: NoteIndexManifest | null,
  readNote: (path: string) => Promise<string | null>,
): Promise<void> {
  if (manifest) {
    latest = latest
      .then(nextTask) // others work on the same news
      .then(() => learn(manifest, readNote))
      .catch((error) => console.warn('[decide] balayage capture-dest en échec', error));
  }
  return latest;
}

async function learn(
  manifest: NoteIndexManifest,
  readNote: (path: string) => Promise<string | null>,
): Promise<void> {
  const groups = new Set(Object.values(manifest.entries).map(({ group }) => group));
  const inbox = inboxFolderAmong([...groups]);
  if (inbox === '') return;
  const now = Date.now();
  const { settle, predict } = planCaptures(readDecisionJournal(), manifest, inbox, now);
  for (const { id, verdict, movedTo } of settle) {
    settleDecision(id, verdict, { now, ...(movedTo !== undefined && { meta: { movedTo } }) });
  }
  const unknown = predict.filter(({ path, hash }) => mute.get(path) !== hash);
  if (unknown.length === 0) return;
  const words = await runInSlices(folderWords(manifest, inbox));
  if (words.folders.size === 0) return;
  for (const note of unknown) {
    const text = (await readNote(note.path).catch(() => null)) ?? '';
    const body = frontmatterBody(text).trim().slice(0, EXCERPT_LENGTH);
    const guess = predictFolder(`${note.title}\n${body}`, words);
    if (guess) logDecision(captureRecord(note, guess, now));
    else mute.set(note.path, note.hash);
  }
}

/** The user filed the note. */
export function settleCaptureOnMove(from: string, to: string): void {
  const record = readDecisionJournal().findLast(
    ({ task, verdict, meta }) => task === 'capture-dest' && verdict === null && meta?.path === from,
  );
  if (record) settleDecision(record.id, parentPath(to), { meta: { movedTo: to } });
}
