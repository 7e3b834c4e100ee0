// The demo universe: installed once into the folder of the universes, and found again ever after.

import { readFile, utimes } from 'node:fs/promises';
import { join } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { appResourceDir } from '#base/main/app-resources.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { DemoLanguage, DemoStatus, OpenedDemo } from '#contract/channels/universe.ts';
import {
  serializeConfig,
  UNIVERSE_FILE,
  type UniverseConfig,
  validateInterviewConfig,
} from '#vault/common/universe-manifest.ts';
import { currentWriteContext, handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { universeCandidate } from '#vault/main/universe/candidate.ts';
import { DemoContentError } from '../common/demo/checks.ts';
import {
  DEMO_MANIFEST_FILE,
  type DemoManifest,
  type DemoSeed,
  demoBundlePath,
  demoContentLanguage,
  demoPaths,
  parseDemoManifest,
  parseDemoSeed,
} from '../common/demo/content.ts';
import {
  type DemoCopyItem,
  demoMarker,
  demoUniverseCreatedAt,
  planDemoCopy,
  resolveSeed,
} from '../common/demo/install.ts';
import {
  DEMO_MARKER_PATH,
  DEMO_SEED_PATH,
  type DemoMarker,
  parseDemoMarker,
  parseResolvedDemoSeed,
} from '../common/demo/installed.ts';

const MAX_NAMES = 9;

/** All that is written, worked out beforehand: a mistake in the content leaves no half universe. */
interface Installation {
  manifest: DemoManifest;
  seed: DemoSeed;
  config: UniverseConfig;
  notes: DemoCopyItem[];
  date: Date;
}

export function registerUniverseDemoHandlers(vaultRoot: string): void {
  handleRegisteredWrite('universe:openDemo', (_event, request) => openDemo(request));
  handleTyped('universe:demoStatus', () => readDemoStatus(vaultRoot));
}

export async function openDemo(
  request: unknown,
  { contentDir = appResourceDir('demo-universe'), now = new Date() } = {},
): Promise<OpenedDemo> {
  const language = demoContentLanguage(recordOf(request).language);
  if (!language) return { ok: false, code: 'invalid-request' };
  let installation: Installation;
  try {
    const content = await loadDemoContent(language, contentDir);
    const config = validateInterviewConfig(content.manifest.universe);
    if (!config) return { ok: false, code: 'invalid-content', detail: 'universe config' };
    const notes = planDemoCopy({ ...content, installDate: now });
    installation = { ...content, config, notes, date: now };
  } catch (error) {
    const detail = error instanceof DemoContentError ? error.message : 'unreadable';
    return { ok: false, code: 'invalid-content', detail };
  }
  const folderName = installation.manifest.folderName[language];
  for (let number = 1; number <= MAX_NAMES; number++) {
    const wanted = number === 1 ? folderName : `${folderName} ${number}`;
    const candidate = universeCandidate({ name: wanted });
    const { path: root, name } = candidate;
    if (candidate.ok) {
      await installDemo(root, installation);
      return { ok: true, root, name, created: true };
    }
    if (candidate.code === 'invalid-name') {
      return { ok: false, code: 'invalid-content', detail: 'folder name' };
    }
    if (candidate.code === 'universes-root') return { ok: false, code: candidate.code };
    if (await isDemoUniverseDir(root)) return { ok: true, root, name, created: false };
  }
  return { ok: false, code: 'exists' };
}

/** True for a universe that an installation has finished, whatever became of its notes. */
export async function isDemoUniverseDir(root: string): Promise<boolean> {
  return (await readDemoMarker(root)) !== undefined;
}

async function readDemoStatus(root: string): Promise<DemoStatus> {
  const marker = await readDemoMarker(root);
  if (!marker) return { isDemo: false };
  const { language, contentVersion } = marker;
  const seed = parseResolvedDemoSeed(await readOrEmpty(join(root, DEMO_SEED_PATH)));
  return {
    isDemo: true,
    language,
    contentVersion,
    seed: seed?.language === language ? seed : null,
  };
}

async function loadDemoContent(language: DemoLanguage, folder: string) {
  const read = (path: string) => readFile(join(folder, path), 'utf8');
  const manifest = parseDemoManifest(await read(DEMO_MANIFEST_FILE));
  const seed = parseDemoSeed(await read(`seed.${language}.json`), manifest, language);
  const files = new Map<string, string>();
  for (const path of demoPaths(manifest, language)) {
    files.set(path, await read(join(language, demoBundlePath(path))));
  }
  return { manifest, seed, files };
}

async function installDemo(root: string, installation: Installation): Promise<void> {
  const { manifest, seed, config, notes, date } = installation;
  const context = currentWriteContext();
  const registry = getWriteRegistry(root);
  await registry.initializeRoot(context);
  const create = (path: string, text: string) =>
    registry.write(path, text, context, { exclusive: true });
  for (const { path, content, mtime } of notes) {
    await create(path, content);
    const time = mtime / 1000;
    await utimes(safeVaultPath(root, path), time, time).catch(() => {}); // some disks take none
  }
  await create(UNIVERSE_FILE, serializeConfig(config, demoUniverseCreatedAt(manifest, date)));
  await create(DEMO_SEED_PATH, toText(resolveSeed(seed, manifest, date)));
  await create(DEMO_MARKER_PATH, toText(demoMarker(manifest, seed.language, date)));
}

async function readDemoMarker(root: string): Promise<DemoMarker | undefined> {
  return parseDemoMarker(await readOrEmpty(join(root, DEMO_MARKER_PATH)));
}

/** What cannot be read marks no demo. */
function readOrEmpty(path: string): Promise<string> {
  return readFile(path, 'utf8').catch(() => '');
}

function toText(value: unknown): string {
  return `${JSON.stringify(value, null, 2)}\n`;
}
