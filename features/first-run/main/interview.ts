// Makes the universe that the first conversation came to, in one request: its folders, its notes and
// those that the person brings along. A request that is wrong anywhere writes nothing.

import { readdir, readFile, stat } from 'node:fs/promises';
import { isAbsolute, join, relative, resolve } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { appResourceDir } from '#base/main/app-resources.ts';
import { toIpcError } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { FinishedImport, InterviewResult, StarterNote } from '#contract/channels/universe.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import type { Shell } from '#shell/types.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import {
  serializeConfig,
  UNIVERSE_FILE,
  type UniverseConfig,
  validateInterviewConfig,
} from '#vault/common/universe-manifest.ts';
import { currentWriteContext, handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry, type WriteRegistry } from '#vault/main/registry/index.ts';
import { universeCandidate } from '#vault/main/universe/candidate.ts';
import { materializeFolders } from '#vault/main/universe/folders.ts';
import { isStrictlyWithin } from '#vault/main/universe/paths.ts';
import { canonicalVaultKey } from '#vault/main/universe/vault-root.ts';
import {
  type Contents,
  findCutImport,
  markImport,
  markProgress,
  unmarkImport,
} from './cut-import.ts';
import { recordAnalytics } from './first-run-events.ts';
import {
  type Imported,
  type ImportProgress,
  importNotes,
  isPickedImport,
  registerImportHandlers,
} from './import-notes.ts';

const CHANNEL = 'universe:createFromInterview';
const MAX_NOTES = 32;
const MAX_NOTE_LENGTH = 16_000;
/** Of what an import left behind. */
const MOST_NAMED = 100;

const NOTHING_IMPORTED: Imported = {
  imported: 0,
  importErrors: 0,
  importTruncated: false,
  importedFiles: 0,
  importLeft: [],
};

interface Order extends Contents {
  config: UniverseConfig;
  folders: unknown[];
  /** Language of the starter universe, if it is wanted. */
  starter: Language | undefined;
}

type Refusal = NonNullable<InterviewResult['code']>;

export function registerUniverseInterviewHandlers(
  shell: Pick<Shell, 'pickPaths'>,
  vaultRoot: string,
): void {
  registerImportHandlers(shell);
  handleRegisteredWrite('universe:finishImport', () => {
    finishing ??= finishImport(vaultRoot).finally(() => {
      finishing = undefined;
    });
    return finishing;
  });
  handleRegisteredWrite('universe:leaveImport', async () => {
    await unmarkImport(getWriteRegistry(vaultRoot));
    return { ok: true };
  });
  handleRegisteredWrite(CHANNEL, (_event, request) => createFromInterview(request));
  handleTyped('onboarding:analytics', (_event, input) => recordAnalytics(input));
}

/** A page that was loaded anew asks once more. */
let finishing: Promise<FinishedImport | null> | undefined;

async function createFromInterview(request: unknown): Promise<InterviewResult> {
  const order = readOrder(request);
  if (typeof order === 'string') return resultOf({ ok: false, code: order });
  const candidate = universeCandidate({ name: recordOf(request).name });
  const { path: root, name } = candidate;
  if (!candidate.ok) return resultOf({ ok: false, code: candidate.code, root, name });

  const context = currentWriteContext();
  const registry = getWriteRegistry(root);
  await registry.initializeRoot(context);
  const { source, notes, welcome } = order;
  const isImport = source !== undefined && !holds(source.path, root);
  if (isImport) await markImport(registry, { source, notes, welcome }, context);
  const { createdFolders, failed } = await materializeFolders(
    ...([registry, root, order.folders, CHANNEL] as const),
  );
  await registry.write(UNIVERSE_FILE, serializeConfig(order.config, new Date()), context);
  const starterFiles = order.starter ? await copyStarter(registry, order.starter) : 0;
  const copied = await fill(registry, order, failed);
  if (isImport && !isDiskFull(failed)) await unmarkImport(registry);
  return { ok: true, root, name, createdFolders, failed, ...copied, starterFiles };
}

/** What fails here is told in `failed`, and the universe stands all the same. */
async function fill(
  registry: WriteRegistry,
  { source, notes, welcome, ...progress }: Contents & ImportProgress,
  failed: InterviewResult['failed'],
  isResumed = false,
): Promise<Imported> {
  const context = currentWriteContext();
  const attempt = async (path: string, work: Promise<unknown>) => {
    await work.catch((error) => {
      failed.push({ folder: path, reason: toIpcError(error, CHANNEL).code });
    });
  };
  const create = ({ path, body }: StarterNote) =>
    attempt(path, registry.write(path, body, context, { exclusive: true }));

  let copied = NOTHING_IMPORTED;
  if (source && holds(source.path, registry.root)) copied = { ...copied, importErrors: 1 };
  else if (source) {
    await attempt(source.folder, registry.mkdir(source.folder, context));
    const { isDiskFull, ...imported } = await importNotes(registry, source, context, {
      ...progress,
      isResumed,
      onProgress: (progress) => markProgress(registry.root, progress),
    });
    copied = imported;
    if (isDiskFull) {
      // The welcome reports on the whole import.
      failed.push({ folder: source.folder, reason: 'DISK_FULL' });
      return copied;
    }
  }
  for (const note of notes) await create(note);
  if (welcome) {
    const report = source ? importReport(copied, welcome.report) : '';
    const body = welcome.body.replaceAll('{{importReport}}', () => report);
    await create({ path: welcome.path, body });
  }
  return copied;
}

function isDiskFull(failed: InterviewResult['failed']): boolean {
  return failed.some(({ reason }) => reason === 'DISK_FULL');
}

/** Brings what is missing of an import that ended with the application, or on a full disk. */
async function finishImport(root: string): Promise<FinishedImport | null> {
  const found = await findCutImport(root);
  if (!found) return null;
  const { source, cut } = found;
  const isThere = await stat(source).then(
    (entry) => entry.isDirectory(),
    () => false,
  );
  if (!cut || !isThere) return { ok: false, code: 'lost', source };
  const registry = getWriteRegistry(root);
  const failed: InterviewResult['failed'] = [];
  const { imported, importErrors } = await fill(registry, cut, failed, true);
  if (isDiskFull(failed)) return { ok: false, code: 'disk-full', source };
  await unmarkImport(registry);
  return { ok: true, source, imported, importErrors };
}

/** The request, checked whole, or why it is refused. */
function readOrder(request: unknown): Order | Refusal {
  const { language, config: wanted, folders, starter, notes, ...more } = recordOf(request);
  if (language !== undefined && !isLanguage(language)) return 'invalid-request';
  const config = validateInterviewConfig(wanted);
  if (!config) return 'invalid-config';

  let source: Order['source'];
  if (more.import) {
    const { path, folder } = recordOf(more.import);
    const target = safeRelFolder(folder);
    if (!target || typeof path !== 'string' || !isAbsolute(path)) return 'invalid-request';
    if (!isPickedImport(path)) return 'import-not-picked';
    source = { path: resolve(path), folder: target };
  }
  let welcome: Order['welcome'];
  if (more.welcome) {
    const { report, ...note } = recordOf(more.welcome);
    const read = readNote(note);
    if (!read) return 'invalid-request';
    welcome = { ...read, report };
  }
  const list = Array.isArray(folders) ? folders : [];
  return {
    config,
    folders: list,
    starter: starter === true ? (language ?? 'fr') : undefined,
    source,
    notes: validSeedNotes(notes, list),
    welcome,
  };
}

/** Those that stand in one of the folders; the others are passed over. */
function validSeedNotes(notes: unknown, folders: readonly unknown[]): StarterNote[] {
  const allowed = new Set(folders.map(safeRelFolder));
  const first = Array.isArray(notes) ? notes.slice(0, MAX_NOTES) : [];
  return first.flatMap((entry) => {
    const note = readNote(entry);
    const isWanted =
      note &&
      note.body.length <= MAX_NOTE_LENGTH &&
      note.path.includes('/') &&
      allowed.has(note.path.slice(0, note.path.lastIndexOf('/')));
    return isWanted ? [note] : [];
  });
}

function readNote(value: unknown): StarterNote | undefined {
  const { path, body } = recordOf(value);
  const target = safeRelFolder(path);
  const isNote = target && isMd(target) && typeof body === 'string';
  return isNote ? { path: target, body } : undefined;
}

/** A path inside the universe, slashes made alike; undefined for one that may lead elsewhere. */
function safeRelFolder(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const path = value
    .trim()
    .replaceAll('\\', '/')
    .replace(/^\/+|\/+$/g, '');
  if (path === '' || path.length > 200 || /^[a-z]:/i.test(path)) return undefined;
  return path.split('/').some((name) => ['', '.', '..'].includes(name)) ? undefined : path;
}

/** A folder that holds the new universe would be copied into itself. */
function holds(folder: string, universe: string): boolean {
  const [outer, inner] = [canonicalVaultKey(folder), canonicalVaultKey(universe)];
  return outer === inner || isStrictlyWithin(inner, outer);
}

/** The files of the starter universe as they are; answers how many were copied. */
async function copyStarter(registry: WriteRegistry, language: Language): Promise<number> {
  const folder = join(appResourceDir('starter-universe'), language);
  let copied = 0;
  try {
    for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
      const file = join(entry.parentPath, entry.name);
      const path = relative(folder, file).replaceAll('\\', '/').normalize('NFC');
      if (!entry.isFile() || /(?:^|\/)\./.test(path)) continue;
      await registry.createUnique(path, await readFile(file), currentWriteContext(), { raw: true });
      copied++;
    }
  } catch (error) {
    console.warn('[interview] the starter universe was not copied whole:', error);
  }
  return copied;
}

export function importReport(
  { imported, importErrors, importTruncated, importedFiles, importLeft }: Imported,
  report: unknown,
): string {
  const { files, others, more, errors, left } = recordOf(report);
  const line = (text: unknown, count: number) =>
    `- ${(typeof text === 'string' && text ? text : '{{n}}').replaceAll('{{n}}', String(count))}`;
  const lines = [line(files, imported)];
  if (importedFiles > 0 && others) lines.push(line(others, importedFiles));
  if (importTruncated && more) lines.push(line(more, imported));
  if (importErrors > 0) lines.push(line(errors, importErrors));
  if (importLeft.length > 0 && left) {
    lines.push(line(left, importLeft.length));
    for (const path of importLeft.slice(0, MOST_NAMED)) lines.push(`  - \`${path}\``);
    if (importLeft.length > MOST_NAMED) lines.push('  - …');
  }
  return lines.join('\n');
}

function resultOf(refusal: Pick<InterviewResult, 'ok' | 'code'> & Partial<InterviewResult>) {
  return {
    root: '',
    name: '',
    createdFolders: [],
    failed: [],
    ...NOTHING_IMPORTED,
    starterFiles: 0,
    ...refusal,
  };
}
