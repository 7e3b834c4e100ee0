// The menus that the system shows for Orvane. The pages send their texts, in the language chosen there.

import { recordOf } from '#base/common/records.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { pushToMain, revealMainWindow } from '#base/main/ipc/main-window.ts';
import type { EditMenuPayload } from '#contract/channels/desktop.ts';
import { textIn } from '#contract/texts/lookup.ts';
import type { EditCommand, Shell } from '#shell/types.ts';
import { MENU_TEXTS } from '../texts/menus.ts';
import { APP_MENU_CHANNEL, buildAppMenuTemplate, isValidMenuLabels } from './menus/app.ts';
import { editMenuRows, isValidEditMenuPayload } from './menus/edit.ts';

export function registerAppMenuHandler(shell: Shell): void {
  handleTrusted('app:setMenuLabels', async (_event, labels) => {
    if (!isValidMenuLabels(labels)) {
      console.warn('[orvane] app menu — libellés invalides, menu inchangé');
      return { ok: false };
    }
    const quit = textIn(appConsentLang(), MENU_TEXTS, 'tray.quit');
    await shell.setApplicationMenu(buildAppMenuTemplate(labels, quit), (id) => {
      if (id === 'quit') void shell.quit();
      else void lead(id as keyof typeof APP_MENU_CHANNEL);
    });
    return { ok: true };
  });
  handleTrusted('app:openMenu', async ({ window }, corner) => {
    const { x, y } = recordOf(corner);
    if (typeof x === 'number' && typeof y === 'number') {
      await shell.openApplicationMenu(window, { x, y });
    }
  });
}

async function lead(id: keyof typeof APP_MENU_CHANNEL): Promise<void> {
  await revealMainWindow();
  pushToMain(APP_MENU_CHANNEL[id]);
}

export function registerEditMenu(shell: Shell): void {
  let labels: EditMenuPayload['labels'] | undefined;
  handleTrusted('app:setEditMenu', (_event, payload) => {
    if (!isValidEditMenuPayload(payload)) {
      console.warn('[orvane] menu d’édition — charge utile invalide, menu inchangé');
      return { ok: false };
    }
    labels = payload.labels;
    return { ok: true };
  });
  shell.onTextMenu(async (window, target) => {
    const rows = labels ? editMenuRows(target, labels) : [];
    if (rows.length === 0) return;
    try {
      const chosen = await shell.popUpMenu(rows, window);
      if (chosen === 'spelling') await window.showSpelling();
      else if (chosen !== null) await window.editText(chosen as EditCommand);
    } catch (error) {
      console.warn('[orvane] menu d’édition — popup impossible :', error);
    }
  });
}
