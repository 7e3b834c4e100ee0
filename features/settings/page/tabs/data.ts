// The notes of the open universe: where they lie, how they are kept, and which of them are hidden.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { redrawInPlace } from '#base/ui/redraw.ts';
import {
  clearHiddenPaths,
  readHiddenPaths,
  sortPathsByDepth,
  unhidePath,
} from '#vault/page/hidden-paths.ts';
import { logFileRow, placeText, readAppInfo, revealButton } from '../places.ts';
import { actionButton, buttonRow, hint, intro, settingRow } from '../rows.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

const text = (key: string, values?: Record<string, string | number>) =>
  translate(`settings.data.${key}`, values);

export const dataTab: SettingsTab = {
  id: 'data',
  labelKey: 'settings.tab.data',
  words:
    'données data datos dossier folder carpeta emplacement location ubicación masqué masqués hidden oculto ocultos sauvegarde sauvegardes backup backups récupérer recover recuperar',
  render(context) {
    const info = readAppInfo();
    const hidden = document.createElement('div');
    hidden.className = 'set-beh-row';
    const drawHidden = () => drawHiddenPaths(hidden, context);
    drawHidden();
    context.signal.addEventListener('abort', eventBus.on('paths:hidden-changed', drawHidden));
    context.pane.replaceChildren(
      intro('settings.data.intro'),
      universeRow(context, info),
      protectionNote(),
      hidden,
      logFileRow(context, info),
    );
  },
};

function universeRow(
  context: SettingsTabContext,
  info: ReturnType<typeof readAppInfo>,
): HTMLElement {
  const chosen = context.getSettings().data.vaultPath;
  const field = document.createElement('input');
  Object.assign(field, { className: 'ctl-field', readOnly: true, value: chosen });
  field.placeholder = text('universePh');
  const findDefault = () => getOrvane()?.vault?.getDefaultStandalonePath?.();
  void findDefault()?.then(
    (path) => {
      field.placeholder = path || field.placeholder;
    },
    () => {}, // it goes on saying that it is the default one
  );
  const manage = actionButton(text('manage'), () => eventBus.emit('vault:open-switcher', {}));
  manage.title = text('manageTip');
  const ways = buttonRow(
    field,
    manage,
    revealButton(context, () => chosen.trim() || findDefault()),
  );
  const row = settingRow(text('universe'), ways, 'settings.data.universeWarn');
  row.classList.add('set-wide');
  row.firstElementChild!.append(
    placeText(info, ({ vaultRoot }) => text('currentUniverse', { path: vaultRoot })),
  );
  return row;
}

function protectionNote(): HTMLElement {
  const note = document.createElement('div');
  note.className = 'set-beh-row set-wide';
  note.role = 'note';
  const title = document.createElement('b');
  title.textContent = text('protectionTitle');
  const dom = document.createElement('div');
  dom.append(title, ...['saveActual', 'backupActual'].map((key) => hint(text(key))));
  note.append(dom);
  return note;
}

function drawHiddenPaths(row: HTMLElement, { saved }: SettingsTabContext): void {
  const paths = sortPathsByDepth(readHiddenPaths());
  const showAll = actionButton(text('unhideAll'), () => {
    clearHiddenPaths();
    saved();
  });
  showAll.disabled = paths.length === 0;
  const list = document.createElement('div');
  list.className = 'set-hidden';
  list.tabIndex = -1; // has the focus when the last one is gone
  if (paths.length === 0) list.textContent = text('hiddenEmpty');
  for (const path of paths) {
    const show = actionButton(path, () => {
      unhidePath(path);
      saved();
    });
    show.title = show.ariaLabel = text('unhideOne', { path });
    list.append(show);
  }
  const filled = settingRow(
    text('hidden', { n: paths.length }),
    showAll,
    'settings.data.hiddenHint',
  );
  filled.firstElementChild!.append(list);
  redrawInPlace(row, () => row.replaceChildren(...filled.children)); // the next one has the focus
}
