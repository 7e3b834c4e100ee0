// Which mental models were used, and when: the last ones come first, and one that was long forgotten is
// suggested.

import { recordOf } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { BUILTIN_FIRMWARES, type Firmware } from '../../common/models.ts';

const FIRMWARE_RECENTS_MAX = 3;
const FIRMWARE_STALE_DAYS = 30;
const DAY_MS = 24 * 3600 * 1000;
/** Until the page is closed. */
const DISMISSED = 'orvane.firmware.suggestion-dismissed.v1';

/** The last one first. */
export function recentFirmwareIds(): string[] {
  const stored = readStoredJson<unknown>('FIRMWARE_PANEL_RECENTS', []);
  return Array.isArray(stored) ? stored.slice(0, FIRMWARE_RECENTS_MAX) : [];
}

export function recordFirmwareUse(id: string): void {
  const recents = [id, ...recentFirmwareIds().filter((other) => other !== id)];
  writeStoredJson('FIRMWARE_PANEL_RECENTS', recents.slice(0, FIRMWARE_RECENTS_MAX));
  writeStoredJson('FIRMWARE_LAST_USED', { ...lastUses(), [id]: Date.now() });
  eventBus.emit('widget:refresh', { id: 'firmware' });
}

export interface Suggestion {
  model: Firmware;
  /** Since its last use; null when it was never used. */
  days: number | null;
}

/** The model that was left alone for longest, if that is long. */
export function suggestFirmware(now = Date.now()): Suggestion | null {
  const uses = lastUses();
  const dismissed = dismissedIds();
  const [stalest] = BUILTIN_FIRMWARES.filter(({ id }) => !dismissed.includes(id))
    .map((model) => ({ model, usedAt: Number(uses[model.id]) || 0 }))
    .filter(({ usedAt }) => now - usedAt > FIRMWARE_STALE_DAYS * DAY_MS)
    .sort((a, b) => a.usedAt - b.usedAt);
  if (!stalest) return null;
  const { model, usedAt } = stalest;
  return { model, days: usedAt === 0 ? null : Math.floor((now - usedAt) / DAY_MS) };
}

export function dismissSuggestion(id: string): void {
  try {
    sessionStorage.setItem(DISMISSED, JSON.stringify([...dismissedIds(), id]));
  } catch {} // it comes back sooner
}

function dismissedIds(): unknown[] {
  try {
    const ids = JSON.parse(sessionStorage.getItem(DISMISSED) ?? '[]');
    return Array.isArray(ids) ? ids : [];
  } catch {
    return [];
  }
}

function lastUses(): Record<string, unknown> {
  return recordOf(readStoredJson<unknown>('FIRMWARE_LAST_USED', null));
}
