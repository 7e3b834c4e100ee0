// The dialog in which one makes a background of one's own, from a preset or from a film or picture.

import { cutText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import { checkThemeMedia, MEDIA_MAX_BYTES, mediaFileName } from '../../common/theme-media.ts';
import { type BackgroundEntry, presetTheme } from './backgrounds.ts';
import { setBackgroundRef } from './choice.ts';
import { createThemeForm } from './creator-form.ts';
import { createThemePreview } from './creator-preview.ts';
import { createThemeDialog } from './dialog.ts';
import { exportTheme, importTheme, readThemeMedia, saveTheme } from './exchange.ts';
import { accepted, ThemeRefusal } from './failures.ts';
import { THEME_BOUNDS, validateBackgroundTheme } from './theme.ts';
import type { BackgroundTheme } from './types.ts';

export interface ThemeCreatorOptions {
  onSaved?(): void;
}

/** What is being made while the dialog is open. */
interface Draft {
  /** Checked only when it is saved or exported. */
  theme: BackgroundTheme;
  media: Uint8Array | null;
  /** Else the media is kept where it is. */
  hasNewMedia: boolean;
  /** Of the saved background that is being changed. */
  id?: string | undefined;
  preview: ReturnType<typeof createThemePreview>;
  form: ReturnType<typeof createThemeForm>;
}

export function mountThemeCreator({ onSaved }: ThemeCreatorOptions = {}) {
  const dom = createElement(`
    <div class="kbg-root kbg-creator tx-modal-root" role="dialog" aria-modal="true" aria-labelledby="kbg-creator-title">
      <div class="kbg-backdrop tx-backdrop" data-act="close"></div>
      <div class="kbg-panel is-wide tx-modal">
        <header class="kbg-head tx-head">
          <h2 class="kbg-title tx-title" id="kbg-creator-title"></h2>
          <button type="button" class="kbg-close ctl-close" data-act="close" data-i18n-aria-label="common.close">×</button>
        </header>
        <div class="kbg-creator-body"></div>
        <footer class="kbg-foot tx-foot">
          <button type="button" class="kbg-btn btn-ghost" data-act="import" data-i18n="kivoBg.creator.import"></button>
          <button type="button" class="kbg-btn btn-ghost" data-act="export" data-i18n="kivoBg.export"></button>
          <p class="kbg-status tx-status" role="status" aria-live="polite"></p>
          <span class="kbg-spacer"></span>
          <button type="button" class="kbg-btn btn-secondary" data-act="close" data-i18n="kivoBg.creator.cancel"></button>
          <button type="button" class="kbg-btn is-primary btn-primary" data-act="save" data-i18n="kivoBg.creator.save"></button>
        </footer>
      </div>
    </div>`);
  const actions = { import: importPackage, export: exportPackage, save };
  const buttons = Object.entries(actions).map(([name, action]) => {
    const button = dom.querySelector<HTMLButtonElement>(`[data-act="${name}"]`)!;
    button.addEventListener('click', () => void dialog.attempt(action));
    return button;
  });
  const saveButton = buttons.at(-1)!;
  const body = dom.querySelector('.kbg-creator-body')!;
  let draft: Draft | undefined;
  const dialog = createThemeDialog(dom, () => {
    draft?.preview.destroy();
    draft = undefined;
  });

  /** A new background without an entry. */
  function open(entry?: BackgroundEntry): void {
    dialog.close();
    const isChange = entry?.ref.kind === 'custom';
    const theme = entry?.theme ?? { ...presetTheme('orb'), name: defaultName() };
    const preview = createThemePreview();
    const form = createThemeForm({
      onPreset(id) {
        const { source, charset } = presetTheme(id);
        replace({ source, charset }, null);
      },
      onFile: (file) => void dialog.attempt(() => loadFile(file)),
      onName(name) {
        if (draft) draft.theme = { ...draft.theme, name };
      },
      onChange(changes) {
        if (!draft) return;
        draft.theme = { ...draft.theme, ...changes };
        preview.show(draft.theme);
        form.sync(draft.theme);
      },
    });
    draft = { theme, media: null, hasNewMedia: false, preview, form };
    if (isChange) draft.id = entry.ref.id;

    dom.querySelector('h2')!.textContent = translate(
      entry ? 'kivoBg.creator.editTitle' : 'kivoBg.creator.title',
    );
    body.replaceChildren(preview.el, form.el);
    dialog.show();
    const hasStore = Boolean(getOrvane()?.kivoThemes);
    for (const button of buttons) button.disabled = !hasStore;
    if (!hasStore) dialog.say(translate('kivoBg.creator.noBridge'), 'error');
    preview.load(theme, null);
    form.sync(theme);
    form.focus();
    if (isChange) void loadSavedMedia(draft, entry);
  }

  /** Another source, and with it other media or none. */
  function replace(changes: Partial<BackgroundTheme>, media: Uint8Array | null): void {
    if (!draft) return;
    draft.theme = { ...draft.theme, ...changes };
    draft.media = media;
    draft.hasNewMedia = media !== null;
    draft.preview.load(draft.theme, media);
    draft.form.sync(draft.theme);
  }

  async function loadSavedMedia(opened: Draft, entry: BackgroundEntry): Promise<void> {
    const media = await readThemeMedia(entry);
    if (!media || draft !== opened || opened.theme.source !== entry.theme.source) return;
    opened.media = media;
    opened.preview.load(opened.theme, media);
  }

  async function loadFile(file: File): Promise<void> {
    if (file.size > MEDIA_MAX_BYTES) throw new ThemeRefusal('media_too_big');
    const opened = draft;
    const bytes = new Uint8Array(await file.arrayBuffer());
    if (!opened || draft !== opened) return;
    const { mime } = accepted(checkThemeMedia(bytes));
    const { theme } = opened;
    const changes: Partial<BackgroundTheme> = {
      source: { kind: 'media', file: mediaFileName(mime)!, mime },
    };
    if (theme.source.kind === 'preset') {
      changes.colour = 'source';
      if (theme.name === defaultName()) changes.name = nameOfFile(file) || theme.name;
    }
    replace(changes, bytes);
    dialog.say(translate('kivoBg.status.loaded'));
  }

  async function save(): Promise<void> {
    const opened = draft;
    if (!opened) return;
    saveButton.disabled = true;
    try {
      const { id, media, hasNewMedia } = opened;
      const theme = checkedTheme(opened);
      const savedId = await saveTheme(theme, { id, media: hasNewMedia ? media : null });
      // Whoever shows this background already has to look at it again.
      setBackgroundRef(null);
      setBackgroundRef({ kind: 'custom', id: savedId });
      onSaved?.();
      if (draft === opened) dialog.close();
    } finally {
      saveButton.disabled = false;
    }
  }

  async function exportPackage(): Promise<void> {
    if (!draft) return;
    await exportTheme(checkedTheme(draft), draft.media);
    dialog.say(translate('kivoBg.status.exported'));
  }

  async function importPackage(): Promise<void> {
    const opened = draft;
    const { theme, media } = await importTheme();
    if (!opened || draft !== opened) return;
    opened.id = undefined; // a background of its own, whatever was being changed
    replace(theme, media);
    dialog.say(translate('kivoBg.status.loaded'));
  }

  return { open, close: dialog.close, isOpen: dialog.isOpen };
}

function checkedTheme({ theme }: Draft): BackgroundTheme {
  const name = theme.name.trim() || defaultName();
  return accepted(validateBackgroundTheme({ ...theme, name })).theme;
}

function defaultName(): string {
  return translate('kivoBg.creator.defaultName');
}

function nameOfFile({ name }: File): string {
  return cutText(name.replace(/\.[^.]*$/, ''), THEME_BOUNDS.nameMax);
}
