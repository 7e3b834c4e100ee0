// What kind of machine this is: a rule on what is known of it.

import type {
  DeviceProfile,
  DeviceTier,
  PerformanceMode,
  ThermalState,
} from '#contract/channels/device.ts';

export interface StaticSignals {
  /** In units of 2^30 bytes, with their fraction. */
  totalMemGB: number;
  cpuCount: number;
  /** As the running process names it, such as "arm64". */
  arch: string;
  gpuStatus: 'hardware' | 'software' | 'unknown';
}

export interface DeviceSignals extends StaticSignals {
  /** How long this machine takes to embed a few texts; null when it was never measured. */
  benchMs: number | null;
  onBattery: boolean;
  /** From 0 to 1. */
  batteryLevel: number | null;
  thermal: ThermalState;
}

// A machine sold with 8 GB reports about 8.0, one with 16 GB about 16.0.
const LIGHT_RAM_MAX_GB = 8.5;
const MIN_RAM_GB = 6;
const STRONG_RAM_GB = 32;
const STRONG_RAM_WITH_CORES_GB = 15.5;
const STRONG_MIN_CORES = 8;
const STRONG_BENCH_MAX_MS = 150;
const LIGHT_BENCH_MIN_MS = 600;
const ARM_FAST_BENCH_MAX_MS = 200;
const SOFT_GPU_LIGHT_RAM_GB = 12;
const BATTERY_LOW = 0.2;
/** A low battery stays low up to here, so that the tier does not flicker. */
const BATTERY_RECOVERED = 0.25;

type Verdict = Pick<DeviceProfile, 'tier' | 'reasons'>;

/** `wasBatteryLow` is what `isBatteryLow` said the last time. */
export function classifyDevice(
  signals: DeviceSignals,
  mode: PerformanceMode = 'auto',
  wasBatteryLow = false,
): DeviceProfile {
  const { onBattery, thermal } = signals;
  return { ...verdictOf(signals, mode, wasBatteryLow), onBattery, thermal };
}

function verdictOf(signals: DeviceSignals, mode: PerformanceMode, wasBatteryLow: boolean): Verdict {
  const { thermal } = signals;
  if (mode === 'economy') return { tier: 'light', reasons: ['forced:economy'] };
  if (mode === 'max') {
    return thermal === 'critical'
      ? { tier: 'standard', reasons: ['forced:max', 'thermal:critical'] }
      : { tier: 'strong', reasons: ['forced:max'] };
  }
  const { tier, reasons } = baseTier(signals);
  const strains = [
    ...(isBatteryLow(signals, wasBatteryLow) ? ['battery<20'] : []),
    ...(thermal === 'serious' || thermal === 'critical' ? [`thermal:${thermal}`] : []),
  ];
  if (strains.length === 0) return { tier, reasons };
  return { tier: stepDown(tier), reasons: [...reasons, ...strains, 'step-down'] };
}

/** An unknown charge is never low. */
export function isBatteryLow(
  { onBattery, batteryLevel }: Pick<DeviceSignals, 'onBattery' | 'batteryLevel'>,
  wasLow: boolean,
): boolean {
  if (!onBattery || batteryLevel === null) return false;
  return batteryLevel < (wasLow ? BATTERY_RECOVERED : BATTERY_LOW);
}

/** Without battery and heat. The first rule that matches decides. */
function baseTier({ totalMemGB, cpuCount, arch, gpuStatus, benchMs }: DeviceSignals): Verdict {
  const isArm = arch === 'arm64';
  if (benchMs !== null && benchMs > LIGHT_BENCH_MIN_MS) {
    return { tier: 'light', reasons: ['bench>600ms'] };
  }
  if (totalMemGB < MIN_RAM_GB) return { tier: 'light', reasons: ['ram<6'] };
  if (gpuStatus === 'software' && totalMemGB <= SOFT_GPU_LIGHT_RAM_GB) {
    return { tier: 'light', reasons: ['gpu:software', 'ram<=12'] };
  }
  if (totalMemGB <= LIGHT_RAM_MAX_GB) {
    if (!isArm) return { tier: 'light', reasons: ['ram<=8', arch] };
    const isSlow = benchMs !== null && benchMs > ARM_FAST_BENCH_MAX_MS;
    return isSlow
      ? { tier: 'light', reasons: ['ram<=8', 'arm64:slow'] }
      : { tier: 'standard', reasons: ['ram<=8', 'arm64'] };
  }
  if (totalMemGB >= STRONG_RAM_GB) return { tier: 'strong', reasons: ['ram>=32'] };
  const isFast = benchMs === null ? isArm : benchMs <= STRONG_BENCH_MAX_MS;
  const hasPower = totalMemGB >= STRONG_RAM_WITH_CORES_GB && cpuCount >= STRONG_MIN_CORES;
  if (hasPower && isFast && gpuStatus !== 'software') {
    return { tier: 'strong', reasons: ['ram>=16', 'cores>=8', 'bench:fast'] };
  }
  return { tier: 'standard', reasons: ['default'] };
}

function stepDown(tier: DeviceTier): DeviceTier {
  return tier === 'strong' ? 'standard' : 'light';
}
