// What stands in an opened row: fields for keys, consents, and lines with a button.

import { escapeHtml } from '#base/common/escape-html.ts';
import { SECRET_PRESENT } from '#base/common/storage/secrets.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { textBesideMarker } from '../../../common/key-marker.ts';

interface FieldOptions {
  label: string;
  /** Names the field in the page: an attribute and its value. */
  marker: readonly [name: string, value?: string];
  isSecret?: boolean;
  /** What is stored. Of a secret, only the marker shows. */
  read(): string;
  /** Without it, somebody else takes what was typed. */
  keep?(value: string): Promise<boolean>;
}

export function createCredentialField({ label, marker, isSecret, read, keep }: FieldOptions) {
  const dom = document.createElement('input');
  Object.assign(dom, {
    className: 'ctl-field',
    type: isSecret ? 'password' : 'text',
    placeholder: label,
    ariaLabel: label,
    autocomplete: 'off',
    spellcheck: false,
  });
  dom.setAttribute(marker[0], marker[1] ?? '');
  let shown = '';
  let holdsMarker = false;
  let saving: Promise<unknown> = Promise.resolve();
  const show = () => {
    shown = dom.value = read();
    holdsMarker = shown === SECRET_PRESENT;
  };
  show();

  /** A refused value stays in the field: leaving it tries once more. */
  async function commit(): Promise<void> {
    const value = dom.value.trim();
    if (value !== shown && (await keep?.(value)) && dom.value.trim() === value) show();
  }

  dom.addEventListener('focus', () => {
    if (holdsMarker) dom.select();
  });
  dom.addEventListener('input', () => {
    if (holdsMarker) dom.value = textBesideMarker(dom.value);
    holdsMarker = false;
  });
  // After a marker was taken out, the browser may see no change.
  dom.addEventListener('blur', () => {
    saving = saving.then(commit);
  });
  dom.addEventListener('change', () => {
    saving = saving.then(commit);
  });
  return {
    dom,
    value: () => dom.value.trim(),
    /** Resolves when what was typed is stored, or was refused. */
    saved: () => saving,
    /** Leaves alone what somebody is typing. */
    update(): void {
      if (dom !== document.activeElement && dom.value.trim() === shown) show();
    },
    show,
  };
}

interface ConsentOptions {
  flag: string;
  label: string;
  hint?: string;
  read(): boolean;
  keep(isGiven: boolean): Promise<boolean>;
}

export function createConsent({ flag, label, hint, read, keep }: ConsentOptions) {
  const dom = createElement(`
    <label class="conn-check">
      <input type="checkbox" data-conn-flag="${flag}">
      <span>${escapeHtml(label)}</span>
      ${hint ? `<small>${escapeHtml(hint)}</small>` : ''}
    </label>`);
  const input = dom.querySelector('input')!;
  let saving = 0;
  /** Leaves alone what is being saved: settings that change meanwhile do not know of it yet. */
  const update = () => {
    if (saving === 0) input.checked = read();
  };
  update();
  input.addEventListener('change', async () => {
    saving++;
    await keep(input.checked).finally(() => saving--);
    update();
  });
  return { dom, input, update };
}

/** A button, and beside it what came of it. */
export function createActionLine(name: string, label = '') {
  const dom = document.createElement('div');
  dom.className = 'conn-line';
  const button = document.createElement('button');
  Object.assign(button, { type: 'button', className: 'btn-secondary', textContent: label });
  const result = textElement('span', 'conn-result');
  result.role = 'status';
  result.setAttribute(`data-conn-${name}-status`, '');
  dom.append(button, result);
  return { dom, button, result };
}

export function bodyNote(text: string, link?: { label: string; url: string }): HTMLElement {
  const dom = textElement('p', 'conn-note', text);
  if (link) {
    const { label, url } = link;
    const way = createElement(
      `<a href="${url}" target="_blank" rel="noopener noreferrer">${escapeHtml(label)}</a>`,
    );
    dom.append(' ', way);
  }
  return dom;
}
