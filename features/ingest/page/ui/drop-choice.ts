// Asks what should become of files that were dropped on the window.

import './drop-choice.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { keepTabInside } from '#base/ui/focus-trap.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  ingestTypesLabel,
  isAnalyzableDocument,
  isIngestDroppable,
} from '../../common/file-types.ts';

/**
 * The subfolders serve as suggestions for the input; a typed folder is not checked against them.
 */
export interface DropDestinations {
  inbox: string;
  resourcesRoot: string;
  /** Relative to it. */
  resourceSubfolders: readonly string[];
}

/**
 * For "analyze" the other two fields carry no choice: dest is empty and name is null.
 */
export interface DropChoice {
  action: 'analyze' | 'store';
  /** A folder of the vault; the vault itself is the empty text. */
  dest: string;
  /** Null keeps the name of the file. */
  name: string | null;
}

/**
 * In use until the folders arrive. Its empty names make render fall back to the translated labels.
 */
const NOWHERE: DropDestinations = { inbox: '', resourcesRoot: '', resourceSubfolders: [] };

/**
 * One element serves all questions. A call of ask resets the state and hands out a promise; clicks
 * and keys change the state or end in answer, which is the one place that settles the promise and
 * closes the dialog.
 */
export function createDropChoiceModal({
  destinations,
}: {
  destinations(): Promise<DropDestinations>;
}) {
  const dom = createElement(MARKUP);
  const slot = <Kind extends HTMLElement = HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  const buttons = (key: 'action' | 'dest') => [
    ...dom.querySelectorAll<HTMLButtonElement>(`[data-${key}]`),
  ];
  const [subfolder, fileName] = [slot<HTMLInputElement>('sub'), slot<HTMLInputElement>('name')];
  const confirm = dom.querySelector<HTMLButtonElement>('[data-act="ok"]')!;

  // Present from ask until answer, and therefore also the mark that the dialog is open.
  let settle: ((choice: DropChoice | null) => void) | undefined;
  let action: DropChoice['action'] = 'analyze';
  let place: 'inbox' | 'resources' = 'inbox';
  let folders = NOWHERE;
  let loading: 'pending' | 'ready' | 'failed' = 'pending';
  // Raised by each load and each answer, so folders that arrive for an earlier question are
  // dropped.
  let latest = 0;

  // One listener covers all controls. The search goes upward from the target, so a click on the
  // icon inside the close button still finds its button. The backdrop is a sibling of the dialog,
  // so clicks within the dialog do not cancel.
  dom.addEventListener('click', ({ target }) => {
    const {
      act,
      action: wanted,
      dest,
    } = (target as Element).closest<HTMLElement>('[data-act], [data-action], [data-dest]')
      ?.dataset ?? {};
    if (act === 'cancel') answer(null);
    else if (act === 'ok') accept();
    else if (wanted) action = wanted as DropChoice['action'];
    else if (dest) place = dest as typeof place;
    else return;
    render();
    // Comes after render, which unhides the field; a hidden input cannot take the focus.
    if (dest === 'resources') subfolder.focus();
  });
  subfolder.addEventListener('input', render);

  // To whoever waits on ask, closing from outside is the same as a cancel.
  return { id: 'drop-choice', el: dom, ask, open, close: () => answer(null), isOpen, destroy };

  function isOpen(): boolean {
    return settle !== undefined;
  }

  /** Null when the user wants nothing of it. A question still open gets that answer. */
  function ask(files: readonly File[]): Promise<DropChoice | null> {
    // Settles the earlier question before its resolver is overwritten; otherwise its caller would
    // wait forever.
    answer(null);
    const { promise, resolve } = Promise.withResolvers<DropChoice | null>();
    settle = resolve;
    const names = files.map(({ name }) => name);
    const [only = ''] = names;
    // Two tests are at work: this one picks the action to begin with, the one below decides
    // whether analysis can be picked at all. A drop can therefore begin on "store" with "analyze"
    // still open to choice.
    action = names.some(isAnalyzableDocument) ? 'analyze' : 'store';
    place = 'inbox';
    const [analyze] = buttons('action');
    analyze!.disabled = !names.some(isIngestDroppable);
    analyze!.title = analyze!.disabled
      ? translate('drop.choice.analyze.unavailable', { types: ingestTypesLabel() })
      : '';
    const isSingle = names.length === 1;
    slot('files').textContent = isSingle
      ? only
      : translate('drop.choice.files', { n: names.length });
    slot('name-h').hidden = !isSingle;
    // Left empty for several files, so that the answer carries null as the name.
    fileName.value = isSingle ? only : '';
    subfolder.value = '';
    // Not awaited: the dialog appears at once, and an analysis can be confirmed before the folders
    // are known.
    void loadFolders();
    document.body.append(dom);
    dom.hidden = false;
    dom.classList.add('on');
    // Listens in the capture phase, ahead of handlers deeper in the page. Removing it in answer
    // needs the same function and the same flag.
    window.addEventListener('keydown', pressKey, true);
    render();
    // The question may have been answered before the next frame, hence the second look at isOpen.
    requestAnimationFrame(() => isOpen() && confirm.focus());
    return promise;
  }

  function open(files: readonly File[]): void {
    void ask(files);
  }

  async function loadFolders(): Promise<void> {
    // A newer load or an answer makes this number stale, and the result is then ignored.
    const turn = ++latest;
    folders = NOWHERE;
    loading = 'pending';
    try {
      const found = await destinations();
      if (turn !== latest) return;
      folders = found;
      loading = 'ready';
    } catch (error) {
      console.warn('[drop-choice] destinations', error);
      // The warning is logged in any case, but a stale failure must not mark the current question
      // as failed.
      if (turn === latest) loading = 'failed';
    }
    if (turn === latest) render();
  }

  function destination(): string {
    if (place === 'inbox') return folders.inbox;
    // Spaces go first, then slashes at both ends: " /Physics/Optics/ " becomes "Physics/Optics",
    // and below the root "Knowledge" the result is "Knowledge/Physics/Optics". An empty field
    // gives the root alone, without a trailing slash.
    const below = subfolder.value.trim().replace(/^[\\/]+|[\\/]+$/g, '');
    return [folders.resourcesRoot, below].filter(Boolean).join('/');
  }

  function render(): void {
    for (const button of buttons('action')) {
      button.ariaPressed = String(button.dataset.action === action);
    }
    const [inbox, resources] = buttons('dest');
    inbox!.textContent = folders.inbox || translate('drop.choice.dest.inbox');
    resources!.textContent = folders.resourcesRoot || translate('drop.choice.dest.resources');
    for (const button of [inbox!, resources!]) {
      button.ariaPressed = String(button.dataset.dest === place);
    }
    const isStoring = action === 'store';
    slot('store-fields').hidden = !isStoring;
    slot('sub-h').hidden = place !== 'resources';
    // Storing needs the loaded folders, since the destination is built from them; analysis does
    // not.
    confirm.disabled = isStoring && loading !== 'ready';
    slot('subs').replaceChildren(...folders.resourceSubfolders.map((folder) => new Option(folder)));
    slot('intro').textContent = introduction();
  }

  function introduction(): string {
    if (action === 'analyze') return translate('drop.choice.analyze.desc');
    if (loading === 'pending') return translate('drop.choice.dest.loading');
    if (loading === 'failed') return translate('drop.choice.dest.failed');
    // An empty destination is the vault itself and is shown as a slash; the answer keeps the empty
    // text.
    return translate('drop.choice.store.desc', { dest: destination() || '/' });
  }

  // Enter can get here while the confirm button is disabled, so the state of loading is tested
  // again. Until it is ready, a store request does nothing and the dialog stays open.
  function accept(): void {
    if (action === 'analyze') answer({ action, dest: '', name: null });
    else if (loading === 'ready') {
      // A name of nothing but spaces counts as none.
      answer({ action, dest: destination(), name: fileName.value.trim() || null });
    }
  }

  function answer(choice: DropChoice | null): void {
    if (!settle) return;
    // The resolver is cleared before it is called, so a second answer ends at the check above.
    const tell = settle;
    settle = undefined;
    latest++;
    window.removeEventListener('keydown', pressKey, true);
    dom.classList.remove('on');
    dom.hidden = true;
    tell(choice);
  }

  function pressKey(event: KeyboardEvent): void {
    // During text composition, Enter and Escape belong to the input method, not to the dialog.
    if (event.isComposing) return;
    // Tab needs nothing more; the key test below then returns.
    if (event.key === 'Tab') keepTabInside(dom, event);
    // Enter presses the button that has the focus; anywhere else, and on a choice made, it confirms.
    const focused = (event.target as Element).closest?.('#drop-choice button');
    // Enter on the unpressed "store" button is left to the browser, which clicks it; on the
    // pressed one it confirms. Cancel has no pressed state, so it also counts as another button
    // and gets its own click.
    const isOther = focused && focused !== confirm && focused.ariaPressed !== 'true';
    if (event.key !== 'Escape' && (event.key !== 'Enter' || isOther)) return;
    event.preventDefault();
    // Keeps later listeners, also those on the window itself, from acting on the same key.
    event.stopImmediatePropagation();
    if (event.key === 'Escape') answer(null);
    else accept();
  }

  function destroy(): void {
    // Releases a waiting caller and the key listener before the element goes.
    answer(null);
    dom.remove();
  }
}

/**
 * The code finds its controls through these data attributes. The values of data-action and
 * data-dest become the state as they stand, so they must match the types above. The order counts
 * too: "analyze" comes first among the actions, and "inbox" before "resources".
 */
const MARKUP = `
  <div id="drop-choice" class="tx-modal-root" hidden>
    <div class="tx-backdrop" data-act="cancel"></div>
    <div class="tx-modal" role="dialog" aria-modal="true" data-i18n-aria-label="drop.choice.aria">
      <header class="tx-head">
        <span class="tx-title" data-i18n="drop.choice.tag"></span>
        <span class="tx-status" data-slot="files"></span>
        <button type="button" class="ctl-close" data-act="cancel" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button>
      </header>
      <div class="dc-body">
        <h2 data-i18n="drop.choice.what"></h2>
        <div class="ctl-seg" data-slot="action">
          <button type="button" class="ctl-seg-b" data-action="analyze" data-i18n="drop.choice.analyze"></button>
          <button type="button" class="ctl-seg-b" data-action="store" data-i18n="drop.choice.store"></button>
        </div>
        <p data-slot="intro"></p>
        <div class="dc-fields" data-slot="store-fields">
          <div>
            <h3 class="ui-label" data-i18n="drop.choice.where"></h3>
            <div class="ctl-seg" data-slot="dest">
              <button type="button" class="ctl-seg-b" data-dest="inbox"></button>
              <button type="button" class="ctl-seg-b" data-dest="resources"></button>
            </div>
          </div>
          <label data-slot="sub-h">
            <span class="ui-label" data-i18n="drop.choice.sub"></span>
            <input class="ctl-field" data-slot="sub" list="drop-choice-subs" data-i18n-placeholder="drop.choice.sub.placeholder">
            <datalist id="drop-choice-subs" data-slot="subs"></datalist>
          </label>
          <label data-slot="name-h">
            <span class="ui-label" data-i18n="drop.choice.name"></span>
            <input class="ctl-field" data-slot="name" spellcheck="false">
          </label>
        </div>
      </div>
      <footer class="tx-foot">
        <span class="dc-hints"><kbd>Esc</kbd><span data-i18n="drop.choice.hint.cancel"></span><kbd>↵</kbd><span data-i18n="drop.choice.hint.ok"></span></span>
        <button type="button" class="btn-ghost" data-act="cancel" data-i18n="common.cancel"></button>
        <button type="button" class="btn-primary" data-act="ok" data-i18n="drop.choice.confirm"></button>
      </footer>
    </div>
  </div>`;
