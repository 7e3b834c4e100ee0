// Leads to another universe: those that are known, or any folder. Orvane begins anew on the chosen one.

import './switcher.css';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { makeCloseButton } from '#base/ui/sheet.ts';
import type { KnownUniverse } from '#contract/channels/universe.ts';
import { takeUniverseCreatedNotice } from './switch.ts';

const DECLINED = 'vault-root-declined';
/** After the start of the page: the first thing to see is the universe itself. */
const GREETING_MS = 1200;

export function createVaultSwitcher() {
  const dom = createElement(`
    <div id="vault-switcher" class="tx-modal-root">
      <div class="tx-backdrop"></div>
      <div class="tx-modal vs-modal" role="dialog" aria-modal="true" aria-labelledby="vs-title">
        <h2 id="vs-title" data-i18n="universePicker.titleRoot"></h2>
        <div class="vs-list"></div>
        <p class="vs-problem" role="alert"></p>
        <button type="button" class="btn-secondary" data-i18n="universePicker.openTitle"></button>
      </div>
    </div>`);
  dom.querySelector('.vs-modal')!.append(makeCloseButton(close));
  document.body.append(dom);
  dom.inert = true;
  const list = dom.querySelector<HTMLElement>('.vs-list')!;
  const problem = dom.querySelector('.vs-problem')!;
  dom.querySelector('.tx-backdrop')!.addEventListener('click', close);
  registerOverlay({ el: dom, close });
  list.addEventListener('click', ({ target }) => {
    const row = (target as Element).closest('button');
    if (row) void choose(row.value);
  });
  dom.querySelector('.btn-secondary')!.addEventListener('click', async () => {
    const picked = await getOrvane()?.vault?.pickStandaloneFolder?.();
    const { path } = (picked ?? {}) as { path?: string };
    if (path) await choose(path);
  });

  async function choose(path: string): Promise<void> {
    problem.textContent = '';
    try {
      const answer = await getOrvane()?.universe?.choose?.(path);
      if (!answer) return;
      if (!answer.ok && answer.code !== DECLINED) throw new Error(answer.code);
      if (answer.ok && !answer.relaunched) problem.textContent = translate('vaultSwitch.restart');
    } catch (error) {
      problem.textContent = ipcErrorMessage(error);
    }
  }

  async function open(): Promise<void> {
    document.body.append(dom); // in front of whatever led here
    dom.inert = false;
    dom.classList.add('on');
    problem.textContent = '';
    const [known, info] = await Promise.all([
      getOrvane()?.universe?.recoveryList?.(),
      getOrvane()?.app?.info?.(),
    ]);
    const universes = [...(known?.inParent ?? []), ...(known?.recents ?? [])].filter(
      ({ absPath, present }) => present && absPath !== info?.vaultRoot,
    );
    list.replaceChildren(...universes.map(universeRow));
    dom.querySelector<HTMLElement>('.vs-list button, .btn-secondary')?.focus();
  }

  function close(): void {
    dom.classList.remove('on');
    dom.inert = true;
  }

  /** Whoever has just made this universe reads that they are in it. */
  const greeting = setTimeout(async () => {
    const info = await getOrvane()?.app?.info?.();
    const name = takeUniverseCreatedNotice(info?.vaultRoot ?? '');
    if (!name) return;
    eventBus.emit('toast:success', { message: translate('vaultSwitcher.created', { name }) });
  }, GREETING_MS);

  const isOpen = () => dom.classList.contains('on');
  const toggle = () => (isOpen() ? close() : void open());
  const isFree = () => !isTypingTarget();
  const ends = [
    () => clearTimeout(greeting),
    eventBus.on('vault:open-switcher', () => void open()),
    onModKey({ key: 'v', shift: true, isFree }, toggle),
  ];
  return {
    open: () => void open(),
    close,
    isOpen,
    toggle,
    destroy(): void {
      for (const end of ends) end();
      dom.remove();
    },
  };
}

function universeRow({ name, absPath }: KnownUniverse): HTMLElement {
  const row = document.createElement('button');
  row.type = 'button';
  row.className = 'ui-row';
  row.value = row.title = absPath;
  const label = document.createElement('span');
  label.className = 'ui-row-t';
  label.textContent = name;
  const place = document.createElement('span');
  place.className = 'ui-row-m';
  place.textContent = absPath;
  row.append(label, place);
  return row;
}
