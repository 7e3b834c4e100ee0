// The head of the Studio: what is shown, under which name it is kept, and what can be done with it.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { makeCloseButton } from '#base/ui/sheet.ts';
import { mountActivityIndicator } from '#features/models/page/activity/indicator.ts';
import { appActivity } from '#features/models/page/activity/store.ts';

export interface StudioHeadOptions {
  /** What was typed as the new name of the page. */
  onRename(name: string): void;
  onExport(): void;
  onClose(): void;
}

/** Only a page has a slug. */
export interface ShownName {
  title: string;
  slug?: string;
}

export function createStudioHead({ onRename, onExport, onClose }: StudioHeadOptions) {
  const dom = createElement(`
    <header class="np-head tx-head">
      <div class="np-ident">
        <span class="np-title"></span>
        <span class="np-slugline"></span>
        <label class="np-name-wrap" hidden><input class="np-name ctl-field ctl-sm" autocomplete="off" spellcheck="false" data-i18n-aria-label="kivoPages.renameTitle">.html</label>
      </div>
      <span class="np-saved tx-status" role="status" hidden></span>
      ${headButton('rename', 'edit')}
      ${headButton('export', 'export')}
    </header>`);
  const part = <Kind extends HTMLElement>(name: string) => dom.querySelector<Kind>(`.np-${name}`)!;
  const [title, slugLine] = [part('title'), part('slugline')];
  const [saved, nameWrap] = [part('saved'), part('name-wrap')];
  const name = part<HTMLInputElement>('name');
  const renameButton = part<HTMLButtonElement>('rename');
  const activity = mountActivityIndicator(appActivity, { cancel: appActivity.requestCancel });
  saved.after(activity.el);
  dom.append(makeCloseButton(onClose));
  dom.querySelector('.ctl-close')!.classList.add('np-close');
  let shown: ShownName | null = null;

  /** False when no name was being typed. */
  function stopRename(): boolean {
    if (nameWrap.hidden) return false;
    nameWrap.hidden = true;
    title.hidden = slugLine.hidden = false;
    return true;
  }

  function commitRename(): void {
    if (stopRename()) onRename(name.value);
  }

  renameButton.addEventListener('mousedown', (event) => event.preventDefault()); // no blur before
  renameButton.addEventListener('click', () => {
    if (!nameWrap.hidden) {
      commitRename();
      return;
    }
    name.value = shown?.slug ?? '';
    nameWrap.hidden = false;
    title.hidden = slugLine.hidden = true;
    name.select();
  });
  name.addEventListener('blur', commitRename);
  name.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.isComposing) return;
    event.preventDefault(); // or the button that gets the focus is pressed by the same key
    commitRename();
    renameButton.focus();
  });
  part('export').addEventListener('click', onExport);

  return {
    dom,
    stopRename,
    /** Leaves the name as it was; false when none was being typed. */
    cancelRename(): boolean {
      const isLeft = stopRename();
      if (isLeft) renameButton.focus();
      return isLeft;
    },
    /** Null for nothing. */
    show(next: ShownName | null): void {
      shown = next;
      title.textContent = next?.title || translate('kivoPages.title');
      slugLine.textContent = next?.slug ? `${next.slug}.html` : '';
      renameButton.hidden = !next?.slug;
      part('export').hidden = !next;
    },
    /** Null when what is shown is not known to be kept. */
    showSaved(text: string | null): void {
      saved.hidden = text === null;
      saved.textContent = text;
    },
    destroy: activity.destroy,
  };
}

function headButton(name: string, icon: Parameters<typeof iconHtml>[0]): string {
  return `<button type="button" class="np-${name} btn-icon" data-i18n-title="kivoPages.${name}" data-i18n-aria-label="kivoPages.${name}">${iconHtml(icon)}</button>`;
}
