/*
 * Drives the monitor with fake timers and hand-operated listeners for power and heat, and records
 * each profile it announces. The machine object is read anew at each evaluation or poll, so a test
 * changes it first and then triggers a refresh.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DeviceProfile, PerformanceMode } from '#contract/channels/device.ts';
import { startDeviceMonitor } from './monitor.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function start() {
  const told: DeviceProfile[] = [];
  const machine = { mode: 'auto' as PerformanceMode, level: 0.5 as unknown };
  let plug = (_isOnBattery: boolean) => {};
  let heat = (_isHot: boolean) => {};
  const readBatteryLevel = vi.fn(async () => machine.level);
  const monitor = startDeviceMonitor({
    statics: () => ({ totalMemGB: 16, cpuCount: 4, arch: 'x64', gpuStatus: 'hardware' }),
    mode: () => machine.mode,
    benchMs: null,
    // Assigned during the call of startDeviceMonitor, so start already returns the monitor's own
    // listeners and not the empty ones.
    followPowerSource: async (listener) => void (plug = listener),
    followHeat: async (listener) => void (heat = listener),
    readBatteryLevel,
    onChange: (profile) => told.push(profile),
  });
  return { monitor, machine, told, readBatteryLevel, plug: plug!, heat: heat! };
}

test('a battery that runs low slows Orvane down, and a plug sets it free', async () => {
  const { machine, told, readBatteryLevel, plug } = start();
  plug(true);
  // Lets the first reading of the battery finish. Its 0.5 changes nothing in the profile, so
  // nothing is told.
  await vi.advanceTimersByTimeAsync(0);
  machine.level = 0.1;
  await vi.advanceTimersByTimeAsync(60_000);
  plug(false);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(told.map(({ tier, onBattery }) => [tier, onBattery])).toEqual([
    ['standard', true],
    ['light', true],
    ['standard', false],
  ]);
  // One reading at the plug event and one after a minute; the ten minutes on mains add none.
  expect(readBatteryLevel).toHaveBeenCalledTimes(2);
});

test('only what people may see is told', () => {
  const { monitor, machine, told, heat } = start();
  monitor.refresh();
  // 300 ms is neither fast nor above 600, so the tier and its reasons stay the same.
  monitor.recordBench(300);
  expect(told).toEqual([]);
  heat(true);
  machine.mode = 'economy';
  monitor.refresh();
  expect(told.map(({ reasons }) => reasons.at(-1))).toEqual(['step-down', 'forced:economy']);
});
