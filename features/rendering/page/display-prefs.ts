// How notes are shown for reading: switches that the reader and the settings share.

import type { StorageKeyName } from '#base/common/storage/keys.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';

export type NoteDisplayPref = 'strictLineBreaks' | 'footerVisible' | 'footerCollapsed';

const listeners = new Set<(pref: NoteDisplayPref) => void>();

export const getStrictLineBreaks = () => readStoredString('NOTE_STRICT_LINE_BREAKS') === '1';
export const getNoteFooterVisible = () => readStoredString('NOTE_FOOTER_VISIBLE') !== '0';
export const getNoteFooterCollapsed = () => readStoredString('NOTE_FOOTER_COLLAPSED') === '1';

export const setStrictLineBreaks = setter('strictLineBreaks', 'NOTE_STRICT_LINE_BREAKS');
export const setNoteFooterVisible = setter('footerVisible', 'NOTE_FOOTER_VISIBLE');
export const setNoteFooterCollapsed = setter('footerCollapsed', 'NOTE_FOOTER_COLLAPSED');

/** Whether an editor that opens shows the note as it reads. Open editors stay as they are. */
export function livePreviewEnabled(fallback = true): boolean {
  const stored = readStoredString('EDITOR_LIVE_PREVIEW');
  return stored === '1' || (stored !== '0' && fallback);
}

export function setLivePreviewEnabled(on: boolean): void {
  writeStoredString('EDITOR_LIVE_PREVIEW', on ? '1' : '0');
}

export function onNoteDisplayPrefChange(listener: (pref: NoteDisplayPref) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function setter(pref: NoteDisplayPref, key: StorageKeyName) {
  return (on: boolean): void => {
    writeStoredString(key, on ? '1' : '0');
    for (const listener of [...listeners]) {
      try {
        listener(pref);
      } catch (error) {
        console.error('[note-display-prefs] abonné en échec', error);
      }
    }
  };
}
