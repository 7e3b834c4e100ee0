// Turns the rows of a note's properties into fields where they stand: tags, names and dates. Leaving
// a field writes its one property.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { normalizeAliases, type PropertyPatch } from '#vault/common/header/properties.ts';
import { createTagsField, createTextField, type PropertyField } from './property-fields.ts';

export interface PropertyEditorsOptions {
  /** The properties block, as it was rendered. */
  root: HTMLElement;
  /** Every value that the header has under a key as written there: rows may show fewer. */
  values(key: string): readonly string[];
  suggest(property: string): readonly string[];
  /** Writes the patch; gives every property that changed with it. */
  commit(patch: PropertyPatch): Promise<PropertyPatch>;
  onError?(message: string): void;
  /** No field is open any more. */
  onClosed?(): void;
}

/** The row that is being edited, and what it showed before. */
interface OpenRow {
  row: HTMLElement;
  before: Node[];
  field: PropertyField;
}

const EDITABLE = ['text', 'tags', 'combo', 'date'].map((kind) => `[data-prop-widget="${kind}"]`);
const ROW = `.zr-prop-row:is(${EDITABLE.join()})`;

export function attachPropertyEditors(options: PropertyEditorsOptions) {
  const { root, values, suggest, commit, onError, onClosed } = options;
  const listening = new AbortController();
  let open: OpenRow | undefined;

  for (const row of root.querySelectorAll<HTMLElement>(ROW)) {
    row.tabIndex = 0;
    row.setAttribute('role', 'button');
  }
  root.addEventListener('click', onClick, { signal: listening.signal });
  root.addEventListener('keydown', onKey, { signal: listening.signal });
  window.addEventListener('beforeunload', () => close(true), { signal: listening.signal });

  return {
    isOpen: () => open !== undefined,
    /** What was typed in an open field is written all the same. */
    destroy(): void {
      close(true);
      listening.abort();
    },
  };

  function onClick(event: MouseEvent): void {
    const target = event.target as Element;
    const row = target.closest<HTMLElement>(ROW);
    if (!row || target.closest('.zr-prop-input, .zr-prop-chip, a')) return;
    event.preventDefault();
    event.stopPropagation();
    edit(row);
  }

  function onKey(event: KeyboardEvent): void {
    const row = event.target as HTMLElement;
    if ((event.key !== 'Enter' && event.key !== ' ') || !row.matches(ROW) || open?.row === row)
      return;
    event.preventDefault();
    edit(row);
  }

  function edit(row: HTMLElement): void {
    if (open?.row === row) return;
    close(true);
    const property = row.dataset.propNative ?? '';
    const start = values(row.dataset.propKey ?? '');
    const fieldOptions = { property, start, suggestions: suggest(property), onClose: close };
    const widget = row.dataset.propWidget;
    const field =
      widget === 'tags'
        ? createTagsField(fieldOptions)
        : createTextField({ ...fieldOptions, isDate: widget === 'date' });
    const holder = valueHolder(row);
    open = { row, field, before: [...holder.childNodes] };
    row.dataset.propEditing = '1';
    holder.replaceChildren(field.dom);
    field.focus();
  }

  /** Leaving a field keeps what it holds; Escape does not. */
  function close(keeps: boolean): void {
    if (!open) return;
    const { row, before, field } = open;
    open = undefined;
    delete row.dataset.propEditing;
    const hadFocus = field.dom.contains(document.activeElement);
    valueHolder(row).replaceChildren(...before);
    if (hadFocus) row.focus({ preventScroll: true });
    const next = keeps ? field.value() : undefined;
    if (next === undefined) {
      onClosed?.();
    } else if (next.length === 0) {
      const key = row.dataset.propNative;
      onError?.(translate('editor.property.cannotClear', { key }));
      onClosed?.();
    } else {
      void write(row, before, next);
    }
  }

  async function write(row: HTMLElement, before: Node[], next: readonly string[]): Promise<void> {
    const property = row.dataset.propNative ?? '';
    const wasEmpty = row.dataset.propEmpty;
    showValues(row, next);
    row.dataset.propSaving = '1';
    try {
      const applied = await commit({ [property]: property === 'tags' ? [...next] : next[0] });
      for (const [key, value] of Object.entries(applied)) {
        const other = root.querySelector<HTMLElement>(`[data-prop-native="${key}"]`);
        if (key === property || !other || other.dataset.propEditing) continue;
        showValues(other, [value ?? []].flat());
      }
    } catch (error) {
      if (wasEmpty) row.dataset.propEmpty = wasEmpty;
      valueHolder(row).replaceChildren(...before);
      onError?.(ipcErrorMessage(error));
    } finally {
      delete row.dataset.propSaving;
      if (!open) onClosed?.();
    }
  }
}

function valueHolder(row: HTMLElement): HTMLElement {
  return row.querySelector<HTMLElement>('.zr-prop-val') ?? row;
}

function showValues(row: HTMLElement, values: readonly string[]): void {
  const isTags = normalizeAliases(row.dataset.propKey) === 'tags';
  if (values.length === 0) row.dataset.propEmpty = '1';
  else delete row.dataset.propEmpty;
  const shown = values.length === 0 ? ['—'] : values;
  const kind = values.length === 0 ? 'empty' : isTags ? 'pill' : 'text';
  valueHolder(row).replaceChildren(
    ...shown.map((value) => {
      const element = document.createElement('span');
      element.className = `zr-prop-${kind}`;
      element.textContent = value;
      return element;
    }),
  );
}
