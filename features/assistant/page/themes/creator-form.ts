// Every setting of a background. It shows what it is told by `sync`, and tells what the user changes.

import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { MEDIA_TYPES } from '../../common/theme-media.ts';
import { listPresetBackgrounds } from './backgrounds.ts';
import { rangeField, segmentedControl } from './controls.ts';
import {
  BACKGROUND_CHARSETS,
  BACKGROUND_COLOURS,
  BACKGROUND_STYLES,
  charsetIdOf,
  splitCharset,
  THEME_BOUNDS,
} from './theme.ts';
import type { BackgroundTheme, PresetBackgroundId } from './types.ts';

export interface ThemeFormOptions {
  onPreset(id: PresetBackgroundId): void;
  onFile(file: File): void;
  /** Kept as typed. */
  onName(name: string): void;
  /**
   * Carries only the fields that changed, for the receiver to merge into its theme.
   */
  onChange(changes: Partial<BackgroundTheme>): void;
}

const STEP = 0.05;
const asPercent = (value: number) => `${Math.round(value * 100)} %`;
/**
 * Goes through Number to lose trailing zeros: 1.5 shows as ×1.5 rather than ×1.50, and 1 as ×1.
 */
const asFactor = (value: number) => `×${Number(value.toFixed(2))}`;

/**
 * Holds no theme of its own. Changes go out through the callbacks, and the controls take their
 * marks from the theme that comes back through `sync`; without that call a picked style or colour
 * stays unmarked.
 */
export function createThemeForm({ onPreset, onFile, onName, onChange }: ThemeFormOptions) {
  const drop = createDropZone(onFile);

  const presets = listPresetBackgrounds().map(({ ref, theme }) => ({
    value: ref.id as PresetBackgroundId,
    label: theme.name,
  }));
  // Picking the file entry only opens the file dialog. The mark does not move until `sync`, so a
  // cancelled dialog leaves the former source marked.
  const source = choice(
    'source',
    [...presets, { value: 'file', label: translate('kivoBg.creator.file') }],
    (value) => (value === 'file' ? drop.choose() : onPreset(value)),
  );

  const name = createElement(`
    <label class="kbg-field">
      <span class="kbg-field-label" data-i18n="kivoBg.creator.name"></span>
      <input class="kbg-text ctl-field" maxlength="${THEME_BOUNDS.nameMax}" autocomplete="off" spellcheck="false" />
    </label>`);
  const nameInput = name.querySelector('input')!;
  nameInput.addEventListener('input', () => onName(nameInput.value));

  const scale = (field: 'density' | 'contrast' | 'speed', format: (value: number) => string) =>
    rangeField(translate(`kivoBg.creator.${field}`), {
      ...THEME_BOUNDS[field],
      step: STEP,
      format,
      onInput: (value) => onChange({ [field]: value }),
    });
  const density = scale('density', asPercent);
  const contrast = scale('contrast', asFactor);
  const speed = scale('speed', asFactor);

  const charsets = BACKGROUND_CHARSETS.map(({ id, labelKey }) => ({
    value: id,
    label: translate(labelKey),
  }));
  const charset = choice(
    'charset',
    [...charsets, { value: 'custom', label: translate('kivoBg.charset.custom') }],
    (value) => {
      const named = BACKGROUND_CHARSETS.find(({ id }) => id === value);
      if (named) return onChange({ charset: named.chars });
      // Nothing has been typed yet, so no change is reported and no `sync` is due; the mark is set
      // here by hand. The field must be shown before it takes the focus, since a hidden element
      // cannot have it.
      charset.set('custom');
      characters.hidden = false;
      characters.focus();
    },
  );
  const characters = createElement<HTMLInputElement>(
    `<input class="kbg-text kbg-chars ctl-field" maxlength="${THEME_BOUNDS.charsetMax}" autocomplete="off" spellcheck="false"
      data-i18n-placeholder="kivoBg.creator.customChars" data-i18n-aria-label="kivoBg.creator.customChars" />`,
  );
  characters.addEventListener('input', () => {
    const own = ownCharset(characters.value);
    // With nothing usable typed, no change goes out and the theme keeps the characters it had.
    if (own) onChange({ charset: own });
  });

  const style = choice('style', labelled('style', BACKGROUND_STYLES), (value) =>
    onChange({ style: value }),
  );
  const colour = choice('colour', labelled('colour', BACKGROUND_COLOURS), (value) =>
    onChange({ colour: value }),
  );
  const invert = createElement(`
    <div class="kbg-invert">
      <span class="kbg-field-label" data-i18n="kivoBg.creator.invert"></span>
      <button type="button" class="kbg-switch ctl-switch" role="switch" data-i18n-aria-label="kivoBg.creator.invert"></button>
    </div>`);
  const invertSwitch = invert.querySelector('button')!;
  // Reports the opposite of what is shown; the switch itself turns only in `sync`.
  invertSwitch.addEventListener('click', () =>
    onChange({ invert: invertSwitch.ariaChecked !== 'true' }),
  );

  const el = textElement('div', 'kbg-form');
  el.append(
    ...[source.title, source.el, drop.el, name, density.el, contrast.el, speed.el],
    ...[charset.title, charset.el, characters, style.title, style.el, colour.title, colour.el],
    invert,
  );

  return {
    el,
    focus: drop.focus,
    // Can be called in answer to any callback without starting a loop, because setting values from
    // code fires no input events.
    sync(theme: BackgroundTheme): void {
      source.set(theme.source.kind === 'preset' ? theme.source.id : 'file');
      // While the user types a name the field is left alone, or the text and caret could change
      // under their hands.
      if (document.activeElement !== nameInput) nameInput.value = theme.name;
      density.set(theme.density);
      contrast.set(theme.contrast);
      speed.set(theme.speed);
      const charsetId = charsetIdOf(theme.charset) ?? 'custom';
      charset.set(charsetId);
      // Takes off the leading space that `ownCharset` put there, so the user sees only their own
      // characters.
      if (charsetId === 'custom') characters.value = theme.charset.trimStart();
      else if (document.activeElement === characters) charset.focus();
      characters.hidden = charsetId !== 'custom';
      style.set(theme.style);
      colour.set(theme.colour);
      invertSwitch.ariaChecked = String(theme.invert);
    },
  };
}

/** What was typed, behind the space for dark cells; empty when that is all. */
function ownCharset(typed: string): string {
  // Leaves one place for the space in front, so the result stays within the bound. Typing "a b#"
  // gives " ab#": spaces in between are dropped, as the one in front already stands for dark
  // cells.
  const signs = splitCharset(typed.replace(/\p{Cc}/gu, '')).slice(0, THEME_BOUNDS.charsetMax - 1);
  const own = signs.filter((sign) => sign !== ' ').join('');
  return own && ` ${own}`;
}

function labelled<Value extends string>(kind: 'style' | 'colour', values: readonly Value[]) {
  return values.map((value) => ({ value, label: translate(`kivoBg.${kind}.${value}`) }));
}

/** A choice with its title above it. */
function choice<Value extends string>(
  setting: 'source' | 'charset' | 'style' | 'colour',
  options: readonly { value: Value; label: string }[],
  onPick: (value: Value) => void,
) {
  // One text serves both as the visible title and as the name that screen readers give the group.
  const label = translate(`kivoBg.creator.${setting}`);
  return {
    title: textElement('div', 'kbg-field-label', label),
    ...segmentedControl(label, options, onPick),
  };
}

function createDropZone(onFile: (file: File) => void) {
  const el = createElement(`
    <label class="kbg-drop">
      <input type="file" class="kbg-file" accept="${Object.keys(MEDIA_TYPES).join(',')}" />
      <span class="kbg-drop-main" data-i18n="kivoBg.creator.drop"></span>
      <span class="kbg-drop-hint ui-hint" data-i18n="kivoBg.creator.dropHint"></span>
    </label>`);
  const input = el.querySelector('input')!;
  // A choice without any file calls nothing, and of several files only the first counts.
  input.addEventListener('change', () => {
    const [file] = input.files ?? [];
    if (file) onFile(file);
    input.value = ''; // the same file can be chosen again
  });
  el.addEventListener('dragover', (event) => {
    // Without this the browser would refuse the drop.
    event.preventDefault();
    el.classList.add('is-over');
  });
  // This also fires when the pointer passes onto a child of the zone; the next dragover puts the
  // class back.
  el.addEventListener('dragleave', () => el.classList.remove('is-over'));
  el.addEventListener('drop', (event) => {
    // Keeps the browser from opening the file in place of the page.
    event.preventDefault();
    el.classList.remove('is-over');
    // The accept list filters only the dialog, so a dropped file can be of any type when it
    // reaches `onFile`.
    const [file] = event.dataTransfer?.files ?? [];
    if (file) onFile(file);
  });
  return { el, choose: () => input.click(), focus: () => input.focus() };
}
