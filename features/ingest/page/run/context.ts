// What every part of a run knows: where it may write, in which language, and whether it may go on.

import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { emitProcessAuth } from '#base/page/process-events.ts';
import type { Language } from '#contract/texts/languages.ts';
import { checkHarness, type PermissionHarness } from '#vault/common/registry/permissions.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import type { IngestPhase, IngestProgress } from '../../common/progress.ts';
import type { SourceRoute } from '../../common/source-type.ts';
import type { Reach } from './ask.ts';
import type { IngestWriteGate } from './gate.ts';

/** Where the notes, the cover and the pictures of one source lie. */
export interface SourcePlaces {
  library: string;
  /** Of the author; the library itself without one. */
  authorFolder: string;
  /** Below the library. */
  folderName: string;
  folder: string;
  authorMap: string;
  /** Without its extension. */
  cover: string;
  pictures: string;
}

export interface RunContext {
  vaultRoot: string;
  lang: Language;
  /** As the user gave it; may be empty. */
  title: string;
  /** The title, else what the source is. */
  label: string;
  author?: string | undefined;
  origin: SourceOrigin;
  /** The note that holds the text as it was typed. */
  words?: string | undefined;
  /** YYYY-MM-DD. */
  date: string;
  route: SourceRoute;
  /** Tells the source from all others; with a text that it had before, too. */
  keyOf(text: string): string;
  places: SourcePlaces;
  harness: PermissionHarness;
  reach: Reach;
  gate: IngestWriteGate;
  /** Names of a note besides its title. */
  aliasesOf?: ((path: string) => readonly string[]) | undefined;
  /** A part of the run begins, for the log and for tools. */
  enter(phase: string): void;
  /** Tells whoever watches. */
  tell(phase: IngestPhase, more?: Omit<IngestProgress, 'phase'>): void;
  stopped(): boolean;
  /**
   * Before every call of a model and every write. Rejects when the run must not go on; `evenStopped`
   * lets those pass who keep what is paid for.
   */
  guard(evenStopped?: boolean): Promise<void>;
}

type Vault = NonNullable<PageBridge['vault']>;

/** Beside the notes: covers, pictures, the map of an author. False when the run may not write there. */
export async function writeBeside(
  { guard, harness }: Pick<RunContext, 'guard' | 'harness'>,
  path: string,
  write: (
    vault: Vault,
    context: ReturnType<typeof buildWriteContext>,
  ) => Promise<unknown> | undefined,
): Promise<boolean> {
  await guard();
  const verdict = checkHarness({ type: 'write', target: path }, harness);
  if (!verdict.ok) {
    emitProcessAuth('write', path, verdict.reason, verdict.suggestion);
    console.warn(`[ingest] écriture BLOQUÉE par le harness : ${path} — ${verdict.reason}`);
    return false;
  }
  const vault = getOrvane()?.vault;
  const written =
    vault && write(vault, buildWriteContext('kivo', 'ingest', [path], { origin: 'ai' }));
  return (await written) !== undefined;
}
