// The frame of the chat in its three places, and how wide it is at the side of the window.

import './frame.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson, removeStoredKey, writeStoredJson } from '#base/page/storage/index.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { createElement } from '#base/ui/markup.ts';
import { createResizeHandle, storedWidthOrNull } from '#base/ui/resize-handle.ts';
import { relayoutWindows } from '#base/ui/windows/manager.ts';

/** Over the window, at its side, or inside another panel. */
export type ChatMode = 'modal' | 'dock' | 'embed';

export interface ChatLayout {
  isOpen: boolean;
  mode: ChatMode;
  /** Holds the embedded chat. */
  host: HTMLElement | null;
  showsHistory: boolean;
}

const DOCK_MIN_WIDTH = 320;
/** What the docked chat leaves of the window. */
const DOCK_SIDE_GAP = 160;
/**
 * An upper bound for the width read from storage. It does not depend on the window, unlike the max
 * of the handle below.
 */
const WIDEST_STORED = 4000;

/**
 * Builds the panel once and hangs it into the body straight away. Classes, labels and hidden
 * buttons that depend on the layout are set only by show, so the caller has to call it with a
 * first layout.
 */
export function createChatFrame() {
  const el = createElement(`
    <aside id="kivo-chat-panel" class="kchat-panel kchat-calm" data-file-drop="self" data-i18n-aria-label="kivoChat.title">
      <div class="kchat-backdrop tx-backdrop"></div>
      <div class="kchat-window" role="dialog" data-i18n-aria-label="kivoChat.title">
        <header class="kchat-head tx-head">
          ${headButton('hist', 'clock', 'kivoChat.dock.history')}
          <span class="kchat-avatar"></span>
          <span class="kchat-title tx-title" data-i18n="kivoChat.title"></span>
          ${headButton('new', 'edit', 'kivoChat.new')}
          ${headButton('expand', 'chevrons', 'kivoChat.dock.expand')}
          <button type="button" class="kchat-close ctl-close" data-i18n-aria-label="common.close">${iconHtml('close')}</button>
        </header>
        <div class="kchat-body">
          <section class="kchat-main">
            <div class="kchat-bg" aria-hidden="true"></div>
            <div class="kchat-messages" tabindex="-1"></div>
            <div class="kchat-activity"></div>
          </section>
        </div>
      </div>
    </aside>`);
  // Looks inside the panel and not in the document, so it works before the panel is attached and
  // wherever show moves it. A name that is not in the markup gives null in spite of the type.
  const part = <Kind extends HTMLElement>(name: string) =>
    el.querySelector<Kind>(`.kchat-${name}`)!;
  const [historyButton, expandButton] = [part('hist'), part('expand')];
  part('avatar').append(createBrandMark({ className: 'kchat-avatar-mark', partPrefix: 'kca' }));
  document.body.append(el);

  // Only a stored true means wide; any other value counts as narrow.
  let isWide = readStoredJson<unknown>('KIVO_DOCK_WIDE', false) === true;
  let layout: ChatLayout = { isOpen: false, mode: 'modal', host: null, showsHistory: false };

  expandButton.addEventListener('click', () => {
    isWide = !isWide;
    writeStoredJson('KIVO_DOCK_WIDE', isWide);
    // The layout is the same, but its classes, the pressed state and the label all depend on
    // isWide and have to be set again.
    show(layout);
  });
  createResizeHandle({
    host: part('window'),
    edge: 'left',
    min: DOCK_MIN_WIDTH,
    // Worked out from the window at each call. A window of 1400 px allows 1240; one of 400 would
    // allow 240, less than the minimum, so 320 is used and the range never turns around.
    max: () => Math.max(DOCK_MIN_WIDTH, innerWidth - DOCK_SIDE_GAP),
    read: () =>
      storedWidthOrNull(readStoredJson('KIVO_DOCK_WIDTH', null), DOCK_MIN_WIDTH, WIDEST_STORED),
    write(width) {
      // Null stands for no width of one's own: the key goes away here, and apply takes the
      // property away too.
      if (width === null) removeStoredKey('KIVO_DOCK_WIDTH');
      else writeStoredJson('KIVO_DOCK_WIDTH', width);
    },
    apply(width) {
      // The width is set on the body and not on the panel, so rules for the rest of the page can
      // use it as well. The windows are laid out again because their room changes with it.
      const { style } = document.body;
      if (width === null) style.removeProperty('--kivo-dock-narrow');
      else style.setProperty('--kivo-dock-narrow', `${width}px`);
      relayoutWindows();
    },
  });

  function show(next: ChatLayout): void {
    // Kept for the expand button, which draws the same layout again without asking the caller.
    layout = next;
    const { isOpen, mode, host, showsHistory } = next;
    const isEmbedded = mode === 'embed';
    el.classList.toggle('on', isOpen);
    el.classList.toggle('kchat-hist-on', showsHistory && !isEmbedded);
    Object.assign(el.dataset, { mode, dock: isWide ? 'wide' : 'narrow' });
    // An embedded chat without a host falls back to the body, but keeps its embedded mode and
    // hidden buttons.
    const parent = (isEmbedded && host) || document.body;
    // Moving an element in the page loses its focus and the scroll position inside it, so it is
    // moved only when the parent really changes.
    if (el.parentElement !== parent) parent.append(el);
    historyButton.hidden = isEmbedded;
    part('close').hidden = isEmbedded; // it would leave an empty panel
    historyButton.ariaExpanded = String(showsHistory && !isEmbedded);
    expandButton.hidden = mode !== 'dock';
    expandButton.ariaPressed = String(isWide);
    // The label names what the next click does, not the present state: a wide chat offers to
    // shrink.
    const label = translate(`kivoChat.dock.${isWide ? 'shrink' : 'expand'}`);
    expandButton.title = expandButton.ariaLabel = label;
    const { classList } = document.body;
    // The body classes need an open chat. Closing it therefore clears all three, while the panel
    // keeps its mode and width in its dataset.
    const isDocked = isOpen && mode === 'dock';
    classList.toggle('kivo-dock-open', isDocked);
    classList.toggle('kivo-dock-wide', isDocked && isWide);
    classList.toggle('kivo-chat-modal-open', isOpen && mode === 'modal');
    relayoutWindows(); // a docked chat leaves them less room
  }

  // isWide is handed out as a function because the button changes it later; a plain value would
  // stay at what it was here.
  return { el, part, show, isWide: () => isWide };
}

/**
 * The name becomes the class that part looks for, and the label is a translation key, used for
 * both tooltip and accessible name. Both go into the markup as they are, so pass fixed strings
 * only.
 */
function headButton(name: string, icon: Parameters<typeof iconHtml>[0], label: string): string {
  return `<button type="button" class="kchat-${name} btn-icon btn-sm" data-i18n-title="${label}" data-i18n-aria-label="${label}">${iconHtml(icon)}</button>`;
}
