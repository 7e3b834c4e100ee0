// What the mouse does in the text besides placing the cursor: it ticks tasks and opens links.

import { EditorView } from '@codemirror/view';
import { linkResolverFacet } from './state.ts';
import { enclosing } from './syntax.ts';

export const liveClickHandlers = EditorView.domEventHandlers({
  mousedown(event, view) {
    const target = event.target as Element;
    const box = target.closest<HTMLElement>('.cm-lp-task');
    if (box && event.button === 0) {
      const position = Number.parseFloat(box.dataset.taskPos ?? '');
      return Number.isFinite(position) && toggleTask(event, view, position, 'input.toggle');
    }
    if (!event.metaKey && !event.ctrlKey) return false;
    const note = target.closest<HTMLElement>('.cm-lp-wiki')?.dataset.wiki;
    const { openLink } = view.state.facet(linkResolverFacet);
    if (note === undefined || !openLink) return false;
    event.preventDefault();
    openLink(note);
    return true;
  },
});

export const sourceTaskClick = EditorView.domEventHandlers({
  mousedown(event, view) {
    const box = event.target as HTMLElement;
    const position = Number.parseInt(box.dataset.taskPos ?? '', 10);
    if (!box.classList.contains('cm-md-task') || Number.isNaN(position)) return false;
    return toggleTask(event, view, position);
  },
});

/** With Cmd or Ctrl held, a link opens in the browser. */
export const modClickOpensLink = EditorView.domEventHandlers({
  mousedown(event, view) {
    if (!event.metaKey && !event.ctrlKey) return false;
    const position = view.posAtCoords({ x: event.clientX, y: event.clientY });
    if (position === null) return false;
    const link = enclosing(view.state, position, ['Link', 'Autolink']);
    const url = link?.getChild('URL');
    if (!url) return false;
    event.preventDefault();
    // The shell hands it to the browser, and refuses what is no web address.
    window.open(view.state.sliceDoc(url.from, url.to), '_blank', 'noopener,noreferrer');
    return true;
  },
});

/** `position` is that of the opening bracket. */
function toggleTask(event: Event, view: EditorView, position: number, userEvent?: string): true {
  const from = position + 1;
  const insert = view.state.sliceDoc(from, from + 1) === ' ' ? 'x' : ' ';
  event.preventDefault();
  view.dispatch({
    changes: { from, to: from + 1, insert },
    ...(userEvent === undefined ? {} : { userEvent }),
  });
  return true;
}
