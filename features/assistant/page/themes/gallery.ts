// Where one chooses the animated background of the chat, and keeps one's own.

import { translate } from '#base/page/i18n.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  type BackgroundEntry,
  listPresetBackgrounds,
  listSavedBackgrounds,
} from './backgrounds.ts';
import { onBackgroundRefChange, readBackgroundRef, setBackgroundRef } from './choice.ts';
import { mountThemeCreator } from './creator.ts';
import { createThemeDialog } from './dialog.ts';
import { exportTheme, importTheme, readThemeMedia, saveTheme } from './exchange.ts';
import { ThemeRefusal } from './failures.ts';
import {
  createNewTile,
  createTile,
  createTileActions,
  type TileAction,
  tileKey,
} from './gallery-tiles.ts';
import { sameBackgroundRef } from './theme.ts';
import { createThumbnail, type Thumbnail } from './thumbnail.ts';
import { createBackgroundTicker } from './ticker.ts';
import type { BackgroundRef } from './types.ts';

export interface ThemeGalleryOptions {
  /** For a new background without an entry. */
  onCreate(entry?: BackgroundEntry): void;
}

let gallery: ReturnType<typeof mountThemeGallery> | undefined;

export function openBackgroundGallery(): void {
  if (!gallery) {
    const creator = mountThemeCreator({ onSaved: () => gallery?.refresh() });
    gallery = mountThemeGallery({ onCreate: creator.open });
  }
  void gallery.open();
}

export function mountThemeGallery({ onCreate }: ThemeGalleryOptions) {
  const dom = createElement(`
    <div class="kbg-root tx-modal-root" role="dialog" aria-modal="true" aria-labelledby="kbg-title">
      <div class="kbg-backdrop tx-backdrop" data-act="close"></div>
      <div class="kbg-panel tx-modal">
        <header class="kbg-head tx-head">
          <div class="kbg-head-text">
            <h2 class="kbg-title" id="kbg-title" data-i18n="kivoBg.title"></h2>
            <p class="kbg-sub ui-hint" data-i18n="kivoBg.sub"></p>
          </div>
          <button type="button" class="kbg-close ctl-close" data-act="close" data-i18n-aria-label="common.close">×</button>
        </header>
        <div class="kbg-body">
          <p class="kbg-notice ui-hint" data-i18n="kivoBg.reducedMotion" hidden></p>
          <h3 class="kbg-group-title" data-i18n="kivoBg.presets"></h3>
          <div class="kbg-grid"></div>
          <h3 class="kbg-group-title" data-i18n="kivoBg.mine"></h3>
          <div class="kbg-grid"></div>
        </div>
        <footer class="kbg-foot tx-foot">
          <button type="button" class="kbg-btn btn-secondary" data-i18n="kivoBg.import"></button>
          <p class="kbg-status tx-status" role="status" aria-live="polite"></p>
        </footer>
      </div>
    </div>`);
  const [presets, saved] = [...dom.querySelectorAll<HTMLElement>('.kbg-grid')].map(createTileGrid);
  const closeButton = dom.querySelector<HTMLElement>('.kbg-close')!;
  const importButton = dom.querySelector<HTMLButtonElement>('.kbg-btn')!;
  const ticker = createBackgroundTicker();
  let latestRefresh = 0;

  const dialog = createThemeDialog(dom, () => {
    ticker.stop();
    presets!.stop();
    saved!.stop();
  });
  importButton.addEventListener('click', () => void dialog.attempt(importPackage));
  onBackgroundRefChange(markInUse);

  async function open(): Promise<void> {
    if (dialog.isOpen()) return;
    dialog.show();
    dom.querySelector<HTMLElement>('.kbg-notice')!.hidden = !prefersStillness();
    importButton.disabled = !getOrvane()?.kivoThemes;
    presets!.show([
      { dom: pickTile(null, translate('kivoBg.none')) },
      ...listPresetBackgrounds().map((entry) => backgroundTile(entry, null)),
    ]);
    if (saved!.dom.childElementCount === 0) saved!.show([newTile()]);
    markInUse();
    ticker.start();
    (tileInUse(dom) ?? closeButton).focus();
    await refresh();
    if (document.activeElement === closeButton) tileInUse(dom)?.focus();
  }

  /** Shows what is saved now. */
  async function refresh(): Promise<void> {
    if (!dialog.isOpen()) return;
    const turn = ++latestRefresh;
    const isLate = () => turn !== latestRefresh || !dialog.isOpen();
    const found: [BackgroundEntry, Uint8Array | null][] = [];
    for (const entry of await listSavedBackgrounds()) {
      if (isLate()) return;
      found.push([entry, await readThemeMedia(entry)]);
    }
    if (isLate()) return;
    const hadFocus = saved!.dom.contains(document.activeElement);
    saved!.show([...found.map(([entry, media]) => savedTile(entry, media)), newTile()]);
    markInUse();
    if (hadFocus) (tileInUse(saved!.dom) ?? saved!.dom.querySelector('button'))?.focus();
  }

  function markInUse(): void {
    const inUse = tileKey(readBackgroundRef());
    for (const pick of dom.querySelectorAll<HTMLElement>('[data-key]')) {
      pick.ariaPressed = String(pick.dataset.key === inUse);
    }
  }

  function pickTile(ref: BackgroundRef | null, name: string): HTMLElement {
    const tile = createTile(ref, name);
    tile.querySelector('button')!.addEventListener('click', () => {
      setBackgroundRef(ref);
      dialog.say('');
    });
    return tile;
  }

  function backgroundTile({ ref, theme }: BackgroundEntry, media: Uint8Array | null): Tile {
    const tile = pickTile(ref, theme.name);
    return {
      dom: tile,
      thumbnail: createThumbnail(tile.querySelector('button')!, theme, media, ticker),
    };
  }

  function savedTile(entry: BackgroundEntry, media: Uint8Array | null): Tile {
    const tile = backgroundTile(entry, media);
    const run = {
      edit: async () => onCreate(entry),
      export: () => exportSaved(entry),
      remove: () => remove(entry.ref),
    };
    const onAction = (action: TileAction) => void dialog.attempt(run[action]);
    tile.dom.append(createTileActions(entry.theme.name, onAction));
    return tile;
  }

  function newTile(): Tile {
    return { dom: createNewTile(() => onCreate()) };
  }

  async function exportSaved(entry: BackgroundEntry): Promise<void> {
    await exportTheme(entry.theme, await readThemeMedia(entry));
    dialog.say(translate('kivoBg.status.exported'));
  }

  async function remove(ref: BackgroundRef): Promise<void> {
    const isRemoved = await getOrvane()?.kivoThemes?.remove?.(ref.id);
    void refresh();
    if (!isRemoved) throw new ThemeRefusal('not_found');
    if (sameBackgroundRef(readBackgroundRef(), ref)) setBackgroundRef(null);
    dialog.say(translate('kivoBg.status.removed'));
  }

  async function importPackage(): Promise<void> {
    const { theme, media } = await importTheme();
    setBackgroundRef({ kind: 'custom', id: await saveTheme(theme, { media }) });
    dialog.say(translate('kivoBg.status.imported'));
    void refresh();
  }

  return { open, close: dialog.close, isOpen: dialog.isOpen, refresh };
}

function tileInUse(root: HTMLElement): HTMLElement | null {
  return root.querySelector<HTMLElement>('[aria-pressed="true"]');
}

interface Tile {
  dom: HTMLElement;
  thumbnail?: Thumbnail | undefined;
}

function createTileGrid(dom: HTMLElement) {
  let thumbnails: Thumbnail[] = [];
  function stop(): void {
    for (const thumbnail of thumbnails) thumbnail.destroy();
    thumbnails = [];
  }
  return {
    dom,
    stop,
    show(tiles: readonly Tile[]): void {
      stop();
      dom.replaceChildren(...tiles.map((tile) => tile.dom));
      thumbnails = tiles.flatMap(({ thumbnail }) => thumbnail ?? []);
      requestAnimationFrame(() => {
        for (const thumbnail of thumbnails) thumbnail.resize();
      });
    },
  };
}
