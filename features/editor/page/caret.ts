// The caret: it is there with the keyboard, stays clear of the lower edge of the page and where it is when
// the text around it moves, and blinks while the hands rest.

import { Transaction } from '@codemirror/state';
import { EditorView, ViewPlugin } from '@codemirror/view';
import { createDelay } from '#base/page/delay.ts';
import { scrollerAround } from './reveal.ts';

/**
 * Whoever comes back from a dialog or the command bar writes on at once. The editor places its caret a
 * moment after the focus, and in a busy window the letters until then would be lost.
 */
export const caretWithFocus = EditorView.domEventObservers({
  focus: (_event, view) => view.focus(),
});

export const caretKeepInView = EditorView.updateListener.of((update) => {
  const { view, selectionSet, docChanged, transactions } = update;
  // What is clicked stays under the pointer: a second click is meant for the same word.
  const isUsers = transactions.some(
    (change) => change.annotation(Transaction.userEvent) && !change.isUserEvent('select.pointer'),
  );
  if (!view.hasFocus || !isUsers || !(selectionSet || docChanged)) return;
  view.requestMeasure({
    key: 'caret in view',
    read: () => {
      const scroller = scrollerAround(view.scrollDOM);
      const caret = view.coordsAtPos(view.state.selection.main.head);
      if (!scroller || !caret) return undefined;
      const margin = Math.round(Math.min(280, Math.max(60, 0.25 * scroller.clientHeight)));
      const edge = scroller.getBoundingClientRect().bottom - margin;
      // At the end of a note there is nothing left to scroll: trying it would cost another layout.
      const { scrollHeight, clientHeight, scrollTop } = scroller;
      const room = scrollHeight - clientHeight - scrollTop;
      return { scroller, overflow: Math.min(caret.bottom - edge, room) };
    },
    write: (place) => {
      if (place && place.overflow > 1) place.scroller.scrollTop += place.overflow;
    },
  });
});

/** An image that appears above the line in which one writes leaves that line under the eye. */
export const steadyCaret = ViewPlugin.define((view) => {
  let top: number | undefined;
  /** By the user, who wants it elsewhere. */
  let isMoved = true;
  const measure = {
    key: 'steady caret',
    read: () => ({
      now: view.hasFocus ? view.coordsAtPos(view.state.selection.main.head)?.top : undefined,
      scroller: scrollerAround(view.scrollDOM),
    }),
    write({ now, scroller }: { now: number | undefined; scroller: HTMLElement | undefined }) {
      const before = isMoved ? undefined : top;
      isMoved = false;
      top = now;
      if (!scroller || now === undefined || before === undefined || now === before) return;
      const box = scroller.getBoundingClientRect();
      if (before < box.top || before > box.bottom) return;
      scroller.scrollTop += now - before;
      top = before;
    },
  };
  const move = () => {
    isMoved = true;
    view.requestMeasure(measure);
  };
  document.addEventListener('scroll', move, { capture: true, passive: true });
  return {
    update({ docChanged, selectionSet, focusChanged, geometryChanged }) {
      if (docChanged || selectionSet || focusChanged) move();
      else if (geometryChanged) view.requestMeasure(measure);
    },
    destroy: () => document.removeEventListener('scroll', move, { capture: true }),
  };
});

/** Milliseconds after a key. */
const REST = 500;

/** Starting to blink anew at each key would cost another frame each time. */
export const restingCaret = ViewPlugin.define(({ scrollDOM }) => {
  const rest = createDelay(REST, () => scrollDOM.classList.add('cm-resting'));
  rest.start();
  return {
    update({ docChanged, selectionSet }) {
      if (!docChanged && !selectionSet) return;
      scrollDOM.classList.remove('cm-resting');
      rest.start();
    },
    destroy: rest.stop,
  };
});
