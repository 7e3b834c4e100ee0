// A small card below the folder tree that leads through the first steps, until they are done or the user
// has enough of it.

import './setup-card.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { isChatPath } from '#vault/common/chat-note.ts';
import { isSourceSheet } from '#vault/common/structure/library.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import { readSetupProgress, SETUP_STEPS, type SetupProgress, type SetupStep } from './steps.ts';

const SIGNS = [
  'hub:view-changed',
  'ingest:docs-changed',
  'biblio:refresh',
  'metrics:updated',
] as const;

export interface SetupCardOptions {
  /** The folder tree. */
  host: HTMLElement;
  /** Every note that the page knows, the same list for as long as it lives. */
  notes: readonly { id: string }[];
  /** What leads on to a step. Without it the step is only named. */
  actions: Partial<Record<SetupStep, (() => void) | undefined>>;
}

export function createSetupCard({ host, notes, actions }: SetupCardOptions) {
  const dom = createElement(
    '<section class="setup-card" aria-labelledby="setup-card-title"></section>',
  );
  let progress: SetupProgress | undefined;
  let running: Promise<void> | undefined;
  let mustRunAgain = false;
  let isOver = readStoredString('SETUP_CARD_STATE') !== null;
  let stopListening = () => {};

  function end(state?: 'dismissed' | 'completed'): void {
    if (state) writeStoredString('SETUP_CARD_STATE', state);
    isOver = true;
    dom.remove();
    stopListening();
  }

  function recompute(): Promise<void> {
    if (isOver) return Promise.resolve();
    mustRunAgain = running !== undefined;
    running ??= run().finally(() => {
      running = undefined;
    });
    return running;
  }

  async function run(): Promise<void> {
    do {
      mustRunAgain = false;
      if (readStoredString('SETUP_CARD_STATE') !== null) end();
      else if (isTime()) apply(await readSetupProgress(notes));
      else dom.remove();
    } while (mustRunAgain && !isOver);
  }

  function apply(found: SetupProgress): void {
    if (isOver) return;
    progress = found;
    if (!found.next) {
      end('completed');
      return;
    }
    paint();
    const foot = host.querySelector(':scope > .ft-foot');
    if (dom.parentElement !== host || dom.nextElementSibling !== foot) host.insertBefore(dom, foot);
  }

  function paint(): void {
    if (progress?.next) redrawMarkup(dom, cardHtml(progress, actions[progress.next] !== undefined));
  }

  dom.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    if (button?.matches('.setup-card-dismiss')) end('dismissed');
    else if (button && progress?.next) {
      actions[progress.next]?.();
      void recompute();
    }
  });

  if (!isOver) {
    const again = () => void recompute();
    const subscriptions = [
      ...SIGNS.map((topic) => eventBus.on(topic, again)),
      registerRelocalizer(paint),
      onVaultChange(({ paths }) => {
        const matters = (path: string) => isChatPath(path) || isSourceSheet(path);
        if (!dom.isConnected || paths.some(matters)) again();
      }),
    ];
    window.addEventListener('focus', again);
    stopListening = () => {
      for (const unsubscribe of subscriptions) unsubscribe();
      window.removeEventListener('focus', again);
    };
    again();
  }

  return { recompute, isMounted: () => dom.isConnected, destroy: () => end() };
}

/** Once the interview and the tour are over. */
function isTime(): boolean {
  return (['ONBOARDING_COMPLETED', 'TOUR_SEEN'] as const).every(
    (key) => readStoredString(key) === '1',
  );
}

function cardHtml({ done, count, next }: SetupProgress, canAct: boolean): string {
  const say = (key: string, values = {}) => escapeHtml(translate(`setupCard.${key}`, values));
  const total = SETUP_STEPS.length;
  const pips = SETUP_STEPS.map((step) => {
    const state = translate(`setupCard.pip.${done[step] ? 'done' : 'todo'}`);
    const label = say('pip.aria', { step: translate(`setupCard.step.${step}`), state });
    return `<li class="setup-card-pip" data-step="${step}" data-done="${done[step]}" aria-label="${label}"></li>`;
  });
  const label = say(`step.${next}`);
  return `
    <div class="setup-card-head">
      <h2 class="setup-card-title" id="setup-card-title">${say('title')}</h2>
      <span class="setup-card-count" aria-hidden="true">${count}/${total}</span>
      <button type="button" class="btn-ghost btn-sm setup-card-dismiss" aria-label="${say('dismiss.aria')}">${say('dismiss')}</button>
    </div>
    <ol class="setup-card-pips" aria-label="${say('count.aria', { n: count, total })}">${pips.join('')}</ol>
    <button type="button" class="ui-row setup-card-next" data-step="${next}" title="${label}" ${canAct ? '' : 'disabled'}>
      <span class="ui-row-t setup-card-next-label">${label}</span>${iconHtml('chevron')}
    </button>`;
}
