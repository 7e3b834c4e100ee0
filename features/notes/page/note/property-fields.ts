// The fields in which a property is edited: a list of tags, or one line of text.

import { translate } from '#base/page/i18n.ts';

export interface PropertyFieldOptions {
  property: string;
  start: readonly string[];
  suggestions: readonly string[];
  /** True keeps what was typed. */
  onClose(keeps: boolean): void;
}

export interface PropertyField {
  dom: HTMLElement;
  focus(): void;
  /** Undefined when it is as at the start; empty when nothing is left. */
  value(): string[] | undefined;
}

export function createTagsField(options: PropertyFieldOptions): PropertyField {
  const { property, start, suggestions, onClose } = options;
  let tags = [...start];
  const dom = document.createElement('div');
  dom.className = 'zr-prop-tags';
  const input = createInput(property);
  input.classList.add('zr-prop-input-tag');
  const offered = suggestions.filter((tag) => !tags.includes(tag));
  draw();

  input.addEventListener('keydown', (event) => {
    if (event.isComposing) return;
    if (event.key === 'Enter' || event.key === ',') {
      addTyped();
      draw();
      input.focus();
    } else if (event.key === 'Backspace' && input.value === '') {
      tags.pop();
      draw();
      input.focus();
    } else if (event.key === 'Escape') {
      onClose(false);
    } else {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
  });
  dom.addEventListener('mousedown', (event) => {
    const button = (event.target as Element).closest<HTMLButtonElement>('.zr-prop-chip-x');
    if (!button) return;
    event.preventDefault();
    event.stopPropagation();
    tags = tags.filter((tag) => tag !== button.value);
    draw();
    input.focus();
  });
  dom.addEventListener('focusout', () => {
    // A chip that is drawn anew loses the focus for a moment.
    setTimeout(() => {
      if (dom.isConnected && !dom.contains(document.activeElement)) onClose(true);
    });
  });

  return {
    dom,
    focus: () => input.focus(),
    value() {
      addTyped();
      const isSame = tags.length === start.length && tags.every((tag, at) => tag === start[at]);
      return isSame ? undefined : tags;
    },
  };

  function addTyped(): void {
    const tag = input.value.trim();
    if (tag && !tags.includes(tag)) tags.push(tag);
    input.value = '';
  }

  function draw(): void {
    dom.replaceChildren(...tags.map(chip), input, suggestionList(input, offered));
  }
}

export function createTextField(
  options: PropertyFieldOptions & { isDate?: boolean },
): PropertyField {
  const { property, start, suggestions, onClose, isDate = false } = options;
  const first = start[0] ?? '';
  const before = isDate ? leadingIsoDate(first) : first;
  const input = createInput(property);
  if (isDate) input.type = 'date';
  input.value = before;
  const dom = document.createElement('div');
  dom.className = 'zr-prop-field';
  dom.append(input);
  if (suggestions.length > 0) dom.append(suggestionList(input, suggestions));

  input.addEventListener('keydown', (event) => {
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    onClose(event.key === 'Enter');
  });
  input.addEventListener('blur', () => onClose(true));

  return {
    dom,
    focus() {
      input.focus();
      input.select();
    },
    value() {
      const text = input.value.trim();
      if (text === before.trim()) return undefined;
      return text ? [text] : [];
    },
  };
}

/** The day that a value begins with, as a date field wants it. */
function leadingIsoDate(value: string): string {
  return /^\d{4}-\d{2}-\d{2}/.exec(value)?.[0] ?? '';
}

function createInput(property: string): HTMLInputElement {
  const input = document.createElement('input');
  input.type = 'text';
  input.className = 'zr-prop-input';
  input.ariaLabel = property;
  return input;
}

let lists = 0;

function suggestionList(input: HTMLInputElement, suggestions: readonly string[]): HTMLElement {
  const list = document.createElement('datalist');
  list.id = `zr-prop-dl-${++lists}`;
  input.setAttribute('list', list.id);
  list.append(...suggestions.map((value) => new Option(value, value)));
  return list;
}

function chip(tag: string): HTMLElement {
  const dom = document.createElement('span');
  dom.className = 'zr-prop-chip';
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'zr-prop-chip-x';
  button.value = tag;
  button.textContent = '×';
  button.ariaLabel = translate('editor.property.remove', { tag });
  dom.append(tag, button);
  return dom;
}
