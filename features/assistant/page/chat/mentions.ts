// Notes named in a message after an "@": a list to choose from, right above the field.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import { linkNameOf } from '#vault/page/link-names.ts';
import type { ChatController } from '../controller/types.ts';

const MENTION_LIMIT = 6;

/** What stands between an "@" and the caret; null when no note is being named. */
function mentionQuery(beforeCaret: string): string | null {
  return /(?:^|\s)@([^\s@]{0,40})$/.exec(beforeCaret)?.[1] ?? null;
}

export function createMentions(
  field: HTMLTextAreaElement,
  searchNotes: ChatController['searchNotes'],
  onPicked: () => void,
) {
  const dom = createElement('<div class="kchat-mentions ctl-menu" hidden></div>');
  /** By their paths, as they stand in the message. */
  const links = new Map<string, string>();
  let found: { path: string; title: string }[] = [];
  let marked = 0;
  let latest = '';

  dom.addEventListener('mousedown', (event) => event.preventDefault()); // the caret stays in the field
  dom.addEventListener('click', ({ target }) => {
    const item = (target as Element).closest('.kchat-mention-item');
    if (item) pick([...dom.children].indexOf(item));
  });

  function close(): void {
    latest = '';
    found = [];
    dom.hidden = true;
    dom.replaceChildren();
  }

  function mark(at: number): void {
    marked = (at + found.length) % found.length;
    for (const [place, item] of [...dom.children].entries()) {
      item.classList.toggle('on', place === marked);
    }
  }

  function pick(at: number): void {
    const note = found[at];
    if (!note) return;
    const caret = field.selectionStart;
    const query = mentionQuery(field.value.slice(0, caret)) ?? '';
    const link = `[[${linkNameOf(note.path)}]]`;
    field.setRangeText(`${link} `, caret - query.length - 1, caret, 'end');
    links.set(note.path, link);
    close();
    field.focus();
    onPicked();
  }

  return {
    dom,
    close,
    isOpen: () => !dom.hidden,
    async search(): Promise<void> {
      const query = mentionQuery(field.value.slice(0, field.selectionStart));
      if (query === null) {
        close();
        return;
      }
      latest = `@${query}`;
      const notes = await searchNotes(query).catch(() => []);
      if (latest !== `@${query}`) return;
      found = notes.slice(0, MENTION_LIMIT);
      if (found.length === 0) {
        close();
        return;
      }
      dom.innerHTML = found.map(itemHtml).join('');
      dom.hidden = false;
      mark(0);
    },
    /** Whether the key was meant for the list. */
    press({ key }: KeyboardEvent): boolean {
      if (dom.hidden) return false;
      if (key === 'ArrowDown') mark(marked + 1);
      else if (key === 'ArrowUp') mark(marked - 1);
      else if (key === 'Enter') pick(marked);
      else return false;
      return true;
    },
    /** The notes named since the last time. One that was taken out again stays at home. */
    take(): string[] {
      const taken = [...links.keys()].filter((path) => field.value.includes(links.get(path)!));
      links.clear();
      close();
      return taken;
    },
  };
}

function itemHtml({ path, title }: { path: string; title: string }): string {
  const folder = path.split('/').at(-2) ?? '';
  return `
    <button type="button" class="kchat-mention-item ctl-item" tabindex="-1" title="${escapeHtml(path)}">
      <span class="ctl-item-ico">${iconHtml('doc')}</span>
      <span class="kchat-mention-title ctl-item-title">${escapeHtml(title)}</span>
      <span class="kchat-mention-path ctl-item-aside">${escapeHtml(folder)}</span>
    </button>`;
}
