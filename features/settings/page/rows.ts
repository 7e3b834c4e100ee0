// The rows of the settings: a name, perhaps a hint, and one control.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';

/** `hint` is a key of the texts. */
export function settingRow(label: string, control: HTMLElement, hint?: string): HTMLElement {
  const row = document.createElement('div');
  row.className = 'set-beh-row';
  const explanation = hint ? `<p class="ui-hint">${escapeHtml(translate(hint))}</p>` : '';
  row.innerHTML = `<div><b>${escapeHtml(label)}</b>${explanation}</div>`;
  const field = control.querySelector('input') ?? control;
  if (!field.ariaLabel) field.ariaLabel = label;
  row.append(control);
  return row;
}

export function choice<Value extends string>(
  options: readonly (readonly [value: Value, label: string])[],
  current: string,
  onChange: (value: Value) => void,
): HTMLElement {
  const list = document.createElement('select');
  list.className = 'ctl-field';
  for (const [value, label] of options) list.append(new Option(label, value));
  list.value = current;
  list.addEventListener('change', () => onChange(list.value as Value));
  return list;
}

export function toggle(isOn: boolean, onChange: (isOn: boolean) => void): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'ctl-switch';
  button.role = 'switch';
  button.ariaChecked = String(isOn);
  button.addEventListener('click', () => {
    const next = button.ariaChecked !== 'true';
    button.ariaChecked = String(next);
    onChange(next);
  });
  return button;
}

/** Buttons of which one is pressed. */
export function pick<Value extends string>(
  className: string,
  options: readonly { value: Value; label: string; html?: string; style?: string }[],
  current: string,
  onPick: (value: Value) => void,
): HTMLElement {
  const group = document.createElement('div');
  group.className = className;
  group.role = 'group';
  const buttons = options.map(({ value, label, html, style = '' }) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.style.cssText = style;
    if (className === 'ctl-seg') button.className = 'ctl-seg-b';
    if (html === undefined) button.textContent = label;
    else {
      button.innerHTML = html;
      button.title = label;
    }
    button.addEventListener('click', () => {
      press(value);
      onPick(value);
    });
    return { value, button };
  });
  const press = (pressed: string) => {
    for (const { value, button } of buttons) button.ariaPressed = String(value === pressed);
  };
  press(current);
  group.append(...buttons.map(({ button }) => button));
  return group;
}

export interface Scale {
  min: number;
  max: number;
  step: number;
  value: number;
  unit?: string;
}

/** A scale with its value beside it. `onChange` hears where it was left, not each place on the way. */
export function slider(
  { min, max, step, value, unit = '' }: Scale,
  onChange: (value: number) => void,
) {
  const dom = document.createElement('span');
  dom.className = 'set-scale';
  const places = step === 1 ? 0 : step === 0.1 ? 1 : 2;
  const output = document.createElement('output');
  const input = document.createElement('input');
  Object.assign(input, { type: 'range', min, max, step, value });
  const show = (shown: number) => {
    output.textContent = `${decimal(shown, places)}${unit}`;
  };
  show(value); // which may lie between two steps
  input.addEventListener('input', () => show(input.valueAsNumber));
  input.addEventListener('change', () => onChange(input.valueAsNumber));
  dom.append(output, input);
  return dom;
}

export function colorField(value: string, onChange: (value: string) => void): HTMLElement {
  const input = document.createElement('input');
  Object.assign(input, { type: 'color', className: 'set-color', value });
  input.addEventListener('change', () => onChange(input.value));
  return input;
}

/** With that many places, as the language writes it. */
export function decimal(value: number, places: number): string {
  const digits = { minimumFractionDigits: places, maximumFractionDigits: places };
  return value.toLocaleString(currentLocale(), digits);
}
