// Keeps the profile of the machine true while it runs: on its battery or not, cool or hot.

import type { DeviceProfile, PerformanceMode, ThermalState } from '#contract/channels/device.ts';
import { classifyDevice, isBatteryLow, type StaticSignals } from './profile.ts';

const BATTERY_POLL_MS = 60_000;

export interface DeviceMonitorOptions {
  /** Read again at each evaluation. */
  statics(): StaticSignals;
  mode(): PerformanceMode;
  /** As measured in an earlier run. */
  benchMs: number | null;
  /** Both call their listener at once and with each change, or never where nothing is known. */
  followPowerSource(listener: (isOnBattery: boolean) => void): Promise<void>;
  followHeat(listener: (isHot: boolean) => void): Promise<void>;
  /** Asked only while the machine runs on its battery. */
  readBatteryLevel(): Promise<unknown>;
  /** Called when something that people may see has changed. */
  onChange(profile: DeviceProfile): void;
}

/** It watches as long as the application runs. */
export function startDeviceMonitor(options: DeviceMonitorOptions) {
  const { statics, mode, readBatteryLevel, onChange } = options;
  let onBattery = false;
  let batteryLevel: number | null = null;
  let thermal: ThermalState = 'unknown';
  let { benchMs } = options;
  let wasBatteryLow = false;
  let poll: NodeJS.Timeout | undefined;
  let profile = evaluate();

  function evaluate(): DeviceProfile {
    const signals = { ...statics(), onBattery, batteryLevel, thermal, benchMs };
    wasBatteryLow = isBatteryLow(signals, wasBatteryLow);
    return classifyDevice(signals, mode(), wasBatteryLow);
  }

  function refresh(): void {
    const next = evaluate();
    if (JSON.stringify(next) === JSON.stringify(profile)) return;
    profile = next;
    onChange(profile);
  }

  async function readLevel(): Promise<void> {
    const level = await readBatteryLevel().catch(() => null);
    const isKnown = typeof level === 'number' && Number.isFinite(level);
    batteryLevel = isKnown ? Math.min(Math.max(level, 0), 1) : null;
    refresh();
  }

  void options.followPowerSource((isOnBattery) => {
    onBattery = isOnBattery;
    clearInterval(poll);
    if (isOnBattery) {
      poll = setInterval(readLevel, BATTERY_POLL_MS).unref();
      void readLevel();
    }
    refresh();
  });
  void options.followHeat((isHot) => {
    thermal = isHot ? 'serious' : 'nominal';
    refresh();
  });

  return {
    get profile() {
      return profile;
    },
    /** After a change of the mode or of the static signals. */
    refresh,
    recordBench(ms: number): void {
      benchMs = ms;
      refresh();
    },
  };
}
