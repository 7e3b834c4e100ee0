// Every universe in one dialog: those that are known, a new one, any folder. Orvane begins anew on the
// chosen one.

import './switcher.css';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { parentOf } from '../common/known.ts';
import {
  CREATE_ERRORS,
  checkUniverseName,
  createAndSwitchUniverse,
  openDemoUniverse,
  switchToUniverse,
  takeUniverseCreatedNotice,
} from './switch.ts';
import {
  actionsHtml,
  bodyHtml,
  headTexts,
  keysHtml,
  type SwitcherState,
} from './switcher-views.ts';

/** After the start of the page: the first thing to see is the universe itself. */
const GREETING_MS = 1200;

/** What led to a view: whoever goes back finds the focus there. */
const DOORS: Readonly<Partial<Record<SwitcherState['view'], string>>> = {
  create: 'create',
  'universes-root': 'open',
};

/** What a view begins with. */
const FRESH = { mode: 'quick', typedName: '', candidatePath: '', problem: '' } as const;

/**
 * Builds the dialog once, hidden and inert, and keeps it in the page until destroy(). All that
 * changes lies in `state`: clicks go through ACTS, most of them end in change(), and change()
 * draws again. The caller has to call destroy(), or the key listener, the timer and the
 * subscriptions stay.
 */
export function createVaultSwitcher() {
  const dom = createElement(`
    <div id="vault-switcher" class="vs-root tx-modal-root" inert>
      <div class="vs-backdrop tx-backdrop" data-act="close"></div>
      <div class="vs-modal tx-modal" role="dialog" aria-modal="true" data-i18n-aria-label="vaultSwitcher.dialogAria">
        <header class="vs-head">
          <h2 class="vs-title"></h2>
          <p class="vs-sub ui-hint"></p>
          <button type="button" class="vs-close ctl-close" data-act="close" data-i18n-title="common.closeEsc" data-i18n-aria-label="common.close">×</button>
        </header>
        <div class="vs-body"></div>
        <div class="vs-actions"></div>
        <footer class="vs-foot"></footer>
      </div>
    </div>`);
  document.body.append(dom);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.vs-${name}`)!;
  let state: SwitcherState = {
    ...FRESH,
    view: 'list',
    isBusy: false,
    active: { root: '', name: '', isDemo: false },
    universesDir: '',
    known: [],
    inRoot: [],
    hasDemo: false,
  };
  // The number of the newest name check. Whatever makes a running check pointless raises it, and
  // checkName drops an answer whose number is no longer the newest.
  let latestCheck = 0;

  // A closed dialog takes the change but is not drawn; open() draws what has gathered.
  function change(changes: Partial<SwitcherState>): void {
    state = { ...state, ...changes };
    if (isOpen()) render();
  }

  /** What has the focus keeps it. */
  function render(): void {
    const { title, sub } = headTexts(state);
    part('modal').dataset.view = state.view;
    part('title').textContent = title;
    part('sub').textContent = sub;
    redrawMarkup(part('body'), bodyHtml(state));
    redrawMarkup(part('actions'), actionsHtml(state));
    redrawMarkup(part('foot'), keysHtml(state));
  }

  // Each view begins with FRESH, so a typed name or a problem does not come along; `changes` is
  // spread last and wins. The door has to be read first, while `state.view` is still the view
  // being left.
  function goTo(view: SwitcherState['view'], changes: Partial<SwitcherState> = {}): void {
    const door = DOORS[state.view];
    latestCheck++;
    part('body').replaceChildren(); // no button of one view turns into one of the next
    change({ ...FRESH, view, ...changes });
    focusFirst();
    // Moves the focus on from the first row to the button that led away: back from `create`, that
    // is the one with data-act="create".
    if (view === 'list') dom.querySelector<HTMLElement>(`[data-act="${door}"]`)?.focus();
  }

  // The radios have no data-nav, so in `create` the field or the chosen radio is named outright.
  function focusFirst(): void {
    const first = {
      list: '[data-nav]',
      create: state.mode === 'quick' ? '#vs-new-name' : '.vs-choice.is-on',
      'universes-root': '[data-nav]',
    }[state.view];
    dom.querySelector<HTMLElement>(first)?.focus();
  }

  /** What cannot be asked is left out. */
  async function load(): Promise<void> {
    const { app, vault, universe } = getOrvane() ?? {};
    const [info, isDemo, universesDir, known] = await Promise.all([
      app?.info?.().catch(() => undefined),
      isDemoUniverse(),
      vault?.getUniversesDir?.().catch(() => ''),
      app?.listSecondaryVaults?.().catch(() => []),
    ]);
    // Set in one go after all answers are in, so the list is drawn once and not in pieces.
    change({
      active: { root: info?.vaultRoot ?? '', name: info?.vaultName ?? '', isDemo },
      universesDir: universesDir ?? '',
      known: known ?? [],
      hasDemo: universe?.openDemo !== undefined,
    });
  }

  // Draws at once with what the last load left, then again with fresh answers. `inert` has to go
  // before the focus is set, since nothing inside an inert element can take it.
  async function open(): Promise<void> {
    if (isOpen()) return;
    document.body.append(dom); // in front of whatever led here
    dom.inert = false;
    dom.classList.add('on');
    render();
    await load();
    // During the load the user may have closed the dialog or put the focus somewhere in it;
    // neither is undone.
    if (isOpen() && !dom.contains(document.activeElement)) focusFirst();
  }

  // Goes back to a fresh list for the next time but keeps what was loaded. `isBusy` is left alone:
  // whileBusy clears it when its work ends, which may be after the dialog has closed.
  function close(): void {
    dom.classList.remove('on');
    dom.inert = true;
    latestCheck++;
    state = { ...state, ...FRESH, view: 'list' };
  }

  /** One change of universe at a time. */
  async function whileBusy(work: () => Promise<unknown>): Promise<void> {
    // A second call is dropped, not queued.
    if (state.isBusy) return;
    change({ isBusy: true });
    try {
      await work();
    } finally {
      // Runs when the work throws too; otherwise each later click would be ignored.
      change({ isBusy: false });
    }
  }

  // Closes first: from here on switchToUniverse speaks to the user through toasts.
  async function switchTo(path: string, name?: string): Promise<void> {
    close();
    await switchToUniverse(path, name);
  }

  async function openExisting(): Promise<void> {
    const picked = await getOrvane()
      ?.vault?.pickStandaloneFolder?.({ lang: currentLanguage() })
      .catch(() => null);
    if (!picked) return;
    if ('path' in picked) await switchTo(picked.path);
    else if (picked.error === 'universes-root') {
      // This runs inside whileBusy, so `isBusy` is still true; it is cleared together with the
      // change of view, and the new buttons work at once.
      goTo('universes-root', { inRoot: picked.universes, isBusy: false });
    } else eventBus.emit('toast:error', { message: translate('vaultSwitch.sensitiveRoot') });
  }

  async function checkName(typedName: string): Promise<void> {
    // Answers may come out of order. If 'Tr' is check 4 and 'Tra' is check 5, a late answer to 4
    // finds latestCheck at 5 and is dropped.
    const check = ++latestCheck;
    change({ typedName, problem: '' });
    const candidate = typedName.trim() ? await checkUniverseName(typedName) : null;
    if (check !== latestCheck) return;
    // An invalid name is not held against somebody who is still typing; create() speaks up about
    // an empty one, or when the main process refuses it. Other refusals, such as `exists`, show at
    // once.
    const isRefused = candidate?.ok === false && candidate.code !== 'invalid-name';
    change({
      candidatePath: candidate?.path ?? '',
      problem: isRefused ? problemOf(candidate.code, candidate.name) : '',
    });
  }

  async function create(): Promise<void> {
    const name = state.typedName.trim();
    if (!name) return change({ problem: problemOf('invalid-name', name) });
    // A check still under way must not write over the problem that making the universe may report.
    latestCheck++;
    await whileBusy(async () => {
      const made = await createAndSwitchUniverse(name);
      if (made.ok) close();
      else change({ problem: problemOf(made.code, name) });
    });
    // Still open means that it failed. The submit button was disabled meanwhile and can have lost
    // the focus, so it goes back to the field.
    if (isOpen()) focusFirst();
  }

  function startFromScratch(): void {
    const reopen = getOrvane()?.onboarding?.reopen;
    if (!reopen) return;
    close();
    // Not awaited, as the dialog is closed already: a failure is told in a toast.
    reopen({ mode: 'newUniverse' }).catch((error) => {
      console.warn('[vault-switcher] onboarding.reopen', error);
      eventBus.emit('toast:error', { message: translate('vaultSwitcher.create.errFailed') });
    });
  }

  // Lets a failure through, because the callers differ: one logs it, the other tries the parent
  // folder.
  async function reveal(path: string): Promise<void> {
    await getOrvane()?.shell?.reveal?.(path);
  }

  // The keys are the data-act values in the markup, and each function gets the dataset of the
  // control that was clicked. A value without an entry, such as `noop` or `submit`, does nothing
  // here.
  const ACTS: Readonly<Record<string, (control: DOMStringMap) => unknown>> = {
    close,
    switch: ({ path = '', name }) => whileBusy(() => switchTo(path, name)),
    reveal: ({ path = '' }) =>
      reveal(path).catch((error) => console.warn('[vault-switcher] reveal', error)),
    'reveal-parent': () =>
      reveal(state.universesDir) // it is made with the first universe
        .catch(() => reveal(parentOf(state.universesDir)))
        .catch(() => {}),
    create: () => goTo('create'),
    open: () => whileBusy(openExisting),
    demo() {
      close();
      void openDemoUniverse();
    },
    back: () => goTo('list'),
    mode({ mode }) {
      change({ mode: mode === 'scratch' ? 'scratch' : 'quick', problem: '' });
      focusFirst();
    },
    scratch: startFromScratch,
  };

  // One listener on the root serves all controls, so buttons drawn later need none of their own.
  // While busy no act runs, not even `close`.
  dom.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest<HTMLElement>('[data-act]');
    if (control && !state.isBusy) ACTS[control.dataset.act!]?.(control.dataset);
  });
  // The name field is the only input in the dialog, so the target needs no check.
  dom.addEventListener('input', ({ target }) => void checkName((target as HTMLInputElement).value));
  dom.addEventListener('submit', (event) => {
    // Without this the browser would send the form itself and load the page anew.
    event.preventDefault();
    if (!state.isBusy) void create();
  });

  function onKey(event: KeyboardEvent): void {
    const { key, isComposing, altKey, metaKey, ctrlKey } = event;
    if (key === 'Enter' && dom.querySelector('.vs-choice.is-on:focus')) {
      event.preventDefault(); // what is chosen already can only be gone on with
      // In quick mode this is the submit button, so the click sends the form; in the other mode it
      // carries the act `scratch`.
      dom.querySelector<HTMLElement>('.btn-primary')?.click();
      return;
    }
    const step = key === 'ArrowDown' ? 1 : key === 'ArrowUp' ? -1 : 0;
    if (!isOpen() || !step || isComposing || altKey || metaKey || ctrlKey) return;
    event.preventDefault();
    if (document.activeElement?.matches('.vs-choice')) {
      // There are two modes, so either arrow leads to the other one. The new choice is drawn first
      // and only then given the focus.
      change({ mode: state.mode === 'quick' ? 'scratch' : 'quick', problem: '' });
      dom.querySelector<HTMLElement>('.vs-choice.is-on')?.focus();
      return;
    }
    // Collected anew at each key, in the order of the page; :enabled leaves out the submit button
    // while it is disabled.
    stepFocus([...dom.querySelectorAll<HTMLElement>('[data-nav]:enabled')], step);
  }

  /** Whoever has just made this universe reads that they are in it. */
  const greeting = setTimeout(async () => {
    const info = await getOrvane()?.app?.info?.();
    // Taking the notice also removes it, so a reload does not greet again. A fresh notice for
    // another universe stays where it is.
    const name = takeUniverseCreatedNotice(info?.vaultRoot ?? '');
    if (!name) return;
    eventBus.emit('toast:success', { message: translate('vaultSwitcher.created', { name }) });
  }, GREETING_MS);

  // The class is the one record of being open. The functions above may use this const because none
  // of them runs before this line.
  const isOpen = () => dom.classList.contains('on');
  const toggle = () => (isOpen() ? close() : void open());
  // True means that Escape was dealt with here. In the list false lets the dialog close; in
  // another view Escape is used up even while busy, when it changes nothing.
  const onEscape = () => {
    if (state.view === 'list') return false;
    if (!state.isBusy) goTo('list');
    return true;
  };
  document.addEventListener('keydown', onKey);
  // Each entry undoes one thing that reaches beyond the dialog's own element; the last three are
  // what the registering calls gave back.
  const ends = [
    () => clearTimeout(greeting),
    () => document.removeEventListener('keydown', onKey),
    registerOverlay({ el: dom, close, onEscape }),
    eventBus.on('vault:open-switcher', () => void open()),
    onModKey({ key: 'v', shift: true, isFree: () => !isTypingTarget() }, toggle),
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

/**
 * A code without words of its own gets the general failure: 'exists' finds its text, 'failed' does
 * not.
 */
function problemOf(code: string, name: string): string {
  return translate(CREATE_ERRORS[code] ?? 'vaultSwitcher.create.errFailed', { name });
}
