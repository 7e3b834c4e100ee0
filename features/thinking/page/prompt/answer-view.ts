// An answer in Markdown while it streams in: however many words come, one picture shows them.

import { redrawMarkup } from '#base/ui/redraw.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { enhanceRenderedNote } from '#features/rendering/page/enhance.ts';
import { makeWikilinksReachable } from '#features/rendering/page/read-mode.ts';

export type AnswerView = ReturnType<typeof createAnswerView>;

export function createAnswerView(
  element: HTMLElement,
  { openLink }: { openLink(target: string): void },
) {
  let frame = 0;
  let latest = '';

  for (const kind of ['click', 'keydown'] as const) {
    element.addEventListener(kind, (event) => {
      if (event instanceof KeyboardEvent && event.key !== 'Enter') return;
      const link = (event.target as Element).closest<HTMLElement>('a.zr-wiki[data-target]');
      if (!link) return;
      event.preventDefault();
      openLink(link.dataset.target!);
    });
  }

  function write(text: string): void {
    cancelAnimationFrame(frame);
    frame = 0;
    latest = text;
    redrawMarkup(element, renderMarkdown(text));
  }

  return {
    write,
    /** All that came so far; what is new stays in view. */
    stream(text: string): void {
      latest = text;
      frame ||= requestAnimationFrame(() => {
        write(latest);
        element.lastElementChild?.scrollIntoView({ block: 'nearest' });
      });
    },
    /** Nothing more comes. */
    finish(text: string): void {
      write(text);
      enhanceRenderedNote(element, { animate: false });
      makeWikilinksReachable(element);
    },
  };
}
