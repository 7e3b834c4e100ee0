// A routine that Kivo has recognised in the notes, and the buttons that decide about it.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { decideRoutineCard } from '#features/memory/page/identity/card-runner.ts';
import { readActionQueue } from '#features/memory/page/identity/queue.ts';

/** `onDecided` may show the next one. */
export function createRoutineItem(onDecided: () => void) {
  const dom = createElement(`
    <div class="proc-item proc-card ui-proposed" hidden>
      <p class="proc-card-title"></p>
      <ul class="proc-card-steps"></ul>
      <p class="tx-status err" role="alert" data-i18n="registry.unavailable" hidden></p>
      <div class="proc-actions">
        <button type="button" class="proc-card-accept btn-secondary btn-sm" data-i18n="assist.accept"></button>
        <button type="button" class="proc-card-refuse btn-ghost btn-sm" data-i18n="assist.refuse"></button>
        <button type="button" class="proc-card-retry btn-ghost btn-sm" data-i18n="common.retry" hidden></button>
      </div>
    </div>`);
  const title = dom.querySelector('.proc-card-title')!;
  const steps = dom.querySelector('.proc-card-steps')!;
  const error = dom.querySelector<HTMLElement>('.tx-status')!;
  const buttons = [...dom.querySelectorAll('button')];
  const [accept, refuse, retry] = buttons as [
    HTMLButtonElement,
    HTMLButtonElement,
    HTMLButtonElement,
  ];
  // Id of the routine on display, set by update. While it is undefined no routine waits, and
  // decide returns at once.
  let shown: string | undefined;
  // The last answer given, kept so that retry sends the same one: a refusal that failed is retried
  // as a refusal.
  let wasAccepted = false;

  async function decide(isAccepted: boolean): Promise<void> {
    if (shown === undefined) return;
    wasAccepted = isAccepted;
    // Read before the buttons are disabled, because the focus is lost with that and could not be
    // found out afterwards.
    const hadFocus = dom.contains(document.activeElement);
    for (const button of buttons) button.disabled = true;
    // The id is handed over before the wait, so an update in the meantime does not change which
    // routine is decided.
    const isDecided = await decideRoutineCard(shown, isAccepted);
    for (const button of buttons) button.disabled = false;
    showFailure(!isDecided);
    // Runs before the focus is set: if onDecided shows the next routine, accept already stands for
    // that one. After a failure the focus goes to retry, which showFailure has just made visible;
    // a hidden button could not take it.
    if (isDecided) onDecided();
    // A button that was disabled has lost it.
    if (hadFocus) (isDecided ? accept : retry).focus();
  }

  function showFailure(hasFailed: boolean): void {
    error.hidden = !hasFailed;
    retry.hidden = !hasFailed;
  }

  accept.addEventListener('click', () => decide(true));
  refuse.addEventListener('click', () => decide(false));
  retry.addEventListener('click', () => decide(wasAccepted));

  return {
    dom,
    /** Shows the oldest that waits; false when there is none. */
    update(): boolean {
      const [routine] = readActionQueue();
      dom.hidden = routine === undefined;
      // A failure belongs to the routine it happened with. Drawing the same routine again keeps
      // message and retry, another id clears them. The comparison has to come before shown is
      // overwritten.
      if (routine?.id !== shown) showFailure(false);
      shown = routine?.id;
      if (!routine) return false;
      const { title: name, trigger } = routine;
      title.textContent = translate('process.card.proposal', { title: name, trigger });
      steps.replaceChildren(
        ...routine.steps.map((step) => {
          const line = document.createElement('li');
          // Takes off the list mark, as the li brings its own: "- Open the note" becomes "Open the
          // note". A step without the mark stays as it is.
          line.textContent = step.replace(/^-\s+/, '');
          return line;
        }),
      );
      return true;
    },
  };
}
