// A button in the title bar that names the next step worth taking, and leads there.

import './session-pill.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { createDelay } from '#base/page/delay.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredString, removeStoredKey, writeStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { OBJECTIVES_PATH } from '#features/cockpit/common/objectives-file.ts';
import { srDueCount } from '#features/learning/page/schedule.ts';
import { countNotesToSort } from '#features/review/page/inbox/to-sort.ts';
import { noteIndexReady } from '#vault/page/note-index/ready.ts';
import { countOpenBoxes, nextSessionStep, type SessionStep } from '../../common/session-steps.ts';
import type { HubOptions } from '../options.ts';

const HIDDEN_MS = 8 * 60 * 60_000;
const FIRST_MS = 700;
const CHANGE_MS = 400;
const EVERY_MS = 30_000;
const DONE_MS = 6000;
const AFTER_CLICK_MS = 800;

export function createSessionPill(host: HubOptions, goHome: () => void) {
  const pill =
    document.querySelector<HTMLElement>('#session-pill') ??
    createElement(
      '<button type="button" id="session-pill" class="session-pill btn-ghost hidden"></button>',
    );
  if (!pill.isConnected) document.body.append(pill);

  let shown: SessionStep | undefined;
  let isHidden = false;
  let latest = 0;
  let closeList: (() => void) | undefined;
  const leaving = createDelay(DONE_MS, () => setState('hidden'));
  const soon = createDelay(CHANGE_MS, () => void refresh());
  const indexed = noteIndexReady();

  function setState(state: 'hidden' | 'on' | 'done'): void {
    pill.classList.toggle('hidden', state === 'hidden');
    pill.classList.toggle('on', state !== 'hidden');
    pill.classList.toggle('done', state === 'done');
  }

  async function refresh(): Promise<void> {
    const turn = ++latest;
    if (isHidden || Date.now() < Number(readStoredString('SESSION_PILL_HIDDEN', '0'))) {
      shown = undefined;
      setState('hidden');
      return;
    }
    await indexed;
    const step = await findStep(host);
    if (turn !== latest) return;
    if (step) show(step);
    else if (shown) showDone(); // once, when the last step goes
  }

  function show(step: SessionStep): void {
    leaving.stop();
    if (shown?.id !== step.id) closeList?.();
    shown = step;
    const best = host.getStreak?.().longest ?? 0;
    draw(
      iconHtml(step.icon),
      translate(step.label, { n: step.n.toLocaleString(currentLocale()) }),
      step.hint && translate(step.hint, { best }),
    );
    pill.dataset.step = step.id;
    const hasList = step.id === 'daily-objectives';
    if (hasList) {
      pill.ariaHasPopup = 'dialog';
      pill.ariaExpanded = String(closeList !== undefined);
    } else for (const name of ['aria-haspopup', 'aria-expanded']) pill.removeAttribute(name);
    setState('on');
  }

  function showDone(): void {
    closeList?.();
    shown = undefined;
    delete pill.dataset.step;
    draw(iconHtml('check'), translate('pill.done.label'), '');
    setState('done');
    leaving.start();
  }

  function draw(icon: string, label: string, hint: string): void {
    pill.innerHTML = `
      <span class="sp-icon">${icon}</span><span class="sp-label">${escapeHtml(label)}</span>
      <span class="sp-hint" ${hint ? '' : 'hidden'}>${escapeHtml(hint)}</span><span class="sp-arrow" aria-hidden="true">→</span>`;
  }

  function hide(): void {
    isHidden = true;
    shown = undefined;
    closeList?.();
    setState('hidden');
    writeStoredString('SESSION_PILL_HIDDEN', String(Date.now() + HIDDEN_MS));
  }

  pill.addEventListener('click', () => {
    if (!shown) hide();
    else if (shown.id === 'daily-objectives') {
      if (closeList) closeList();
      else openList();
    } else {
      const { leadsTo } = shown;
      if (leadsTo === 'reviews') host.openSR?.();
      else if (leadsTo === 'inbox') (host.openInbox ?? goHome)();
      else goHome();
      setTimeout(() => void refresh(), AFTER_CLICK_MS);
    }
  });

  function openList(): void {
    const objectives = host.getDailyObjectives?.() ?? [];
    const done = objectives.filter((objective) => objective.done).length;
    const title = escapeHtml(translate('pill.objectives.popoverTitle'));
    const rows = objectives.map(
      ({ text, why, done }) => `
        <button type="button" class="ctl-item ${done ? 'is-done' : ''}">
          <span class="ctl-item-ico">${done ? '✓' : '○'}</span><span class="ctl-item-title">${escapeHtml(text)}</span>
          ${why ? `<span class="ctl-item-sub">${escapeHtml(why)}</span>` : ''}
        </button>`,
    );
    const list = createElement(`
      <div class="sp-list ctl-menu ctl-pop" role="dialog" tabindex="-1" aria-label="${title}">
        <p class="ctl-pop-head"><span>${title}</span><span>${done}/${objectives.length}</span></p>${rows.join('')}
      </div>`);
    const { left, bottom } = pill.getBoundingClientRect();
    list.style.left = `${Math.round(left)}px`;
    list.style.top = `${Math.round(bottom + 8)}px`;
    document.body.append(list);
    pill.ariaExpanded = 'true';
    const leave = ({ target }: Event) => {
      const element = target as Element;
      if (!list.contains(element) && !pill.contains(element)) closeList?.();
    };
    const unregister = registerTransientOverlay({ el: list, close: () => closeList?.() });
    document.addEventListener('pointerdown', leave);
    closeList = () => {
      closeList = undefined;
      document.removeEventListener('pointerdown', leave);
      list.remove();
      unregister();
      pill.ariaExpanded = 'false';
    };
    list.addEventListener('click', ({ target }) => {
      if (!(target as Element).closest('button')) return;
      closeList?.();
      goHome();
    });
    list.querySelector('button')?.focus();
  }

  const first = setTimeout(() => void refresh(), FIRST_MS);
  const timer = setInterval(() => document.hidden || void refresh(), EVERY_MS);
  const subscriptions = [
    eventBus.on('provenance:updated', soon.start),
    eventBus.on('widget:refresh', ({ id }) => id === 'capture' && soon.start()),
    registerRelocalizer(() => shown && show(shown)),
    host.onDailyObjectivesChange?.(soon.start),
  ];

  return {
    refresh,
    hide,
    show(): void {
      isHidden = false;
      removeStoredKey('SESSION_PILL_HIDDEN');
      void refresh();
    },
    destroy(): void {
      clearTimeout(first);
      clearInterval(timer);
      soon.stop();
      leaving.stop();
      closeList?.();
      for (const unsubscribe of subscriptions) unsubscribe?.();
    },
  };
}

async function findStep(host: HubOptions): Promise<SessionStep | undefined> {
  const paths = new Set(host.nodes.map(({ id }) => id));
  const objectives = (host.getDailyObjectives?.() ?? []).filter(({ done }) => !done).length;
  const vault = getOrvane()?.vault;
  const priorities =
    objectives === 0 && (await vault?.readSafe?.(OBJECTIVES_PATH).catch(() => null));
  return nextSessionStep({
    due: host.openSR ? srDueCount((path) => paths.has(path)) : 0,
    streak: host.getStreak?.() ?? { current: 0, longest: 0 },
    inbox: await countNotesToSort(),
    objectives,
    priorities: priorities ? countOpenBoxes(priorities) : 0,
  });
}
