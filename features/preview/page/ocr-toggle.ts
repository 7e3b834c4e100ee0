// The button in the preview's head that shows the text of a page beside its picture.

import { iconHtml } from '#base/common/icons.ts';
import { messageOf } from '#base/common/message-of.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import type { PreviewContext } from './context.ts';
import { createOcrReview, type OcrReview, type PageImage } from './ocr-review.ts';
import { textNoteOf } from './text-note.ts';

export interface OcrToggleOptions {
  total(): number;
  current(): number;
  /** Make way for the text. */
  hidden: readonly HTMLElement[];
  loadImage(page: number): Promise<PageImage | null>;
  /** With the page that was shown last. */
  onLeave?(page: number): void;
}

/** Does nothing for files whose pages nobody can read. */
export function attachOcrToggle(
  stage: HTMLElement,
  context: PreviewContext,
  { total, current, hidden, loadImage, onLeave }: OcrToggleOptions,
): void {
  const { pageText, keepNote } = context;
  if (!pageText) return;
  let review: OcrReview | undefined;

  function leave(): void {
    const page = review!.current();
    review!.dispose();
    review!.el.remove();
    review = undefined;
    for (const element of hidden) element.hidden = false;
    onLeave?.(page);
  }

  /** A page that cannot be read ends it: half a document would pass for the whole. */
  async function makeNote(tellPage: (page: number) => void): Promise<void> {
    try {
      const note = await textNoteOf(context.path, total(), pageText!, tellPage);
      if (!context.alive()) return; // the file was left meanwhile
      if (note) await keepNote!(note);
      else eventBus.emit('toast:error', { message: translate('ocr.review.nothing') });
    } catch (error) {
      eventBus.emit('toast:error', { message: messageOf(error) });
    }
  }

  function open(): void {
    for (const element of hidden) element.hidden = true;
    review = createOcrReview({
      total: total(),
      startPage: current(),
      loadImage,
      loadText: pageText!,
      ...(keepNote && { makeNote }),
    });
    stage.append(review.el);
  }

  context.setExtraAction({
    label: translate('ocr.preview.toggle'),
    icon: iconHtml('columns'),
    pressed: () => review !== undefined,
    run(): void {
      if (review) leave();
      else open();
      context.syncExtraAction();
    },
  });
  context.onDispose(() => review?.dispose());
}
