// One row of buttons above the editor. Where it is too narrow, whole groups move into a menu.

import type { EditorView } from '@codemirror/view';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import type { WordCount } from '#features/editor/page/editor.ts';
import { createColorMenu } from './color-menu.ts';
import { createPopover } from './menu.ts';
import { services } from './services.ts';

export interface FormatToolbarOptions {
  /** Without one of these its button is absent. */
  onImprove?: (() => void) | undefined;
  onVisualize?: (() => void) | undefined;
}

/** In the order in which they stand; those with a low `keep` leave the row first. */
const GROUPS = [
  { key: 'insert', keep: 3 },
  { key: 'inline', keep: Number.POSITIVE_INFINITY },
  { key: 'heading', keep: 4 },
  { key: 'list', keep: 2 },
  { key: 'link', keep: 1 },
  { key: 'color', keep: 5 },
] as const;

/** Each runs the editor command of its name. */
const ITEMS = [
  { key: 'media', group: 'insert', label: '+' },
  { key: 'bold', group: 'inline', label: 'B', shortcut: 'mod+B' },
  { key: 'italic', group: 'inline', label: 'I', shortcut: 'mod+I' },
  { key: 'h1', group: 'heading', label: 'H1' },
  { key: 'h2', group: 'heading', label: 'H2' },
  { key: 'h3', group: 'heading', label: 'H3' },
  { key: 'bullet', group: 'list', label: '•' },
  { key: 'checkbox', group: 'list', label: '☐' },
  { key: 'link', group: 'link', label: '↗', shortcut: 'mod+alt+K' },
  { key: 'wikilink', group: 'link', label: '[[ ]]' },
  { key: 'code', group: 'link', label: '</>' },
] as const;

export function createFormatToolbar({ onImprove, onVisualize }: FormatToolbarOptions = {}) {
  let view: EditorView | null = null;
  let frame = 0;
  let latest: WordCount | null = null;
  let isSqueezed = false;
  const numbers = new Intl.NumberFormat(currentLocale());
  const colors = createColorMenu(() => view);
  const el = createElement(toolbarMarkup(onImprove !== undefined, onVisualize !== undefined));
  const find = (selector: string) => el.querySelector<HTMLElement>(selector)!;
  const row = find('.ns-toolbar-row');
  const more = find('.ns-fmt-more');
  const overflow = find('.ns-fmt-overflow');
  const count = find('.ns-wordcount');
  const groups = GROUPS.map(({ key, keep }) => ({ keep, dom: find(`.ns-fmt-group-${key}`) }));
  find('.ns-fmt-group-color').append(colors.el);
  const menu = createPopover({
    button: more,
    popover: overflow,
    items: 'button',
    keepsFocus: true,
    onOpen: () => void colors.close(),
  });
  const resizes = new ResizeObserver(() => layOut());
  resizes.observe(el);
  nameItems();
  const stopNaming = registerRelocalizer(nameItems);

  el.addEventListener('mousedown', (event) => event.preventDefault()); // the editor keeps the focus
  el.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('button');
    const { fmt, improve, visualize } = button?.dataset ?? {};
    if (fmt === undefined && !improve && !visualize) return;
    colors.close();
    menu.close();
    if (!view) return;
    if (improve) onImprove?.();
    else if (visualize) onVisualize?.();
    else services.editor.toolbarActions[fmt as (typeof ITEMS)[number]['key']](view);
  });

  return {
    el,
    /** The editor on which the buttons act from now on. */
    bindTo(next: EditorView): void {
      colors.close();
      menu.close();
      view = next;
    },
    setWordCount(next: WordCount | null): void {
      const room = latest && countText(latest).length;
      latest = next;
      count.hidden = next === null;
      showCount(isSqueezed);
      if (room !== (next && countText(next).length)) frame ||= requestAnimationFrame(layOut);
    },
    destroy(): void {
      resizes.disconnect();
      stopNaming();
      cancelAnimationFrame(frame);
      menu.close();
      colors.destroy();
      el.remove();
      view = null;
    },
  };

  function nameItems(): void {
    for (const item of ITEMS) {
      const shortcut = 'shortcut' in item ? formatShortcut(item.shortcut) : '';
      const title = translate(`editor.toolbar.${item.key}`, { shortcut });
      const button = find(`.ns-fmt-btn-${item.key}`);
      button.title = button.ariaLabel = title;
    }
  }

  /** Where there is little room, the figure alone. */
  function showCount(squeezed: boolean): void {
    isSqueezed = squeezed;
    count.classList.toggle('ns-wordcount-squeezed', squeezed);
    const figure = latest && numbers.format(latest.selected ?? latest.words);
    count.textContent = latest && (squeezed ? figure : countText(latest));
  }

  function countText({ words, selected }: WordCount): string {
    const n = numbers.format(words);
    if (selected !== null) {
      return translate('editor.wordCount.selection', { sel: numbers.format(selected), n });
    }
    return translate(`editor.wordCount.${words === 1 ? 'one' : 'many'}`, { n });
  }

  function layOut(): void {
    frame = 0;
    if (el.getClientRects().length === 0) return;
    const overflows = () => row.scrollWidth > row.clientWidth + 1;

    const leaving = groups.filter(({ keep }) => keep < Number.POSITIVE_INFINITY);
    overflow.append(...leaving.map(({ dom }) => dom));
    more.hidden = false;
    showCount(true);
    el.style.setProperty('--ns-toolbar-floor', `${Math.ceil(neededWidth())}px`);

    for (const { dom } of groups) more.before(dom);
    more.hidden = true;
    showCount(false);
    if (overflows()) showCount(true);
    if (!overflows()) {
      menu.close();
      return;
    }
    more.hidden = false;
    for (const { dom } of leaving.sort((a, b) => a.keep - b.keep)) {
      overflow.append(dom);
      if (!overflows()) break;
    }
    for (const { dom } of groups) if (overflow.contains(dom)) overflow.append(dom);
    showCount(false);
    if (overflows()) showCount(true);
  }

  /** Of what is in the row now, with the toolbar's own edges. */
  function neededWidth(): number {
    const widths = [...row.children].map((child) => child.getBoundingClientRect().width);
    const shown = widths.filter((width) => width > 0);
    const gap = Number.parseFloat(getComputedStyle(row).columnGap) || 0;
    const { paddingLeft, paddingRight, borderLeftWidth, borderRightWidth } = getComputedStyle(el);
    const edges = [paddingLeft, paddingRight, borderLeftWidth, borderRightWidth];
    return [...shown, gap * (shown.length - 1), ...edges.map(Number.parseFloat)].reduce(
      (sum, width) => sum + width,
      0,
    );
  }
}

function toolbarMarkup(improves: boolean, visualizes: boolean): string {
  const groups = GROUPS.map(({ key }) => {
    const items = ITEMS.filter(({ group }) => group === key).map(itemMarkup);
    return `<span class="ns-fmt-group ns-fmt-group-${key}" data-group="${key}"><span class="ns-toolbar-sep" aria-hidden="true"></span>${items.join('')}</span>`;
  });
  return `<div class="ns-toolbar" role="toolbar" data-i18n-aria-label="editor.toolbar.label">
    <div class="ns-toolbar-row">${groups.join('')}
      <button type="button" class="ns-fmt-btn btn-ghost ns-fmt-more" aria-haspopup="menu" hidden
        data-i18n-title="editor.toolbar.more" data-i18n-aria-label="editor.toolbar.more">»</button>
      <span class="ns-wordcount" data-i18n-title="editor.wordCount.tip" hidden></span>
      ${improves ? toolMarkup('improve', 'spark', 'improve.toolbar.tip') : ''}
      ${visualizes ? toolMarkup('visualize', 'web', 'visuals.picker.tip') : ''}
    </div>
    <div class="ns-fmt-overflow ctl-menu ctl-pop" role="menu" hidden></div>
  </div>`;
}

function itemMarkup({ key, label }: (typeof ITEMS)[number]): string {
  return `<button type="button" class="ns-fmt-btn btn-ghost ns-fmt-btn-${key}" data-fmt="${key}">${escapeHtml(label)}</button>`;
}

function toolMarkup(name: string, icon: 'spark' | 'web', textKey: string): string {
  return `<button type="button" class="ns-fmt-btn btn-ghost ns-fmt-btn-${name}" data-${name}="1" data-i18n-title="${textKey}" data-i18n-aria-label="${textKey}">${iconHtml(icon)}</button>`;
}
