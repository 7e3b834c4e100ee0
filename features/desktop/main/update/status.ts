// How far the application has come with updating itself, for whoever asks and for the log.

import { isPackaged } from '#base/main/application.ts';
import { diagLog } from '#base/main/diag-log.ts';
import type { AutoUpdaterStatus } from '#contract/channels/desktop.ts';

const SEVERITIES = { info: '', warn: 'ALERTE ', error: 'ERREUR ' } as const;

export type Severity = keyof typeof SEVERITIES;

let status: AutoUpdaterStatus = {
  phase: 'idle',
  version: null,
  error: null,
  percent: null,
  installBlocked: null,
  at: 0,
};

export function setAutoUpdaterStatus(change: Partial<Omit<AutoUpdaterStatus, 'at'>>): void {
  status = { ...status, ...change, at: Date.now() };
}

/** Null where the application does not update itself. */
export function autoUpdaterSnapshot(): AutoUpdaterStatus | null {
  return isPackaged ? { ...status } : null;
}

/** One step, one dated line. */
export function logUpdate(severity: Severity, message: string): void {
  const line = `${SEVERITIES[severity]}${message}`;
  diagLog('updater', line);
  console[severity](`[updater] ${line}`);
}
