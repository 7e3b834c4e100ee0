// Tells the maker once for each version that it runs: which one, on which system, nothing else, and only
// after the terms were accepted.

import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';
import { parseRecord } from '#base/common/parse-json.ts';
import { APP_VERSION, isPackaged } from '#base/main/application.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { loadSettings, onSettingsSaved, settingsStore } from '#base/main/settings/settings.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { TERMS_VERSION } from '#features/first-run/common/legal-docs.ts';
import { readOnboardingCompletedSync } from '#vault/main/universe/onboarding-state.ts';
import { hasNetwork } from './network.ts';

const PING_DELAY_MS = 30_000; // clear of the start
const PING_TIMEOUT_MS = 5000;
/** Unless one is named, the address is one that never resolves. */
const PING_URL = 'https://ping.orvane.invalid/api/ping';

type FirstKind = 'install' | 'existing';
export type PingKind = FirstKind | 'upgrade';

export interface InstallPingState {
  version: 1;
  /** Of the last signal that was accepted. */
  lastReportedVersion: string | null;
  /** What the very first run was. */
  firstKind?: FirstKind;
}

let hadUserData: boolean | undefined;

/** Whether this person had Orvane before. Ask before this run writes anything: the first answer stays. */
export function captureInstallPingBaseline(): boolean {
  hadUserData ??=
    ['settings.json', 'window-state.json'].some((name) => existsSync(userDataPath(name))) ||
    readOnboardingCompletedSync();
  return hadUserData;
}

/** Undefined for whatever is no state of this version. */
function parseInstallPingState(text: string): InstallPingState | undefined {
  const state = parseRecord(text);
  if (state?.version !== 1) return undefined;
  const { lastReportedVersion: last, firstKind } = state;
  const isSound =
    (last === null || (typeof last === 'string' && last !== '')) &&
    [undefined, 'install', 'existing'].some((kind) => kind === firstKind);
  return isSound ? (state as unknown as InstallPingState) : undefined;
}

/** Undefined when this version was reported. */
function decidePing(
  { lastReportedVersion, firstKind }: InstallPingState,
  version: string,
  hadUserData: boolean,
): PingKind | undefined {
  if (lastReportedVersion === null) return firstKind ?? firstKindOf(hadUserData);
  return lastReportedVersion === version ? undefined : 'upgrade';
}

/** The whole signal. Undefined for versions and systems that are not released. */
function buildPingBody(kind: PingKind, version: string, os: string, arch: string) {
  const isReleased =
    /^\d+\.\d+\.\d+$/.test(version) &&
    ['darwin', 'win32', 'linux'].includes(os) &&
    ['arm64', 'x64'].includes(arch);
  return isReleased ? { kind, version, os, arch } : undefined;
}

/** Never rejects. What goes wrong is tried again at the next start. */
export async function runInstallPing(delayMs = PING_DELAY_MS): Promise<void> {
  if (!isPackaged) return;
  try {
    await ping(delayMs);
  } catch (error) {
    log(`ignoré : ${nameOf(error)}`);
  }
}

async function ping(delayMs: number): Promise<void> {
  if (!(await pingEnabled())) return;
  const hadUserData = captureInstallPingBaseline();
  let state = await readState();
  if (!state) {
    // At once: offline, the next run would take what this one writes for an earlier installation.
    state = { version: 1, lastReportedVersion: null, firstKind: firstKindOf(hadUserData) };
    await writeState(state);
  }
  const kind = decidePing(state, APP_VERSION, hadUserData);
  if (!kind) return;
  await untilTermsAccepted();
  await delay(delayMs, undefined, { ref: false });
  if (!(await pingEnabled())) return; // switched off meanwhile
  if (!hasNetwork()) return log('hors ligne — nouvelle tentative au prochain lancement');
  const body = buildPingBody(kind, APP_VERSION, process.platform, process.arch);
  if (!body) return log('hors contrat (version, système ou architecture) — rien envoyé');
  if (!(await postPing(body))) return;
  await writeState({ ...state, lastReportedVersion: APP_VERSION });
  log(`envoyé : ${kind} ${APP_VERSION}`);
}

/** In this run or an earlier one. */
async function untilTermsAccepted(): Promise<void> {
  const accepted = Promise.withResolvers<void>();
  const look = ({ legal }: Settings) => {
    if (legal.termsAcceptedVersion === TERMS_VERSION) accepted.resolve();
  };
  onSettingsSaved(look);
  look(await loadSettings());
  await accepted.promise;
}

/** Settings that cannot be read may say no. */
async function pingEnabled(): Promise<boolean> {
  try {
    return (await settingsStore().loadReadable()).privacy.installPingEnabled !== false;
  } catch {
    return false;
  }
}

async function postPing(body: object): Promise<boolean> {
  try {
    const response = await fetch((process.env.ULMAR_PING_URL || PING_URL).trim(), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(PING_TIMEOUT_MS),
    });
    void response.body?.cancel();
    if (!response.ok) log(`refusé : HTTP ${response.status}`);
    return response.ok;
  } catch (error) {
    log(`réseau : ${nameOf(error)}`);
    return false;
  }
}

async function readState(): Promise<InstallPingState | undefined> {
  return parseInstallPingState(await readFile(stateFile(), 'utf8').catch(() => ''));
}

async function writeState(state: InstallPingState): Promise<void> {
  try {
    await atomicWriteText(stateFile(), JSON.stringify(state));
  } catch (error) {
    log(`état non écrit (${(error as NodeJS.ErrnoException).code ?? 'erreur'})`);
  }
}

function firstKindOf(hadUserData: boolean): FirstKind {
  return hadUserData ? 'existing' : 'install';
}

function stateFile(): string {
  return userDataPath('install-ping.json');
}

function nameOf(error: unknown): string {
  return error instanceof Error ? error.name : 'erreur';
}

function log(message: string): void {
  diagLog('install-ping', message);
}
