// What heavy work may spend. Ask at each use: the machine may run on its battery by now.

import type { DeviceProfile, DeviceTier } from '#contract/channels/device.ts';
import type { SearchBudget } from '../budget.ts';
import { RERANKER_PRESETS } from '../ranked/limits.ts';

export interface DeviceBudget extends SearchBudget {
  tier: DeviceTier;
  /** Texts embedded at once. */
  embedBatch: number;
  /** Between two batches when every note is embedded anew, in ms. */
  embedPauseMs: number;
  /** Threads of the model runtime. */
  ortThreads: number;
  /** Changed notes wait until nobody works at the machine. */
  indexIdleOnly: boolean;
  /** Summaries of notes prepared at the same time; 0 on a battery that must last. */
  precompute: number;
}

type Row = Omit<DeviceBudget, 'tier' | 'precompute'> & {
  precomputeMax: number;
  precomputeAcOnly: boolean;
};

const { topN, deadlineMs, maxTokens } = RERANKER_PRESETS.small;
const RERANKER_AMOUNTS = {
  rerankTopN: topN,
  rerankDeadlineMs: deadlineMs,
  rerankMaxTokens: maxTokens,
};

const DEVICE_BUDGETS: Readonly<Record<DeviceTier, Readonly<Row>>> = {
  light: {
    reranker: 'off',
    ...RERANKER_AMOUNTS,
    vectorDeadlineMs: 400,
    indexBatch: 10,
    idleBuildDelayMs: 60_000,
    embedBatch: 4,
    embedPauseMs: 100,
    ortThreads: 1,
    indexIdleOnly: true,
    precomputeMax: 1,
    precomputeAcOnly: true,
  },
  standard: {
    reranker: 'off',
    ...RERANKER_AMOUNTS,
    vectorDeadlineMs: 250,
    indexBatch: 25,
    idleBuildDelayMs: 20_000,
    embedBatch: 8,
    embedPauseMs: 25,
    ortThreads: 2,
    indexIdleOnly: false,
    precomputeMax: 2,
    precomputeAcOnly: true,
  },
  strong: {
    reranker: 'small',
    ...RERANKER_AMOUNTS,
    vectorDeadlineMs: 250,
    indexBatch: 50,
    idleBuildDelayMs: 10_000,
    embedBatch: 16,
    embedPauseMs: 10,
    ortThreads: 4,
    indexIdleOnly: false,
    precomputeMax: 4,
    precomputeAcOnly: false,
  },
};

const UNKNOWN_DEVICE: DeviceProfile = {
  tier: 'standard',
  reasons: ['no-provider'],
  onBattery: false,
  thermal: 'unknown',
};

let provider: () => DeviceProfile = () => UNKNOWN_DEVICE;

/** Called by whoever watches the machine. */
export function setDeviceProfileProvider(next: () => DeviceProfile): void {
  provider = next;
}

export function currentDeviceProfile(): DeviceProfile {
  return provider();
}

export function deviceBudget(): DeviceBudget {
  return deviceBudgetFor(currentDeviceProfile());
}

export function deviceBudgetFor({ tier, onBattery }: DeviceProfile): DeviceBudget {
  const { precomputeMax, precomputeAcOnly, ...row } = DEVICE_BUDGETS[tier];
  return { tier, ...row, precompute: precomputeAcOnly && onBattery ? 0 : precomputeMax };
}

/** What the search of notes takes of it. */
export function searchBudgetFromDevice(): SearchBudget {
  return deviceBudget();
}
