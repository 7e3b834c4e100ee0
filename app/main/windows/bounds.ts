// The main window opens where it was left: its bounds, kept in `window-state.json`.

import { readFileSync } from 'node:fs';
import { isNumber, isRecord } from '#base/common/records.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { peekSetting } from '#base/main/settings/peek.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { Bounds, ShellWindow } from '#shell/types.ts';

const SAVE_DELAY = 400; // ms: a burst of moves is written once

/** What a window needs to open: a size may be known without a place. */
export type WindowState = Pick<Bounds, 'width' | 'height'> & Partial<Bounds>;

/**
 * Where to open: the saved size, and the saved place when a display still shows it. After a larger
 * display was unplugged the window fills what is there.
 */
export function readOpeningBounds(workAreas: readonly Bounds[]): WindowState | undefined {
  const saved = rememberWindowPositionEnabled() ? readWindowState() : undefined;
  if (!saved) return undefined;
  const { width, height, x, y } = saved;
  const most = sizeOfAll(workAreas);
  if (width > most.width || height > most.height) {
    return { width: Math.min(width, most.width), height: Math.min(height, most.height) };
  }
  const hasPlace = x !== undefined && y !== undefined && boundsOnScreen(saved, workAreas);
  return hasPlace ? { width, height, x, y } : { width, height };
}

/** Read afresh each time: turning the setting off stops the saving at once. */
function rememberWindowPositionEnabled(): boolean {
  return peekSetting('general', 'rememberWindowPosition') !== false;
}

function readWindowState(): WindowState | undefined {
  try {
    const state: unknown = JSON.parse(readFileSync(userDataPath('window-state.json'), 'utf8'));
    if (!isRecord(state)) return undefined;
    const { x, y, width, height } = state;
    if (!isNumber(width) || !isNumber(height)) return undefined;
    return { width, height, ...(isNumber(x) && { x }), ...(isNumber(y) && { y }) };
  } catch {
    return undefined;
  }
}

/** From the first edge of the displays to the last; without any, no limit is known. */
function sizeOfAll(areas: readonly Bounds[]): Pick<Bounds, 'width' | 'height'> {
  if (areas.length === 0) return { width: Infinity, height: Infinity };
  const span = (starts: number[], ends: number[]) => Math.max(...ends) - Math.min(...starts);
  return {
    width: span(
      areas.map(({ x }) => x),
      areas.map(({ x, width }) => x + width),
    ),
    height: span(
      areas.map(({ y }) => y),
      areas.map(({ y, height }) => y + height),
    ),
  };
}

/** True when some display shows a part of the window, or when it has no place yet. */
function boundsOnScreen(bounds: WindowState, workAreas: readonly Bounds[]): boolean {
  const { x, y, width, height } = bounds;
  if (x === undefined || y === undefined) return true;
  return workAreas.some(
    (area) =>
      x < area.x + area.width &&
      x + width > area.x &&
      y < area.y + area.height &&
      y + height > area.y,
  );
}

/** Saves the window's bounds while it moves, and when it closes. Ends with the window. */
export function keepBounds(window: ShellWindow): void {
  let timer: NodeJS.Timeout | undefined;
  const save = async () => {
    clearTimeout(timer);
    if (window.closed || window.minimised || window.fullScreen) return;
    if (!rememberWindowPositionEnabled()) return;
    try {
      const { x, y, width, height } = await window.bounds();
      await atomicWriteText(
        userDataPath('window-state.json'),
        JSON.stringify({ x, y, width, height }),
      );
    } catch {
      // the window opens at its usual place next time
    }
  };
  window.onBoundsChanged(() => {
    clearTimeout(timer);
    timer = setTimeout(save, SAVE_DELAY);
  });
  window.onClose(async () => {
    await save();
    return true;
  });
  window.onClosed(() => clearTimeout(timer));
}
