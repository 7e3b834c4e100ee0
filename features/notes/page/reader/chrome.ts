// How the reader lies in the window: beside the rest or over it, how wide, and with its foot or not.

import { translate } from '#base/page/i18n.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { setWindowSnap } from '#base/ui/windows/manager.ts';
import {
  getNoteFooterCollapsed,
  getNoteFooterVisible,
  onNoteDisplayPrefChange,
  setNoteFooterCollapsed,
} from '#features/rendering/page/display-prefs.ts';

const DEFAULT_WIDTH = 50;
/** Of the window, in percent. */
const [LEAST_WIDTH, MOST_WIDTH] = [25, 80];
/** The rest of the page moves aside by about half of the reader. */
const PUSH = 0.44;

export interface ReaderLayoutOptions {
  root: HTMLElement;
  handle: HTMLElement;
  isOpen(): boolean;
  onChange(): void;
}

export function createReaderLayout({ root, handle, isOpen, onChange }: ReaderLayoutOptions) {
  const { classList } = document.body;
  let isFullscreen = readStoredString('NOTE_READER_FULLSCREEN') === '1';
  showWidth(storedReaderWidth());
  // The window manager moves the reader from side to side.
  const followSide = () => {
    const isBeside = root.classList.contains('on') && root.dataset.wmSnap === 'right';
    classList.toggle('zr-beside', isBeside);
  };
  new MutationObserver(followSide).observe(root, { attributeFilter: ['class', 'data-wm-snap'] });

  handle.addEventListener('pointerdown', (event) => {
    if (isFullscreen || event.button !== 0) return;
    event.preventDefault();
    const start = event.clientX;
    const stored = storedReaderWidth();
    // A small window shows less than was asked for: the edge still follows the pointer at once.
    const shown = (handle.parentElement!.getBoundingClientRect().width / innerWidth) * 100;
    const before = shown < stored - 1 ? shown : stored;
    let width = stored;
    const drag = new AbortController();
    const { signal } = drag;
    classList.add('zr-resizing');
    handle.setPointerCapture(event.pointerId);
    handle.addEventListener(
      'pointermove',
      ({ clientX }) => {
        width = clampWidth(before - ((clientX - start) / innerWidth) * 100);
        showWidth(width);
      },
      { signal },
    );
    for (const end of ['pointerup', 'pointercancel']) {
      handle.addEventListener(
        end,
        () => {
          drag.abort();
          classList.remove('zr-resizing');
          writeStoredString('NOTE_READER_WIDTH', String(width));
        },
        { signal },
      );
    }
  });
  handle.addEventListener('dblclick', (event) => {
    event.preventDefault();
    showWidth(DEFAULT_WIDTH);
    writeStoredString('NOTE_READER_WIDTH', String(DEFAULT_WIDTH));
  });

  return {
    apply,
    isFullscreen: () => isFullscreen,
    /** As the user left it; over the hub a note always takes the whole window. */
    opened(): void {
      isFullscreen =
        readStoredString('NOTE_READER_FULLSCREEN') === '1' || classList.contains('tx-view-hub');
      apply();
    },
    closed(): void {
      classList.remove('tx-reader-open', 'tx-reader-fullscreen');
    },
    toggleFullscreen(): void {
      isFullscreen = !isFullscreen;
      writeStoredString('NOTE_READER_FULLSCREEN', isFullscreen ? '1' : '0');
      apply();
    },
    /** For this time only: the next opening is as the user chose. */
    exitFullscreen(): void {
      if (!isFullscreen) return;
      isFullscreen = false;
      apply();
    },
  };

  function apply(): void {
    root.classList.toggle('zr-fullscreen', isFullscreen);
    if (!classList.contains('tx-split-notes')) {
      setWindowSnap('note', isFullscreen ? 'full' : 'right');
    }
    if (isOpen()) {
      classList.toggle('tx-reader-fullscreen', isFullscreen);
      classList.toggle('tx-reader-open', !isFullscreen);
    }
    onChange();
  }
}

function storedReaderWidth(): number {
  const width = Number.parseFloat(readStoredString('NOTE_READER_WIDTH', ''));
  return Number.isFinite(width) ? clampWidth(width) : DEFAULT_WIDTH;
}

function clampWidth(width: number): number {
  return Math.min(MOST_WIDTH, Math.max(LEAST_WIDTH, width));
}

function showWidth(width: number): void {
  const { style } = document.documentElement;
  style.setProperty('--zr-reader-width', `${width}vw`);
  style.setProperty('--tx-push-offset', `${-PUSH * width}vw`);
}

/** Links and near notes below the text, which fold away or go for all notes at once. */
export function createReaderFoot(foot: HTMLElement, hasText: () => boolean) {
  const toggle = foot.querySelector<HTMLElement>('.zr-foot-toggle')!;
  const body = foot.querySelector<HTMLElement>('.zr-foot-body')!;
  toggle.addEventListener('click', () => setNoteFooterCollapsed(!getNoteFooterCollapsed()));
  onNoteDisplayPrefChange((pref) => {
    if (pref === 'footerVisible' || pref === 'footerCollapsed') sync();
  });
  sync();
  return { sync };

  function sync(): void {
    const isCollapsed = getNoteFooterCollapsed();
    foot.hidden = !hasText() || !getNoteFooterVisible();
    foot.classList.toggle('zr-foot--collapsed', isCollapsed);
    body.hidden = isCollapsed;
    toggle.ariaExpanded = String(!isCollapsed);
    const key = isCollapsed ? 'noteReader.foot.expand' : 'noteReader.foot.collapse';
    toggle.dataset.i18nTitle = key;
    toggle.title = translate(key);
  }
}
