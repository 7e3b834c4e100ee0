// Services that draw on the note index and are not there yet: nothing happens, and nothing is
// summarised. Each one that comes is imported by boot.ts, and leaves this list.

import type { NoteIndexManifest } from '../../common/note-index/model.ts';
import type { Summarize } from './service.ts';

export const summarizeNoteForIndex: Summarize | undefined = undefined;

/** Learns where captured notes are filed. */
export async function runCaptureDestinationPass(
  _manifest: NoteIndexManifest | null,
  _readNote: (path: string) => Promise<string | null>,
): Promise<void> {}

/** Keeps the files for outside coding agents up to date. */
export const startAgentContext = () => ({ noteVaultChanged(): void {} });
