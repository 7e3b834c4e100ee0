// A note that is too long to be shown: its beginning as it stands in the file, to read alone.

import { formatBytes } from '#base/common/format-bytes.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import type { NoteStart } from '#contract/channels/vault.ts';
import { notePieces } from '#features/rendering/common/pieces.ts';

/** A single block holds the page for as long as it is laid out. */
const LONGEST_BLOCK = 500_000;
const SHOWN = 100_000;

/** The start of a text in which some block is too long; undefined for others. */
export function startOfLong(text: string): NoteStart | undefined {
  const isLong =
    text.length > LONGEST_BLOCK && notePieces(text).some((piece) => piece.length > LONGEST_BLOCK);
  return isLong ? { text: text.slice(0, SHOWN), size: text.length } : undefined;
}

export function longNote(path: string, { text, size }: NoteStart): HTMLElement {
  const dom = createElement(`<div class="zr-long-start">
    <p data-slot="why"></p>
    <p><button type="button" class="btn-secondary btn-sm"></button></p>
    <pre></pre>
  </div>`);
  const why = translate('notePane.tooLong', { size: formatBytes(size) });
  dom.querySelector('[data-slot="why"]')!.textContent = why;
  dom.querySelector('pre')!.textContent = `${text.slice(0, SHOWN)}…`;
  const button = dom.querySelector('button')!;
  button.textContent = translate('notePane.openElsewhere');
  button.addEventListener('click', async () => {
    try {
      await getOrvane()?.shell?.openFile?.(path);
    } catch (error) {
      eventBus.emit('toast:error', { message: ipcErrorMessage(error) });
    }
  });
  return dom;
}
