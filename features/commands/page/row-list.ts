// The rows of the command bar as one sees them. A place in the list keeps its element while one types:
// to draw thirty rows anew takes longer than to find them.

import { formatShortcutSpec, getShortcutForCommand } from '#base/common/shortcuts.ts';
import { translate } from '#base/page/i18n.ts';
import { textElement } from '#base/ui/markup.ts';
import { type CommandGroup, type CommandItem, commandCategoryKey } from './rows.ts';

interface Place {
  dom: HTMLElement;
  show(row: CommandItem): void;
}

export function createRowList(list: HTMLElement) {
  const places: Place[] = [];
  /** Only places, from the first on. */
  let isFlat = false;

  function rowElement(row: CommandItem, at: number): HTMLElement {
    const place = (places[at] ??= createPlace(at));
    place.show(row);
    return place.dom;
  }

  return {
    show(rows: readonly CommandItem[]): void {
      const elements = rows.map(rowElement);
      if (!isFlat || rows.length === 0) list.replaceChildren();
      isFlat = rows.length > 0;
      while (list.childElementCount > rows.length) list.lastElementChild!.remove();
      list.append(...elements.slice(list.childElementCount));
    },
    showGroups(groups: readonly CommandGroup[]): void {
      let at = 0;
      isFlat = false;
      list.replaceChildren(
        ...groups.flatMap(({ name, rows }) => [
          groupHead(name),
          ...rows.map((row) => rowElement(row, at++)),
        ]),
      );
    },
  };
}

export function categoryLabel(name = ''): string {
  const key = commandCategoryKey(name);
  return key ? translate(key) : name;
}

function groupHead(name: string): HTMLElement {
  const head = textElement('li', 'cmdbar-section-h', categoryLabel(name));
  head.dataset.section = name;
  head.setAttribute('role', 'presentation');
  return head;
}

function createPlace(at: number): Place {
  const dom = textElement('li', 'ui-row cmdbar-row');
  dom.dataset.idx = String(at);
  dom.id = `cmdbar-opt-${at}`;
  dom.setAttribute('role', 'option');
  const iconBox = textElement('span', 'cmdbar-icon');
  const title = textElement('span', 'cmdbar-title ui-row-t');
  const keys = textElement('kbd', 'cmdbar-kbd');
  const about = document.createElement('span');
  dom.append(iconBox, title, about);
  let shownIcon = '';

  return {
    dom,
    show({ id, title: text, icon = '·', category, place }: CommandItem): void {
      dom.dataset.id = id;
      if (shownIcon !== icon) iconBox.innerHTML = shownIcon = icon;
      title.textContent = text;
      const shortcut = getShortcutForCommand(id);
      if (shortcut) {
        keys.textContent = formatShortcutSpec(shortcut.spec);
        title.after(keys);
      } else keys.remove();
      const isNote = id.startsWith('n:'); // one without a folder is not in that of its layer
      about.className = `${place ? 'cmdbar-place' : 'cmdbar-cat'} ui-row-m`;
      about.textContent = place || categoryLabel(isNote ? 'Note' : category);
    },
  };
}
