// Moves notes to other folders, alone or many at once. Links follow, and all of it can be taken back,
// also after the notes were changed.

import { ulid } from '#base/common/ulid.ts';
import { translate } from '#base/page/i18n.ts';
import { extractIpcErrorCode, ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { tellPage } from '#base/page/page-events.ts';
import { createSlices } from '#base/page/slices.ts';
import type { Move } from '#vault/common/links/moved-links.ts';
import { ancestorsOf, joinPath, noteBaseName, parentPath } from '#vault/common/paths/entries.ts';
import { buildWriteContext, IF_EMPTY, REORG } from '#vault/common/registry/write-context.ts';
import { vaultCall } from '#vault/page/open-notes/file.ts';
import {
  announceMoves,
  followMoves,
  linksSettled,
  takeLinksBack,
  undoChange,
  withdrawMove,
} from '#vault/page/open-notes/moved-links.ts';
import { flushAllNoteSurfaces } from '#vault/page/open-notes/open-notes.ts';
import { invalidateVaultStructure } from '#vault/page/structure.ts';
import type { TellWritten } from '../../common/sources.ts';

export interface MovedNote extends Move {
  actionId?: string | undefined;
}

export type MoveOutcome =
  | { kind: 'moved'; note: MovedNote }
  /** Another note is there; `suggestion` is a name that is free. */
  | { kind: 'conflict'; suggestion: string | null }
  | { kind: 'error'; message: string };

const LAST_SUGGESTION = 50;
/** Notes on their way at once: the disk need not wait for a page that draws. */
const BATCH = 32;

export async function moveNote(move: Move, proposalId?: string): Promise<MoveOutcome> {
  const { from, to } = move;
  await linksSettled();
  await flushAllNoteSurfaces();
  if (await vaultCall('exists')(to)) return conflictAt(to);
  const context = buildWriteContext('user', 'inbox-triage', [from, to], {
    ...(proposalId !== undefined && { proposalId }),
  });
  await announceMoves([move]);
  let actionId: string | undefined;
  try {
    ({ actionId } = await vaultCall('renameNote')(from, to, context));
  } catch (error) {
    withdrawMove(move);
    if (extractIpcErrorCode(error) === 'WRITE_TARGET_EXISTS') return conflictAt(to);
    return { kind: 'error', message: ipcErrorMessage(error) };
  }
  tellPage('orvane:note-renamed', { oldPath: from, newPath: to });
  await followMoves([move], { mark: actionId });
  return { kind: 'moved', note: { ...move, actionId } };
}

async function conflictAt(path: string): Promise<MoveOutcome> {
  const [folder, name] = [parentPath(path), noteBaseName(path)];
  for (let number = 2; number <= LAST_SUGGESTION; number++) {
    const suggestion = `${name} (${number})`;
    const isTaken = await vaultCall('exists')(joinPath(folder, `${suggestion}.md`));
    if (!isTaken) return { kind: 'conflict', suggestion };
  }
  return { kind: 'conflict', suggestion: null };
}

/** Throws when the history no longer knows the move. */
export async function undoNoteMove({ from, to, actionId }: MovedNote): Promise<void> {
  const history = await vaultCall('writeHistory')();
  const entry = history.find(
    ({ id, action, paths, undoable }) =>
      undoable &&
      (actionId !== undefined
        ? id === actionId
        : action === 'note_renamed' && paths[0] === from && paths[1] === to),
  );
  if (!entry) throw new Error(translate('ipcError.UNDO_NOT_FOUND'));
  await undoChange(entry);
}

/** A plan that the vault does not allow; nothing was moved. */
export class ReorgRefusal extends Error {
  override name = 'ReorgRefusal';
  readonly problems: readonly string[];

  constructor(problems: readonly string[]) {
    super(`réorganisation invalide : ${problems.length} problème(s)`);
    this.problems = problems;
  }
}

/** What is kept of the last reorganisation, so that it can be taken back. */
interface RestorePoint {
  version: 1;
  /** Milliseconds since the epoch. */
  createdAt: number;
  method: string;
  moves: readonly Move[];
  /** Finds the links that followed. */
  mark: string;
  /** Folders that were not there before. */
  madeFolders?: readonly string[];
  /** Notes are on their way there or back: if the application ends now, the next start takes them back. */
  isUnderWay?: boolean;
  /** They are on their way there: links are still those from before. */
  areLinksUntouched?: boolean;
  /** Texts come back by the history of the vault. */
  entries: never[];
}

/** Names one that failed: a full disk may keep its restore point from saying so. */
let failed: string | undefined;

/** Moves all of them, or none. Answers what names this reorganisation to `undoReorg`. */
export async function reorganise(
  moves: readonly Move[],
  method: string,
  tell?: TellWritten,
): Promise<string> {
  await linksSettled();
  await flushAllNoteSurfaces();
  const problems = await problemsOf(moves);
  if (problems.length > 0) throw new ReorgRefusal(problems);
  const mark = ulid(Date.now());
  const madeFolders = await missingFolders(moves);
  const point: RestorePoint = {
    version: 1,
    createdAt: Date.now(),
    method,
    moves,
    mark,
    madeFolders,
    entries: [],
  };
  await keepPoint({ ...point, isUnderWay: true, areLinksUntouched: true });
  await announceMoves(moves);
  try {
    await renameAll(moves, { mark, tell });
  } catch (error) {
    failed = mark;
    await removeEmptied(madeFolders);
    await keepRest({ ...point, moves: await madeOf(moves) }); // a full disk kept them from going back
    throw error;
  }
  await keepRest(point);
  await tellRenamed(moves);
  await followMoves(moves, { mark });
  await removeEmptied(foldersAbove(moves.map(({ from }) => from)));
  invalidateVaultStructure(); // the inbox itself may bear another name now
  return mark;
}

async function problemsOf(moves: readonly Move[]): Promise<string[]> {
  const problems: string[] = [];
  const wanted = new Set<string>();
  const exists = vaultCall('exists');
  for (const { from, to } of moves) {
    const [isThere, isTaken] = await Promise.all([exists(from), exists(to)]);
    if (!isThere) problems.push(translate('review.code.pathMissing', { path: from }));
    if (isTaken) problems.push(translate('review.code.pathTaken', { path: to }));
    if (wanted.has(to)) problems.push(translate('review.code.pathTwice', { path: to }));
    wanted.add(to);
  }
  return problems;
}

/** When one fails, those before it go back. Links follow what cannot. */
async function renameAll(
  moves: readonly Move[],
  { mark, tell }: { mark?: string; tell: TellWritten | undefined },
): Promise<void> {
  const done: Move[] = [];
  const rename = vaultCall('renameNote');
  try {
    for (let at = 0; at < moves.length; at += BATCH) {
      const renames = moves.slice(at, at + BATCH).map(async (move) => {
        const { from, to } = move;
        await rename(from, to, buildWriteContext('user', REORG, [from, to]));
        done.push(move);
        tell?.(done.length, moves.length);
      });
      for (const outcome of await Promise.allSettled(renames)) {
        if (outcome.status === 'rejected') throw outcome.reason;
      }
    }
  } catch (error) {
    const stuck: Move[] = [];
    for (const move of done.reverse()) {
      const { from, to } = move;
      await rename(to, from, buildWriteContext('user', REORG, [from, to])).catch((failure) => {
        console.warn('[reorg] not back', failure);
        stuck.push(move);
      });
    }
    for (const move of moves) withdrawMove(move);
    await tellRenamed(stuck);
    await followMoves(stuck, { mark });
    throw error;
  }
}

/** The last reorganisation that can be taken back, also after a new start. */
export async function latestReorg(): Promise<
  Pick<RestorePoint, 'mark' | 'moves' | 'createdAt'> | undefined
> {
  const point = await readRestorePoint();
  if (typeof point?.mark !== 'string' || (point.isUnderWay && point.mark !== failed)) return;
  const moves = point.isUnderWay ? await madeOf(point.moves) : point.moves;
  return moves.length > 0 ? { ...point, moves } : undefined;
}

/** Thousands of notes would keep the page from drawing. */
async function tellRenamed(moves: readonly Move[]): Promise<void> {
  const breathe = createSlices();
  for (const { from, to } of moves) {
    tellPage('orvane:note-renamed', { oldPath: from, newPath: to });
    await breathe();
  }
}

/**
 * Answers how many notes could not go back: they are gone, or their old place is taken. Null when
 * another reorganisation came after it: only the last one can be taken back.
 */
export async function undoReorg(mark: string, tell?: TellWritten): Promise<number | null> {
  const point = await readRestorePoint();
  if (point?.mark !== mark) return null;
  const back = await possibleOf(
    point.moves.map(({ from, to }) => ({ from: to, to: from })).reverse(),
  );
  let settled: string[];
  await keepPoint({ ...point, isUnderWay: true, areLinksUntouched: false });
  try {
    settled = await takeLinksBack(mark, point.moves, tell);
    await renameAll(back, { tell });
  } catch (error) {
    await followMoves(await madeOf(point.moves), { mark }); // they stay, and so must their links
    await keepRest(point);
    throw error;
  }
  await tellRenamed(back);
  await followMoves(back, { settled });
  const left = await notBack(point.moves);
  // The links to these went back without them.
  const places = new Map(back.map(({ from, to }) => [from, to]));
  const only = settled.map((path) => places.get(path) ?? path);
  if (left.length > 0 && only.length > 0) await followMoves(left, { mark, only });
  await removeEmptied(point.madeFolders ?? []);
  invalidateVaultStructure();
  await keepRest({ ...point, moves: left });
  return left.length;
}

/**
 * Notes that were on their way when the application ended go back. To be called before links follow
 * them, which would change hundreds of texts for nothing.
 */
export async function returnCutNotes(tell: TellWritten): Promise<void> {
  const point = await readRestorePoint();
  if (!point?.isUnderWay || !point.areLinksUntouched) return;
  const back = await possibleOf(point.moves.map(({ from, to }) => ({ from: to, to: from })));
  for (const [done, { from, to }] of back.entries()) {
    tell(done, back.length);
    await flushAllNoteSurfaces(); // someone may be writing in it already
    try {
      await vaultCall('renameNote')(from, to, buildWriteContext('user', REORG, [from, to]));
      tellPage('orvane:note-renamed', { oldPath: from, newPath: to });
    } catch (error) {
      console.warn('[reorg] not back', error); // `resumeReorg` tries once more
    }
  }
}

/**
 * Takes back a reorganisation that was cut short with the application, or ends its way back. Answers
 * how many notes could not go back; null when there is none.
 */
export async function resumeReorg(): Promise<number | null> {
  await linksSettled();
  const point = await readRestorePoint();
  return point?.isUnderWay ? undoReorg(point.mark) : null;
}

async function keepPoint(point: RestorePoint): Promise<void> {
  const context = buildWriteContext('user', REORG, []);
  await vaultCall('localUndoWrite')(REORG, JSON.stringify(point, null, 2), context);
}

/** Whoever makes room for the notes that are left can take those back as well. */
async function keepRest({
  isUnderWay: _,
  areLinksUntouched: __,
  ...point
}: RestorePoint): Promise<void> {
  const kept =
    point.moves.length > 0
      ? keepPoint(point)
      : vaultCall('localUndoRemove')(REORG, buildWriteContext('user', REORG, []));
  await kept.catch((error) => console.warn('[reorg]', error)); // it is out of date, no more
}

/** Those whose notes lie in their new places. */
async function madeOf(moves: readonly Move[]): Promise<Move[]> {
  const back = await possibleOf(moves.map(({ from, to }) => ({ from: to, to: from })));
  const made = new Set(back.map(({ to }) => to));
  return moves.filter(({ from }) => made.has(from));
}

async function notBack(moves: readonly Move[]): Promise<Move[]> {
  const back = new Set(await possibleOf(moves)); // they could go once more
  return moves.filter((move) => !back.has(move));
}

async function missingFolders(moves: readonly Move[]): Promise<string[]> {
  const missing: string[] = [];
  for (const folder of foldersAbove(moves.map(({ to }) => to))) {
    if (!(await vaultCall('exists')(folder))) missing.push(folder);
  }
  return missing;
}

function foldersAbove(paths: readonly string[]): Set<string> {
  return new Set(paths.flatMap(ancestorsOf));
}

/** The deepest first. One that holds anything stays. */
async function removeEmptied(folders: Iterable<string>): Promise<void> {
  for (const path of [...folders].sort((a, b) => b.length - a.length)) {
    const entries = await vaultCall('listNotes')(path).catch(() => null);
    if (entries?.length !== 0) continue;
    const context = { confirmed: true, reason: IF_EMPTY };
    try {
      await vaultCall('deleteNote')(path, buildWriteContext('user', REORG, [path], context));
      tellPage('orvane:note-deleted', { path, kind: 'folder' });
    } catch (error) {
      console.warn('[reorg] folder left', error); // what it holds is hidden
    }
  }
}

async function possibleOf(moves: readonly Move[]): Promise<Move[]> {
  const exists = vaultCall('exists');
  const isPossible = await Promise.all(
    moves.map(async ({ from, to }) => (await exists(from)) && !(await exists(to))),
  );
  return moves.filter((_, index) => isPossible[index]);
}

async function readRestorePoint(): Promise<RestorePoint | undefined> {
  try {
    return JSON.parse((await vaultCall('localUndoRead')(REORG)) ?? 'null') ?? undefined;
  } catch {
    return undefined; // damaged: there is nothing to go back to
  }
}
