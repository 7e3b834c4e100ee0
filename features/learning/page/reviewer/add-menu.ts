// Two ways to more cards: made from notes by a model, or a question of one's own.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { quizSourceBaseName } from '../../common/quiz/deck.ts';
import type { CardModel } from '../generation.ts';
import type { NoteAccess } from './note-access.ts';
import { openNotePicker } from './note-picker.ts';
import { createQuizForm } from './quiz-form.ts';

export interface AddMenuOptions {
  /** The reviewer's window. */
  dom: HTMLElement;
  button: HTMLButtonElement;
  notes: NoteAccess | undefined;
  model: CardModel['complete'] | undefined;
  isOnTop(): boolean;
  showDecks(): void;
  reviewDeck(deckId: string): void;
}

export function createAddMenu(options: AddMenuOptions) {
  const { dom, button, notes, model, isOnTop, showDecks, reviewDeck } = options;
  let dialog: { close(): void } | undefined;
  /** Until its question is added. */
  let quizForm: ReturnType<typeof createQuizForm> | undefined;
  const menu = createElement(`<div class="ctl-menu fr-add-menu" role="menu" hidden>
    <button type="button" class="ui-row" role="menuitem" data-add="notes" data-i18n="quiz.form.menu.fromNotes"></button>
    <button type="button" class="ui-row" role="menuitem" data-add="mcq" data-i18n="quiz.form.menu.mcq"></button>
  </div>`);
  button.after(menu);
  button.ariaExpanded = 'false';

  function toggleMenu(isShown: boolean): void {
    menu.hidden = !isShown;
    button.ariaExpanded = String(isShown);
    if (isShown) menu.querySelector('button')!.focus();
  }

  function leaveDialog(): void {
    dialog = undefined;
    if (isOnTop() && !button.hidden) button.focus();
  }

  function pickNotes(): void {
    if (!notes || !model || dialog) return;
    dialog = openNotePicker({
      notes,
      complete: model,
      isOnTop: () => dom.classList.contains('on'),
      onClose: leaveDialog,
      onMade: reviewDeck,
    });
  }

  function writeQuestion(): void {
    if (!notes || dialog) return;
    quizForm ??= createQuizForm({
      notes,
      onClose: leaveDialog,
      onDone() {
        quizForm = undefined;
      },
      onAdded(_deckId, path) {
        const note = quizSourceBaseName(path);
        eventBus.emit('toast:success', { message: translate('quiz.form.added', { note }) });
        showDecks();
      },
    });
    dialog = quizForm;
    quizForm.open();
  }

  dom.addEventListener('click', ({ target }) => {
    const pressed = target as Element;
    if (pressed.closest('.fr-add') === button) {
      if (model) toggleMenu(menu.hidden === true);
      else writeQuestion();
      return;
    }
    const { add } = pressed.closest<HTMLElement>('[data-add]')?.dataset ?? {};
    if (!menu.hidden) toggleMenu(false);
    if (add === 'notes') pickNotes();
    else if (add === 'mcq') writeQuestion();
  });
  menu.addEventListener('focusout', ({ relatedTarget: next }) => {
    // The button closes it by itself.
    if (next && next !== button && !menu.contains(next as Node)) toggleMenu(false);
  });
  menu.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') {
      toggleMenu(false);
      button.focus();
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      const other = (event.target as Element).matches(':first-child')
        ? menu.lastElementChild
        : menu.firstElementChild;
      (other as HTMLElement).focus();
    } else return;
    event.preventDefault();
    event.stopPropagation();
  });

  return {
    canGenerate: notes !== undefined && model !== undefined,
    /** Only beside the list of decks. */
    setShown(isShown: boolean): void {
      button.hidden = !isShown || !notes;
      toggleMenu(false);
    },
    isOpen: () => dialog !== undefined || !menu.hidden,
    close(): void {
      dialog?.close();
      toggleMenu(false);
    },
  };
}
