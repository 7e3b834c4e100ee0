/*
 * Pins the rules that turn signals into a tier, with their limits and the order of their reasons,
 * and then what a battery does to the budget of each tier. Cases change single signals of one
 * plain machine, so the expected text shows which rule decided.
 */
import { expect, test } from 'vitest';
import { type DeviceBudget, deviceBudgetFor } from './budgets.ts';
import { classifyDevice, type DeviceSignals, isBatteryLow } from './profile.ts';

/**
 * Sixteen GB and eight cores would do for "strong", but without a measurement only arm64 counts as
 * fast, so this machine is "standard".
 */
const PLAIN: DeviceSignals = {
  totalMemGB: 16,
  cpuCount: 8,
  arch: 'x64',
  gpuStatus: 'hardware',
  benchMs: null,
  onBattery: false,
  batteryLevel: null,
  thermal: 'unknown',
};

// Several rows sit right on a limit: 15.5 GB and 150 ms still count as strong, and 600 ms is not
// yet slow. Software graphics weigh only up to 12 GB, so 64 GB stays strong. Low battery and
// critical heat together cost one step, not two: strong becomes standard.
test.each<[string, Partial<DeviceSignals>, string]>([
  ['a usual machine', {}, 'standard: default'],
  ['16 GB of a fast kind', { arch: 'arm64' }, 'strong: ram>=16 cores>=8 bench:fast'],
  ['one measured fast', { totalMemGB: 15.5, benchMs: 150 }, 'strong: ram>=16 cores>=8 bench:fast'],
  ['8 GB', { totalMemGB: 8 }, 'light: ram<=8 x64'],
  ['8 GB of a fast kind', { totalMemGB: 8, arch: 'arm64' }, 'standard: ram<=8 arm64'],
  ['8 GB, slow', { totalMemGB: 8, arch: 'arm64', benchMs: 250 }, 'light: ram<=8 arm64:slow'],
  ['much memory, slow', { totalMemGB: 64, benchMs: 700 }, 'light: bench>600ms'],
  ['much memory', { totalMemGB: 64, benchMs: 600, gpuStatus: 'software' }, 'strong: ram>=32'],
  ['no graphics card', { totalMemGB: 12, gpuStatus: 'software' }, 'light: gpu:software ram<=12'],
  ['little memory', { totalMemGB: 5.9 }, 'light: ram<6'],
  ['a low battery', { onBattery: true, batteryLevel: 0.15 }, 'light: default battery<20 step-down'],
  ['a battery of unknown charge', { onBattery: true }, 'standard: default'],
  ['warmth', { thermal: 'fair' }, 'standard: default'],
  [
    'a low battery and heat',
    { totalMemGB: 64, onBattery: true, batteryLevel: 0.1, thermal: 'critical' },
    'standard: ram>=32 battery<20 thermal:critical step-down',
  ],
])('%s', (_case, signals, expected) => {
  const { tier, reasons } = classifyDevice({ ...PLAIN, ...signals });
  expect(`${tier}: ${reasons.join(' ')}`).toBe(expected);
});

test('the user decides, unless the machine is about to stop', () => {
  const machine = { ...PLAIN, totalMemGB: 64 };
  expect(classifyDevice(machine, 'economy').tier).toBe('light');
  // Under "max" serious heat is ignored; only critical heat lowers the tier, and then to standard.
  expect(classifyDevice({ ...machine, thermal: 'serious' }, 'max').tier).toBe('strong');
  expect(classifyDevice({ ...machine, thermal: 'critical' }, 'max').tier).toBe('standard');
});

test('a low battery stays low until it has recovered', () => {
  const at = (batteryLevel: number) => ({ onBattery: true, batteryLevel });
  // 0.22 lies between the two limits of 0.2 and 0.25, so the previous answer decides.
  expect([isBatteryLow(at(0.22), false), isBatteryLow(at(0.22), true)]).toEqual([false, true]);
  // The comparison is strict: at exactly 0.25 the battery has recovered.
  expect(isBatteryLow(at(0.25), true)).toBe(false);
});

test('summaries are not prepared on a battery that must last', () => {
  const spent = (tier: DeviceBudget['tier']) =>
    deviceBudgetFor({ tier, reasons: [], onBattery: true, thermal: 'unknown' }).precompute;
  // Light and standard prepare summaries on mains only, so their 1 and 2 drop to 0. Strong keeps
  // its 4.
  expect([spent('light'), spent('standard'), spent('strong')]).toEqual([0, 0, 4]);
});
