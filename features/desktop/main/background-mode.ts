// Background mode: the application goes on after its window closes, with an icon to come back by.

import { isRecord } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { pushToMain, revealMainWindow } from '#base/main/ipc/main-window.ts';
import { peekSetting } from '#base/main/settings/peek.ts';
import { onSettingsReset, onSettingsSaved } from '#base/main/settings/settings.ts';
import type { TrayLabels } from '#contract/channels/app.ts';
import type { MenuItem, Shell, ShellWindow, Tray } from '#shell/types.ts';
import { trayIcons } from './tray-icon.ts';

export type BackgroundMode = ReturnType<typeof createBackgroundMode>;

const FIRST_TICK = 5000; // ms: clear of the first window's start
const TICK = 3_600_000; // ms: an hour

export function createBackgroundMode(shell: Shell, quit: () => void) {
  let pushed: boolean | undefined; // what the page said, until the settings are saved or reset
  let labels: TrayLabels | undefined;
  let tray: Tray | undefined;
  let timers: NodeJS.Timeout[] = [];
  let last: Promise<unknown> = Promise.resolve();

  /** Never on by itself: it changes what closing the window does. */
  function isEnabled(): boolean {
    return pushed ?? peekSetting('general', 'backgroundEnabled') === true;
  }

  function destroyTray(): void {
    tray?.destroy();
    tray = undefined;
  }

  async function ensureTrayState(): Promise<void> {
    if (!isEnabled() || !labels || shell.isQuitting) return destroyTray();
    const items = trayMenu(labels);
    if (tray) return tray.setItems(items);
    const onChoose = (id?: string) => {
      if (id === 'quit') quit();
      else void revealMainWindow();
    };
    tray = await shell.createTray({ tooltip: 'Orvane', icons: trayIcons(), items, onChoose });
    if (shell.isQuitting) destroyTray();
  }

  function refreshTray(): Promise<unknown> {
    last = last.then(ensureTrayState, ensureTrayState); // never two icons
    return last;
  }

  function followSettings(): void {
    pushed = undefined;
    void refreshTray().catch((error) => console.warn('[orvane] tray', error));
  }

  function tick(): void {
    if (isEnabled()) pushToMain('app:backgroundTick');
  }

  return {
    hasTray: () => tray !== undefined,
    destroyTray,

    /** Hides the window in place of closing it, as long as an icon leads back to it. */
    attachWindowClose(window: ShellWindow): void {
      window.onClose(async () => {
        if (shell.isQuitting || !tray || !isEnabled()) return true;
        await window.hide();
        return false;
      });
    },

    registerBackgroundHandlers(): void {
      onSettingsSaved(followSettings);
      onSettingsReset(followSettings);
      handleTrusted('app:setBackgroundMode', async (_event, payload) => {
        if (isModePayload(payload)) {
          pushed = payload.enabled;
          labels = payload.labels ?? labels;
          await refreshTray();
          const icon = tray ? 'OK' : 'absent';
          console.info(`[orvane] background mode — ${pushed ? 'ON' : 'OFF'} tray: ${icon}`);
        } else {
          console.warn('[orvane] background mode — payload invalide, état inchangé');
        }
        return { ok: true, enabled: isEnabled(), tray: tray !== undefined };
      });
    },

    /** Wakes the page every hour, hidden or not; what it does then is its own business. */
    startBackgroundScheduler(): void {
      timers = [setTimeout(tick, FIRST_TICK), setInterval(tick, TICK)];
    },

    stopBackgroundScheduler(): void {
      for (const timer of timers) clearTimeout(timer);
      timers = [];
    },
  };
}

function trayMenu({ status, open, quit }: TrayLabels): MenuItem[] {
  return [
    { id: 'status', label: status, enabled: false },
    { id: 'line', kind: 'separator' },
    { id: 'open', label: open },
    { id: 'quit', label: quit },
  ];
}

/** Labels come all together or not at all: no half-translated menu. */
function isModePayload(value: unknown): value is { enabled: boolean; labels?: TrayLabels } {
  if (!isRecord(value) || typeof value.enabled !== 'boolean') return false;
  const { labels } = value;
  if (labels === undefined) return true;
  return isRecord(labels) && [labels.open, labels.quit, labels.status].every(isText);
}

function isText(value: unknown): boolean {
  return typeof value === 'string' && value.trim() !== '';
}
