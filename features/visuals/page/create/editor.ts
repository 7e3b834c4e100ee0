// A drawing as text, for those who want to change its words themselves.

import './editor.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { createDelay } from '#base/page/delay.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { checkEditedSpec, type EditCheck } from '../../common/edit-check.ts';
import type { VisualSpec } from '../../common/spec/format.ts';
import { buttonMarkup, createSheetPanel } from '../panel.ts';
import { renderPreviewImage } from '../show/images.ts';

export interface SpecEditorOptions {
  sheet: HTMLElement;
  restoreFocus(): void;
  /** Answers what went wrong, as a code of `visuals.error.`. */
  save(path: string, spec: VisualSpec, before: string): Promise<string | undefined>;
}

export interface SpecEditorRequest {
  path: string;
  /** The drawing as its note has it. */
  json: string;
  spec: VisualSpec;
  /** What it was drawn from; undefined when that cannot be read. */
  source: string | undefined;
}

const REST_MS = 250;

/** What was typed when another note took the pane. */
const unfinished = new Map<string, { json: string; text: string }>();

export function createVisualSpecEditor(options: SpecEditorOptions) {
  const panel = createSheetPanel({
    sheet: options.sheet,
    restoreFocus: options.restoreFocus,
    className: 'zv-editor',
    onClose: discard,
    keepsOpen: () => isDirty() || isSaving,
    titleKey: 'visuals.editor.title',
    content: `<p class="zv-editor__hint" data-i18n="visuals.editor.hint"></p>
      <div class="zv-editor__body">
        <textarea class="zv-editor__json ctl-field" spellcheck="false" autocapitalize="off" data-i18n-aria-label="visuals.editor.json"></textarea>
        <div class="zv-editor__view">
          <img class="zv-editor__preview" data-i18n-aria-label="visuals.editor.preview" alt="" hidden>
          <span class="zv-editor__preview-empty" data-i18n="visuals.editor.previewEmpty"></span>
        </div>
      </div>
      <ul class="zv-editor__issues" data-i18n-aria-label="visuals.editor.issues" hidden></ul>`,
    buttons: `${buttonMarkup('btn-ghost zv-cancel', 'common.cancel')}
      <span class="zv-status" role="status" aria-live="polite" hidden></span>
      ${buttonMarkup('btn-primary zv-save', 'visuals.editor.save')}`,
  });
  const { find } = panel;
  const field = find<HTMLTextAreaElement>('.zv-editor__json');
  const picture = find<HTMLImageElement>('.zv-editor__preview');
  const [cancel, saveButton] = [
    find<HTMLButtonElement>('.zv-cancel'),
    find<HTMLButtonElement>('.zv-save'),
  ];
  let request: SpecEditorRequest | undefined;
  let check: EditCheck = { findings: [] };
  let isChecked = false;
  let isSaving = false;
  let turn = 0;
  const rest = createDelay(REST_MS, look);

  field.addEventListener('input', () => {
    isChecked = false;
    rest.start();
    refreshButtons();
  });
  saveButton.addEventListener('click', () => void save());

  return {
    isOpen: panel.isOpen,
    isDirty,
    open(next: SpecEditorRequest): void {
      request = next;
      const kept = unfinished.get(next.path);
      field.value = kept?.json === next.json ? kept.text : next.json;
      picture.hidden = true;
      find('.zv-editor__preview-empty').hidden = false;
      panel.show();
      look();
      field.setSelectionRange(0, 0);
      field.scrollTop = 0;
      field.focus();
    },
    /** Another note takes the pane: what was typed waits for the next time. */
    leave(): void {
      if (request && isDirty()) {
        unfinished.set(request.path, { json: request.json, text: field.value });
      }
      close();
    },
    destroy(): void {
      this.leave();
      panel.destroy();
    },
  };

  function isDirty(): boolean {
    return request !== undefined && field.value !== request.json.replace(/\r\n?/g, '\n');
  }

  function discard(): void {
    if (request) unfinished.delete(request.path);
    close();
  }

  function close(): void {
    if (!panel.isOpen()) return;
    turn++;
    rest.stop();
    request = undefined;
    isSaving = false;
    panel.hide();
    field.value = '';
  }

  function look(): void {
    if (!request) return;
    rest.stop();
    check = checkEditedSpec(field.value, request.spec, request.source);
    isChecked = true;
    if (check.spec && !hasErrors()) preview(check.spec);
    picture.classList.toggle('is-stale', !check.spec || hasErrors());
    const { findings } = check;
    const list = find('.zv-editor__issues');
    list.hidden = findings.length === 0;
    list.replaceChildren(
      ...findings.map(({ key, severity, code = '', path }) => {
        const level = `visuals.editor.${severity === 'error' ? 'blocking' : 'warning'}`;
        return createElement(`<li class="zv-editor__issue" data-severity="${severity}" data-code="${code}">
          <span class="zv-editor__issue-level" data-i18n="${level}"></span>
          <span class="zv-editor__issue-text" data-i18n="${key}"></span>
          ${path ? `<code class="zv-editor__issue-path">${escapeHtml(path)}</code>` : ''}
        </li>`);
      }),
    );
    say(findings.length === 0 && isDirty() ? 'visuals.editor.valid' : undefined);
    refreshButtons();
  }

  function preview(spec: VisualSpec): void {
    try {
      const { url, width, height, alt } = renderPreviewImage(spec);
      picture.src = url;
      [picture.width, picture.height, picture.alt] = [Math.round(width), Math.round(height), alt];
      picture.hidden = false;
      find('.zv-editor__preview-empty').hidden = true;
    } catch (error) {
      console.warn('[visuals] aperçu refusé', error);
      check.findings.push({ key: 'visuals.error.renderFailed', severity: 'error' });
    }
  }

  function hasErrors(): boolean {
    return check.findings.some(({ severity }) => severity === 'error');
  }

  function say(key: string | undefined): void {
    const status = find('.zv-status');
    status.hidden = key === undefined;
    status.dataset.i18n = key ?? '';
    status.textContent = key === undefined ? '' : translate(key);
  }

  function refreshButtons(): void {
    const canSave = isChecked && check.spec !== undefined && !hasErrors() && isDirty();
    saveButton.disabled = isSaving || !canSave;
    cancel.disabled = isSaving;
  }

  async function save(): Promise<void> {
    if (!isChecked) look();
    const { spec } = check;
    if (!request || !spec || hasErrors() || isSaving || !isDirty()) return;
    const mine = turn;
    isSaving = true;
    refreshButtons();
    const error = await options.save(request.path, spec, request.json).catch((failure) => {
      console.warn('[visuals] enregistrement en échec', failure);
      return 'unknown';
    });
    if (mine !== turn) return;
    isSaving = false;
    if (error === undefined) discard();
    else {
      say(`visuals.error.${error}`);
      refreshButtons();
    }
  }
}
