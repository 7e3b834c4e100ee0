// The last universe is lost: which one it was, and what can be opened instead. Opening another one
// starts Orvane anew.

import './first-window.css';
import './picker.css';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import { VAULT_ROOT_DECLINED_ERROR } from '#contract/error-codes.ts';
import {
  actionsHtml,
  bodyHtml,
  headerHtml,
  isChoosable,
  type PickerState,
  previewHtml,
} from './picker-views.ts';
import {
  CREATE_ERRORS,
  checkUniverseName,
  createUniverseFromSwitcher,
  FOLDER_ERRORS,
} from './switch.ts';

export interface UniversePickerOptions {
  /** The picker is hidden by then; `show` brings it back. */
  onStartFromScratch(): void;
}

const CHOICE_ERRORS: Readonly<Record<string, string>> = {
  ...FOLDER_ERRORS,
  'not-found': 'universePicker.chooseGone',
};

/** What led to a view: whoever goes back finds the focus there. */
const DOORS: Readonly<Partial<Record<PickerState['view'], string>>> = {
  create: 'quick',
  root: 'open',
};

const LOOK_MS = 2000;

export function createUniversePicker({ onStartFromScratch }: UniversePickerOptions) {
  const dom = createElement(`
    <div class="up-root" role="dialog" aria-modal="true" aria-labelledby="up-title" hidden>
      <div class="onbw-drag" aria-hidden="true"></div>
      <div class="up-card">
        <header data-slot="header"></header>
        <div class="up-body" data-slot="body"></div>
        <p class="ui-hint err" role="alert" hidden></p>
        <div class="up-acts fw-rows" data-slot="actions"></div>
        <footer class="fw-foot up-foot">
          <button type="button" data-nav data-act="quit" data-i18n="universePicker.quit"></button>
        </footer>
      </div>
    </div>`);
  document.body.append(dom);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const problem = dom.querySelector<HTMLElement>('[role="alert"]')!;
  let state: PickerState = {
    missing: null,
    known: { universesDir: '', inParent: [], recents: [] },
    inRoot: [],
    view: 'list',
    isBusy: false,
    typedName: '',
    candidatePath: '',
  };
  let latestCheck = 0;

  function render(): void {
    dom.dataset.view = state.view;
    redrawMarkup(slot('header'), headerHtml(state));
    redrawMarkup(slot('body'), bodyHtml(state));
    redrawMarkup(slot('actions'), actionsHtml(state));
    if (dom.contains(document.activeElement)) return;
    const first =
      state.view === 'create'
        ? '#up-new-name'
        : '[data-nav]:enabled:not([data-act="reveal-parent"])';
    dom.querySelector<HTMLElement>(first)?.focus();
  }

  function show(view = state.view): void {
    state = { ...state, view };
    dom.hidden = false;
    document.title = translate('universePicker.windowTitle');
    render();
  }

  function say(key: string, name = ''): void {
    problem.textContent = key && translate(key, { name });
    problem.hidden = !key;
  }

  async function load(): Promise<void> {
    const { missingInfo, recoveryList } = getOrvane()?.universe ?? {};
    const [missing, known] = await Promise.all([
      missingInfo?.().catch(() => null),
      recoveryList?.().catch(() => undefined),
    ]);
    const nothing = { universesDir: '', inParent: [], recents: [] };
    state = { ...state, missing: missing ?? null, known: known ?? nothing };
  }

  /** A disk may be plugged in again, a network come back. */
  async function lookForLost(): Promise<void> {
    if (dom.hidden || state.isBusy || !state.missing) return;
    const missing = await getOrvane()
      ?.universe?.missingInfo?.()
      .catch(() => null);
    if (!missing || missing.isBack === state.missing.isBack) return;
    state = { ...state, missing };
    redrawMarkup(slot('header'), headerHtml(state));
    if (missing.isBack && state.typedName === '') {
      dom.querySelector<HTMLElement>('header [data-act="choose"]')?.focus();
    }
  }

  function goTo(view: PickerState['view']): void {
    const door = DOORS[state.view];
    state = { ...state, view, typedName: '', candidatePath: '' };
    say('');
    render();
    if (view === 'list') dom.querySelector<HTMLElement>(`[data-act="${door}"]`)?.focus();
  }

  /** One choice or creation at a time. */
  async function whileBusy(work: () => Promise<void>): Promise<void> {
    if (state.isBusy) return;
    state = { ...state, isBusy: true };
    say('');
    try {
      await work();
    } finally {
      state = { ...state, isBusy: false };
      render(); // what was chosen may have gone, and a new name may be tried
    }
  }

  async function choose(path: string): Promise<void> {
    try {
      const answer = await getOrvane()?.universe?.choose?.(path);
      if (!answer || (!answer.ok && answer.code === VAULT_ROOT_DECLINED_ERROR)) return;
      if (answer.ok) {
        if (!answer.relaunched) say('vaultSwitch.restart');
        return;
      }
      await load();
      say(CHOICE_ERRORS[answer.code] ?? 'universePicker.chooseFailed');
    } catch (error) {
      console.warn('[universe-picker] choose', error);
      say('universePicker.chooseFailed');
    }
  }

  async function openExisting(): Promise<void> {
    const picked = await getOrvane()
      ?.vault?.pickStandaloneFolder?.()
      .catch(() => null);
    if (!picked) return;
    if ('path' in picked) await choose(picked.path);
    else if (picked.error === 'sensitive-vault-root') say('vaultSwitch.sensitiveRoot');
    else {
      state = { ...state, inRoot: picked.universes };
      goTo('root');
    }
  }

  async function forget(path: string): Promise<void> {
    await getOrvane()
      ?.universe?.forget?.(path)
      .catch(() => {}); // it stays in the list
    await load();
    render();
  }

  async function checkName(typedName: string): Promise<void> {
    const check = ++latestCheck;
    state = { ...state, typedName };
    say('');
    const candidate = typedName.trim() ? await checkUniverseName(typedName) : null;
    if (check !== latestCheck || state.view !== 'create') return;
    state = { ...state, candidatePath: candidate?.path ?? '' };
    redrawMarkup(slot('preview'), previewHtml(state));
    if (candidate?.ok === false && candidate.code !== 'invalid-name') {
      say(CREATE_ERRORS[candidate.code]!, candidate.name);
    }
  }

  async function create(): Promise<void> {
    const name = state.typedName.trim();
    if (!name) return say('vaultSwitcher.create.errInvalid');
    latestCheck++;
    render();
    const made = await createUniverseFromSwitcher(name);
    if (made.ok) return choose(made.path);
    say(CREATE_ERRORS[made.code] ?? 'universePicker.createFailed', name);
  }

  const ACTS: Readonly<Record<string, (path: string) => unknown>> = {
    choose: (path) => whileBusy(() => choose(path)),
    forget,
    quick: () => goTo('create'),
    back: () => goTo('list'),
    scratch() {
      dom.hidden = true;
      onStartFromScratch();
    },
    open: () => whileBusy(openExisting),
    'reveal-parent': () =>
      getOrvane()
        ?.shell?.reveal?.(state.missing?.parent ?? '')
        .catch(() => {}), // it may have gone too
    quit: () => window.close(),
  };

  dom.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest<HTMLElement>('[data-act]');
    if (control && !state.isBusy) ACTS[control.dataset.act!]?.(control.dataset.path ?? '');
  });
  dom.addEventListener('input', ({ target }) => void checkName((target as HTMLInputElement).value));
  dom.addEventListener('submit', (event) => {
    event.preventDefault();
    void whileBusy(create);
  });
  document.addEventListener('keydown', onKey);
  const looking = setInterval(() => void lookForLost(), LOOK_MS);

  function onKey(event: KeyboardEvent): void {
    const { key, isComposing, altKey, metaKey, ctrlKey } = event;
    if (dom.hidden || isComposing || event.defaultPrevented) return;
    if (key === 'Escape' && state.view !== 'list' && isChoosable(state) && !state.isBusy) {
      goTo('list');
    }
    const step = key === 'ArrowDown' ? 1 : key === 'ArrowUp' ? -1 : 0;
    if (!step || altKey || metaKey || ctrlKey || isTypingTarget()) return;
    event.preventDefault();
    stepFocus([...dom.querySelectorAll<HTMLElement>('[data-nav]:enabled')], step);
  }

  return {
    async open(): Promise<void> {
      await load();
      show(isChoosable(state) ? 'list' : 'create');
    },
    show: () => show(),
    hide(): void {
      dom.hidden = true;
    },
    destroy(): void {
      clearInterval(looking);
      document.removeEventListener('keydown', onKey);
      dom.remove();
    },
  };
}
