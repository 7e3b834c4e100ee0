// The profile of the machine, for pages and for whoever does heavy work.

import { availableParallelism, cpus, totalmem } from 'node:os';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { getMainWindow, pushToAll } from '#base/main/ipc/main-window.ts';
import { loadSettings, onSettingsSaved } from '#base/main/settings/settings.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { PerformanceMode, PublishedProfile } from '#contract/channels/device.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { followHeat, followPowerSource, userIdleSeconds } from '#shell/index.ts';
import type { Shell } from '#shell/types.ts';
import { setSearchBudgetProvider } from './budget.ts';
import { benchKey, readBench, writeBench } from './device/bench.ts';
import { searchBudgetFromDevice, setDeviceProfileProvider } from './device/budgets.ts';
import { startDeviceMonitor } from './device/monitor.ts';
import type { StaticSignals } from './device/profile.ts';
import { createEmbedService } from './embed/service.ts';
import { setUserIdleProvider } from './semantic/idle.ts';
import { setEmbedBenchSink, setEmbedService } from './semantic/runtime.ts';

/**
 * Undefined until watchDevice has started it, so whoever reads it must cope with its absence.
 */
let monitor: ReturnType<typeof startDeviceMonitor> | undefined;
let mode: PerformanceMode = 'auto';

export function registerDeviceHandlers(): void {
  setSearchBudgetProvider(searchBudgetFromDevice);
  setUserIdleProvider(userIdleSeconds);
  setEmbedBenchSink({ cached: cachedEmbedBench, report: reportEmbedBench });
  // With the variable set to 1 no embedding service is installed here.
  if (process.env.ORVANE_EMBED_IN_PROCESS !== '1') setEmbedService(createEmbedService());
  handleTrusted('device:profile', publishedProfile);
  onSettingsSaved((settings) => {
    const next = modeOf(settings);
    if (next === mode) return;
    // Set before the refresh, because the monitor reads the mode through a closure over this
    // variable.
    mode = next;
    monitor?.refresh();
    publish(); // the mode has changed even where the profile has not
  });
}

/** Called once the first window stands: none of this may make the start wait. */
export async function watchDevice(shell: Pick<Shell, 'graphics'>): Promise<void> {
  mode = modeOf(await loadSettings());
  // Declared ahead of the monitor, which calls statics while it starts. The first profile is
  // therefore made with an unknown graphics status.
  let gpuStatus: StaticSignals['gpuStatus'] = 'unknown';
  const statics = (): StaticSignals => ({
    totalMemGB: totalmem() / 2 ** 30,
    cpuCount: availableParallelism(),
    arch: process.arch,
    gpuStatus,
  });
  const started = startDeviceMonitor({
    statics,
    mode: () => mode,
    benchMs: cachedEmbedBench(),
    followPowerSource,
    followHeat,
    readBatteryLevel: async () => getMainWindow()?.evaluate(BATTERY_LEVEL),
    onChange: publish,
  });
  monitor = started;
  // Installed before the wait for the graphics status, so that budgets already follow the
  // monitor's first profile meanwhile.
  setDeviceProfileProvider(() => started.profile);
  gpuStatus = await shell.graphics().catch(() => 'unknown');
  // The closure in statics now sees the new status, but the monitor evaluates it only when told
  // to. Pages hear of it through onChange if the profile differs.
  started.refresh();
}

/** How fast this machine embeds, if that was ever measured. */
function cachedEmbedBench(): number | null {
  return readBench(...benchPlace());
}

/**
 * The monitor uses the figure at once, and the file keeps it for the next start. Without a monitor
 * it is still written, and watchDevice reads it later. The write can be left unawaited because
 * writeBench catches its own failures.
 */
function reportEmbedBench(ms: number): void {
  monitor?.recordBench(ms);
  void writeBench(...benchPlace(), ms);
}

/**
 * Reading and writing both spread this pair as their first two arguments, so they agree on file
 * and key. Memory is rounded within the key: 15.9 on arm64 ends in "|16GB|arm64", and small
 * differences in reported memory do not discard the measurement.
 */
function benchPlace(): [path: string, key: string] {
  const hardware = { totalMemGB: totalmem() / 2 ** 30, arch: process.arch };
  return [userDataPath('device-bench.json'), benchKey(cpus()[0]?.model ?? 'unknown-cpu', hardware)];
}

/**
 * Source text for the window to evaluate. Where getBattery does not exist, the optional call skips
 * the rest of the chain and gives undefined, which the monitor takes as an unknown charge, as it
 * does when there is no window.
 */
const BATTERY_LEVEL = 'navigator.getBattery?.().then(({ level }) => level)';

function publishedProfile(): PublishedProfile {
  // Pages that ask before the monitor runs get this middle tier.
  const profile = monitor?.profile ?? {
    tier: 'standard',
    reasons: ['no-monitor'],
    onBattery: false,
    thermal: 'unknown',
  };
  return { ...profile, mode };
}

function publish(): void {
  pushToAll('device:profileChanged', publishedProfile());
}

/**
 * Whatever is neither "economy" nor "max" counts as "auto".
 */
function modeOf({ performance }: Settings): PerformanceMode {
  const { mode } = performance;
  return mode === 'economy' || mode === 'max' ? mode : 'auto';
}
