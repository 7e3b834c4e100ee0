// The caret: it stays clear of the lower edge of the page, and blinks while the hands rest.

import { Transaction } from '@codemirror/state';
import { EditorView, ViewPlugin } from '@codemirror/view';
import { scrollerAround } from './reveal.ts';

export const caretKeepInView = EditorView.updateListener.of((update) => {
  const { view, selectionSet, docChanged, transactions } = update;
  const isUsers = transactions.some((change) => change.annotation(Transaction.userEvent));
  if (!view.hasFocus || !isUsers || !(selectionSet || docChanged)) return;
  view.requestMeasure({
    key: 'caret in view',
    read: () => {
      const scroller = scrollerAround(view.scrollDOM);
      const caret = view.coordsAtPos(view.state.selection.main.head);
      if (!scroller || !caret) return undefined;
      const margin = Math.round(Math.min(280, Math.max(60, 0.25 * scroller.clientHeight)));
      const edge = scroller.getBoundingClientRect().bottom - margin;
      return { scroller, overflow: caret.bottom - edge };
    },
    write: (place) => {
      if (place && place.overflow > 1) place.scroller.scrollTop += place.overflow;
    },
  });
});

/** Milliseconds after a key. */
const REST = 500;

/** Starting to blink anew at each key would cost another frame each time. */
export const restingCaret = ViewPlugin.define(({ scrollDOM }) => {
  const rest = () => scrollDOM.classList.add('cm-resting');
  let timer = setTimeout(rest, REST);
  return {
    update({ docChanged, selectionSet }) {
      if (!docChanged && !selectionSet) return;
      scrollDOM.classList.remove('cm-resting');
      clearTimeout(timer);
      timer = setTimeout(rest, REST);
    },
    destroy: () => clearTimeout(timer),
  };
});
