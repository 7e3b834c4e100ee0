// Copies the note that is shown: its source, its text or a link to it.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { copyToClipboard } from '#features/rendering/page/copy.ts';
import { createPopover } from '../note/menu.ts';
import { markdownToPlainText } from './plain-text.ts';

export interface CopyNoteHost {
  getMarkdown(): string | null;
  getLink(): string | null;
  linkKind: 'url' | 'wiki';
}

const FEEDBACK_MS = 1600;

export function createCopyNoteMenu({ getMarkdown, getLink, linkKind }: CopyNoteHost) {
  const items = [
    item('markdown', 'doc', 'reading.copyNote.markdownSub'),
    item('text', 'edit', 'reading.copyNote.textSub'),
    item('link', 'link', `reading.copyNote.linkSub${linkKind === 'url' ? 'Url' : 'Wiki'}`),
  ];
  const button = createElement<HTMLButtonElement>(`<button type="button"
    class="zr-chrome-btn zr-copy-note-btn btn-icon btn-ghost" aria-haspopup="menu"
    data-i18n-title="reading.copyNote.label" data-i18n-aria-label="reading.copyNote.label">
    <span class="zr-ico zr-ico-copy" aria-hidden="true">${iconHtml('copy')}</span>
    <span class="zr-ico zr-ico-done" aria-hidden="true">${iconHtml('check')}</span>
  </button>`);
  const popover = createElement(`<div class="zr-chrome-pop zr-copy-note-pop ctl-menu ctl-pop"
    role="menu" data-i18n-aria-label="reading.copyNote.label">${items.join('')}</div>`);
  const menu = createPopover({ button, popover });
  let feedback: ReturnType<typeof setTimeout> | undefined;

  popover.addEventListener('click', async (event) => {
    event.preventDefault();
    event.stopPropagation();
    const chosen = (event.target as Element).closest<HTMLElement>('[data-copy]')?.dataset.copy;
    if (!chosen) return;
    menu.close({ focusButton: true });
    const text = textFor(chosen);
    const isCopied = text !== null && (await copyToClipboard(text));
    tell(isCopied ? 'copied' : 'failed');
  });

  return {
    button,
    popover,
    close: menu.close,
    destroy(): void {
      menu.close();
      clearTimeout(feedback);
      button.remove();
      popover.remove();
    },
  };

  function textFor(kind: string): string | null {
    if (kind === 'link') return getLink();
    const markdown = getMarkdown();
    return markdown !== null && kind === 'text' ? markdownToPlainText(markdown) : markdown;
  }

  function tell(outcome: 'copied' | 'failed'): void {
    button.dataset.state = outcome;
    label(`reading.copyNote.${outcome === 'copied' ? 'done' : 'failed'}`);
    clearTimeout(feedback);
    feedback = setTimeout(() => {
      delete button.dataset.state;
      label('reading.copyNote.label');
    }, FEEDBACK_MS);
  }

  function label(key: string): void {
    button.title = button.ariaLabel = translate(key);
  }
}

function item(key: string, icon: UiIcon, subKey: string): string {
  return `<button type="button" class="ctl-item" role="menuitem" data-copy="${key}">
    <span class="ctl-item-ico" aria-hidden="true">${iconHtml(icon)}</span>
    <span class="ctl-item-title" data-i18n="reading.copyNote.${key}"></span>
    <span class="ctl-item-sub" data-i18n="${subKey}"></span>
  </button>`;
}
