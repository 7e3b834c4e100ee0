// What one sets a background with: a choice among few, and a scale that shows its value.

import { createElement, textElement } from '#base/ui/markup.ts';
import { stepFocus } from '#base/ui/step-focus.ts';

/** `onPick` alone decides what is marked: it calls `set`. */
export function segmentedControl<Value extends string>(
  label: string,
  options: readonly { value: Value; label: string }[],
  onPick: (value: Value) => void,
) {
  const el = createElement('<div class="kbg-seg ctl-seg" role="radiogroup"></div>');
  el.ariaLabel = label;
  const buttons = new Map(
    options.map((option) => {
      const button = textElement('button', 'kbg-seg-btn ctl-seg-b', option.label);
      // No button can be reached with Tab until `set` has marked one.
      Object.assign(button, { type: 'button', role: 'radio', tabIndex: -1, ariaChecked: 'false' });
      button.addEventListener('click', () => onPick(option.value));
      return [option.value, button as HTMLButtonElement];
    }),
  );
  el.append(...buttons.values());
  el.addEventListener('keydown', (event) => {
    if (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft') return;
    event.preventDefault();
    // Arrows pass over disabled buttons. Focus moves first, and the click then goes to whatever
    // has it, so an arrow picks just as the mouse does.
    const enabled = [...buttons.values()].filter(({ disabled }) => !disabled);
    stepFocus(enabled, event.key === 'ArrowRight' ? 1 : -1);
    (document.activeElement as HTMLElement).click();
  });

  return {
    el,
    set(value: Value): void {
      // Only the marked button stays in the Tab order, so the group is a single stop. A value that
      // is not among the options leaves nothing marked.
      for (const [own, button] of buttons) {
        button.ariaChecked = String(own === value);
        button.tabIndex = own === value ? 0 : -1;
      }
    },
    /** On what is marked. */
    focus(): void {
      el.querySelector<HTMLElement>('[aria-checked="true"]')?.focus();
    },
    disable(value: Value, isDisabled: boolean): void {
      buttons.get(value)!.disabled = isDisabled;
    },
  };
}

export interface RangeFieldOptions {
  min: number;
  max: number;
  step: number;
  format(value: number): string;
  onInput(value: number): void;
}

/**
 * `set` moves the slider without calling `onInput`, because assigning a value in code fires no
 * input event. Only the user's own moves are reported.
 */
export function rangeField(label: string, options: RangeFieldOptions) {
  const { min, max, step, format, onInput } = options;
  const el = createElement(`
    <label class="kbg-field">
      <span class="kbg-field-top"><span class="kbg-field-label"></span> <output class="kbg-field-value"></output></span>
      <input type="range" class="kbg-range" min="${min}" max="${max}" step="${step}" />
    </label>`);
  const output = el.querySelector('output')!;
  const input = el.querySelector('input')!;
  el.querySelector('.kbg-field-label')!.textContent = label;
  // Reads the value back from the slider, which fits it to its bounds and step: with a min of 0
  // and a step of 0.05, setting 0.52 shows 0.5.
  const show = () => {
    output.textContent = format(input.valueAsNumber);
  };
  input.addEventListener('input', () => {
    show();
    onInput(input.valueAsNumber);
  });

  return {
    el,
    set(value: number): void {
      input.valueAsNumber = value;
      show();
    },
  };
}
