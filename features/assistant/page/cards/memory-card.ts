// What Kivo would like to remember of what was just said. Each fact has its own two buttons.

import './approval.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate, translateMarkup } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  dismissMemoryCandidate,
  saveMemoryCandidate,
} from '#features/memory/page/capture/capture.ts';
import type { MemoryCandidate } from '#features/memory/page/capture/detect.ts';
import { focusOf } from './pass-focus.ts';

/**
 * Shows facts proposed for memory, each with its own pair of buttons, and reports once all of them
 * are decided. A click runs through `answer` in factElement, which locks both buttons, waits for
 * the save or dismissal, and then either unlocks them for another try or replaces them with a
 * verdict. Decided answers go back to the card, which counts them and calls `onDone` at the last
 * one. The counts cover the whole card, while the buttons and verdict belong to a single fact.
 */
export interface MemoryCardOptions {
  /** Once every fact was answered. */
  onDone?(answers: { accepted: number; dismissed: number }): void;
}

/**
 * `onDone` is called from an answer, so an empty list gives a card with just its heading and no
 * call.
 */
export function renderMemoryCard(
  candidates: readonly MemoryCandidate[],
  { onDone }: MemoryCardOptions = {},
): HTMLElement {
  const card = createElement(`
    <div class="kchat-approval kchat-memory ui-proposed">
      <div class="kchat-approval-head">
        <span class="kchat-approval-title" data-i18n="kivoChat.memory.title"></span>
      </div>
    </div>`);
  const answers = { accepted: 0, dismissed: 0 };
  for (const candidate of candidates) {
    card.append(
      factElement(candidate, (isKept) => {
        answers[isKept ? 'accepted' : 'dismissed'] += 1;
        card.classList.add(isKept ? 'done' : 'refused');
        // With three facts, two kept and one dismissed make 2 + 1 = 3 and end the card. A save
        // that failed does not reach this point, so it is not counted and can be tried again.
        if (answers.accepted + answers.dismissed === candidates.length) onDone?.(answers);
      }),
    );
  }
  return card;
}

function factElement(candidate: MemoryCandidate, onAnswer: (isKept: boolean) => void): HTMLElement {
  const { kind, text, supersedesText, outcomeOfText } = candidate;
  const dom = createElement(`
    <div class="kchat-memory-fact">
      <div class="kchat-approval-summary"><b data-i18n="kivoChat.memory.kind.${kind}"></b><span class="kchat-memory-dash"> — </span>${escapeHtml(text)}</div>
      ${relationLine('supersedes', 'previous', supersedesText)}
      ${relationLine('outcomeOf', 'decision', outcomeOfText)}
      <div class="kchat-approval-actions">
        <button type="button" class="kchat-approve-yes btn-secondary btn-sm" data-i18n="kivoChat.memory.accept"></button>
        <button type="button" class="kchat-approve-no btn-ghost btn-sm" data-i18n="kivoChat.memory.refuse"></button>
      </div>
      <div class="kchat-approval-verdict" role="status" tabindex="-1" hidden></div>
    </div>`);
  // Relies on the order in the markup above: accept first, refuse second.
  const [yes, no] = [...dom.querySelectorAll('button')] as [HTMLButtonElement, HTMLButtonElement];
  const verdict = dom.querySelector<HTMLElement>('.kchat-approval-verdict')!;

  /** Undefined: nothing is decided yet, and both buttons stay. */
  type Answer = [isKept: boolean | undefined, key: string];

  function answer(button: HTMLButtonElement, act: () => Promise<Answer>) {
    button.addEventListener('click', async () => {
      // Must be asked before the buttons are disabled, because a disabled button can lose the
      // focus and the answer would then be wrong.
      const passFocus = focusOf(button);
      yes.disabled = true;
      no.disabled = true;
      const [isKept, key] = await act();
      // Nothing was decided: the buttons come back, the reason is shown, and the focus returns to
      // the button that was pressed.
      if (isKept === undefined) {
        yes.disabled = false;
        no.disabled = false;
        verdict.textContent = translate(key);
        verdict.hidden = false;
        verdict.scrollIntoView({ block: 'nearest' });
        return passFocus(button);
      }
      // The buttons stay disabled as well as hidden, so a fact is answered once and cannot be
      // counted twice.
      dom.querySelector<HTMLElement>('.kchat-approval-actions')!.hidden = true;
      verdict.innerHTML = `${isKept ? iconHtml('check') : ''}<span>${translateMarkup(key)}</span>`;
      verdict.hidden = false;
      // The verdict has to be visible by now, since a hidden element cannot take the focus. Its
      // tabindex of -1 lets it be focused from code.
      passFocus(verdict);
      onAnswer(isKept);
    });
  }

  // A failed save answers undefined rather than false, which keeps the fact open instead of
  // counting it as dismissed.
  answer(yes, async () =>
    (await saveMemoryCandidate(candidate))
      ? [true, 'kivoChat.memory.saved']
      : [undefined, 'kivoChat.memory.notSaved'],
  );
  // A dismissal is final either way; what the call answers just picks the wording.
  answer(no, async () => {
    const isRemembered = await dismissMemoryCandidate(candidate);
    return [false, isRemembered ? 'kivoChat.memory.dismissed' : 'kivoChat.approve.refusedDone'];
  });
  return dom;
}

/**
 * Gives an empty string without a related text, so the template gets no line. `name` is the
 * placeholder that the translation fills with the text, such as `previous` for `supersedes`.
 */
function relationLine(relation: 'supersedes' | 'outcomeOf', name: string, text?: string): string {
  if (!text) return '';
  const line = translateMarkup(`kivoChat.memory.${relation}`, { [name]: text });
  return `<div class="kchat-approval-target kchat-memory-${relation.toLowerCase()}">${line}</div>`;
}
