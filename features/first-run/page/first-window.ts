// The small first window in its plainest form: open the notes, or another universe if they are lost.

import './first-window.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { earlyRestoreAppearance } from '#base/page/appearance.ts';
import {
  currentLanguage,
  persistUiLanguageSetting,
  resolveLanguageFromNavigator,
  translate,
} from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import { restoreTheme } from '#base/page/theme.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import type { KnownUniverse } from '#contract/channels/universe.ts';

const dom = document.createElement('main');
dom.className = 'first-window';
const problem = document.createElement('p');
problem.role = 'alert';
document.body.append(dom);

earlyRestoreAppearance();
const info = await getOrvane()?.app?.info?.();
resolveLanguageFromNavigator(info?.uiLanguage);
relocalizeMarkup();
const settings = await getOrvane()
  ?.settings?.read?.()
  .catch(() => undefined); // unreadable: the window looks as it always did
if (settings) restoreTheme(settings.appearance.theme);
if (new URLSearchParams(location.search).get('mode') === 'pickUniverse') await showPicker();
else showWelcome(info?.vaultRoot ?? '');

function showWelcome(vaultRoot: string): void {
  const start = button('btn-primary', translate('firstRun.start'), async () => {
    persistUiLanguageSetting(currentLanguage()); // or the first saved setting brings the default's
    await getOrvane()?.onboarding?.markCompleted?.();
    await getOrvane()?.onboarding?.finish?.();
  });
  dom.replaceChildren(
    createBrandMark(),
    text('h1', translate('firstRun.title')),
    text('p', translate('firstRun.vault')),
    text('code', vaultRoot),
    problem,
    start,
  );
  start.focus();
}

async function showPicker(): Promise<void> {
  const { missingInfo, recoveryList } = getOrvane()?.universe ?? {};
  const [missing, known] = await Promise.all([missingInfo?.(), recoveryList?.()]);
  const reason = missing?.reason ?? 'absent';
  const isLost = missing && !reason.endsWith('-root');
  const universes = [...(known?.inParent ?? []), ...(known?.recents ?? [])];
  const list = document.createElement('nav');
  list.append(...universes.filter(({ present }) => present).map(universeRow));
  const actions = document.createElement('footer');
  actions.append(
    button('btn-secondary', translate('universePicker.openTitle'), async () => {
      const picked = await getOrvane()?.vault?.pickStandaloneFolder?.();
      const { path } = (picked ?? {}) as { path?: string };
      if (path) await choose(path);
    }),
    button('btn-ghost', translate('tray.quit'), async () => window.close()),
  );
  dom.replaceChildren(
    createBrandMark(),
    text(
      'h1',
      isLost
        ? translate('universePicker.title', { name: missing.name })
        : translate('universePicker.titleRoot'),
    ),
    text('code', missing?.path ?? ''),
    text('p', translate(`universePicker.why.${reason}`)),
    list,
    problem,
    actions,
  );
  dom.querySelector('button')?.focus();
}

function universeRow({ name, absPath }: KnownUniverse): HTMLElement {
  const row = button('ui-row', '', () => choose(absPath));
  row.title = absPath;
  row.innerHTML = `${iconHtml('folder')}<span class="ui-row-t">${escapeHtml(name)}</span>${iconHtml('chevron')}`;
  return row;
}

/** Orvane begins anew on the chosen universe, or stays here and says why not. */
async function choose(path: string): Promise<void> {
  const answer = await getOrvane()?.universe?.choose?.(path);
  if (answer && !answer.ok && answer.code !== 'vault-root-declined') throw new Error(answer.code);
}

function button(className: string, label: string, act: () => Promise<void>): HTMLButtonElement {
  const element = document.createElement('button');
  element.className = className;
  element.textContent = label;
  element.addEventListener('click', async () => {
    problem.textContent = '';
    try {
      await act();
    } catch (error) {
      problem.textContent = ipcErrorMessage(error);
    }
  });
  return element;
}

function text(tag: 'h1' | 'p' | 'code', words: string): HTMLElement {
  const element = document.createElement(tag);
  element.textContent = words;
  return element;
}
