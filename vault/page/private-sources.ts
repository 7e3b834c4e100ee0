// Notes that stay private because a model made them of private ones: told before they are written, and
// let go by the user.

import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { basenameTitle } from '../common/header/title.ts';
import { isMd, rebasePath } from '../common/paths/entries.ts';
import {
  type KeptPrivateNote,
  keptPrivate,
  keptPrivateAmong,
  keptPrivateFor,
  type NoteText,
  privateSourceAmong,
  releasedFromPrivate,
  withLostRefusal,
} from '../common/registry/kept-private.ts';
import { openNote } from './open-notes/open-notes.ts';
import { showUndoToast } from './undo-toast.ts';

/** Two lines and a choice take longer to read than an outcome. */
const TOAST_MS = 12_000;

/** What the first private one of these notes is called: a new note made of them stays as private. */
export async function findPrivateSource(paths: readonly string[]): Promise<string | undefined> {
  return privateSourceAmong(await readNotes(paths));
}

/** What the toast on new notes says more, when some of them stay private. */
export async function privacyOfNew(
  paths: readonly string[],
): Promise<Pick<Toast, 'sub' | 'more' | 'duration'>> {
  const kept = keptPrivateAmong(await readNotes(paths));
  const [first] = kept;
  if (!first) return {};
  const said = kept.length === 1 ? 'stays' : 'manyStay';
  return {
    sub: translate(`keptPrivate.${said}`, { n: kept.length, title: first.source }),
    more: {
      label: translate('keptPrivate.allow'),
      onClick: () => void allowPublishing(...kept.map(({ path }) => path)),
    },
    duration: TOAST_MS,
  };
}

/** For new notes of which nothing else tells. */
export async function tellPrivacyOfNew(paths: readonly string[]): Promise<void> {
  const privacy = await privacyOfNew(paths);
  if (!privacy.sub) return;
  const message = translate('vaultOps.created', { title: paths.map(basenameTitle).join(', ') });
  eventBus.emit('toast:info', { message, ...privacy });
}

/** The user's word that notes may be published although they were made of a private one. */
export async function allowPublishing(...paths: readonly string[]): Promise<void> {
  const released: KeptPrivateNote[] = [];
  try {
    const notes = await readNotes(paths);
    const there = notes.flatMap(({ path, text }) => (text === null ? [] : path));
    for (const path of there.length > 0 ? there : paths) {
      await changeOpenNote(path, (text) => {
        released.push(...keptPrivateAmong([{ path, text }]));
        return releasedFromPrivate(text);
      });
    }
    const stopFollowing = onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
      for (const note of released) note.path = rebasePath(note.path, oldPath, newPath) ?? note.path;
    });
    showUndoToast({
      message: translate('keptPrivate.allowed'),
      async undo() {
        for (const { path, source } of released) {
          await changeOpenNote(path, (text) => keptPrivate(text, source));
        }
      },
      onEnd: stopFollowing,
    });
  } catch (error) {
    const message = translate('keptPrivate.allowFailed');
    eventBus.emit('toast:error', { message, sub: ipcErrorMessage(error) });
  }
}

/** Together with what somebody may be typing there. */
async function changeOpenNote(path: string, edit: (text: string) => string): Promise<void> {
  const note = openNote(path);
  await note.read();
  await note.flush();
  const { content } = note; // an editor in which everything was written over lacks the header
  await note.change((text) => edit(withLostRefusal(text, content)));
  if (!note.isDirty) return;
  const [found] = await readNotes([path]); // what counts is the file: one may type on meanwhile
  const text = found?.text ?? null;
  if (text === null || keptPrivateFor(edit(text)) !== keptPrivateFor(text)) {
    throw new Error(translate('ipcError.UNKNOWN'));
  }
}

export function readNotes(paths: readonly string[]): Promise<NoteText[]> {
  const read = getOrvane()?.vault?.readSafe;
  return Promise.all(
    paths.map(async (path) => ({ path, text: isMd(path) ? ((await read?.(path)) ?? null) : null })),
  );
}
