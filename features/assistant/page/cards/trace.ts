// What the assistant did for one answer, in a line that unfolds; which notes it used, and what it
// changed, with the way back.

import './trace.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ToolOutcome } from '#features/commands/common/tool-records.ts';
import type { UndoResult } from '../tools/approval-result.ts';
import { focusOf } from './pass-focus.ts';

/**
 * Keeps a folding record of one answer: the calls made, the notes used and the changes written,
 * with a summary line on top. The methods of createToolTrace update shared counts and lists, and
 * refresh recomputes the whole summary from them. The fold is built on first need, so calls that
 * merely count can come earlier. Each write can get an undo made by createUndo, which drives all
 * its buttons together and marks the write as undone when it succeeds.
 */
export interface TraceOptions {
  openNote(path: string): unknown;
  titleOf(path: string): string;
  undoWrite?(actionId: string, paths: readonly string[]): Promise<UndoResult>;
}

/**
 * Further notes are gathered in one "more" chip.
 */
const MOST_CHIPS = 8;
/**
 * How long a first click on undo waits for the second, in milliseconds.
 */
const ARMED_MS = 4000;

/**
 * One recorded change. `chip` is set if the notes were already mounted when the change was
 * recorded, and `isUndone` moves it from the written to the undone count.
 */
interface Write {
  path: string;
  isUndone: boolean;
  chip?: HTMLElement;
}

/** Nothing is shown in `container` before there is something to say. */
export function createToolTrace(
  container: HTMLElement,
  content: HTMLElement,
  { openNote, titleOf, undoWrite }: TraceOptions,
) {
  const counts = { steps: 0, searches: 0, proposals: 0 };
  let usesWeb = false;
  // The notes named by mountNotes. Until there are some, the summary falls back on the size of
  // `read`.
  let used: readonly string[] = [];
  const read = new Set<string>();
  const writes: Write[] = [];
  let isToggledByHand = false;
  let parts: ReturnType<typeof build> | undefined;
  let notes: HTMLElement | undefined;
  let modified: HTMLElement | undefined;

  function build() {
    const details = createElement<HTMLDetailsElement>(`
      <details class="kivo-trace">
        <summary class="kivo-trace-head">
          ${iconHtml('chevron')}<span class="kivo-trace-sum"></span><span class="kivo-trace-fail" hidden></span>
          <span class="kivo-trace-actions"></span>
        </summary>
        <div class="kivo-trace-steps"></div>
      </details>`);
    const part = (name: string) => details.querySelector<HTMLElement>(`.kivo-trace-${name}`)!;
    // Records that the user took charge of the fold, so finish leaves it as it is.
    part('head').addEventListener('click', () => {
      isToggledByHand = true;
    });
    part('actions').addEventListener('click', (event) => event.preventDefault()); // does not unfold
    // The trace goes right above the answer if that is a direct child of the container, and
    // otherwise at the container's end.
    if (content.parentElement === container) content.before(details);
    else container.append(details);
    return {
      details,
      head: part('head'),
      sum: part('sum'),
      fail: part('fail'),
      actions: part('actions'),
      steps: part('steps'),
    };
  }

  // Builds the fold on the first call and returns the same parts from then on.
  function shown() {
    parts ??= build();
    return parts;
  }

  function refresh(): void {
    // Before the fold exists there is nothing to update. The counts are kept, and the first
    // refresh after building shows them.
    if (!parts) return;
    const { steps, sum, fail, head } = parts;
    const undone = writes.filter(({ isUndone }) => isUndone).length;
    // Zero counts give empty strings, which the filter drops. Two writes with one undone are said
    // as one written and one undone, since undone ones are taken off the first number.
    const said = [
      counted('read', used.length || read.size),
      counted('search', counts.searches),
      usesWeb ? translate('kivoTrace.sum.web') : '',
      counted('proposal', counts.proposals),
      counted('written', writes.length - undone),
      counted('undone', undone),
    ].filter(Boolean);
    // With nothing else to say, the line names the number of steps, and at least one, so it is not
    // left empty.
    const summary = said.join(' · ') || counted('steps', Math.max(1, counts.steps));
    sum.textContent = summary.charAt(0).toLocaleUpperCase(currentLocale()) + summary.slice(1);
    // Counted from the rows in the page, not from a tally, so a row that is marked as failed later
    // shows up at the next refresh.
    const failures = counted('failed', steps.querySelectorAll('.kchat-tool-err').length);
    fail.textContent = failures && ` · ${failures}`;
    fail.hidden = !failures;
    head.title = `${sum.textContent}${fail.textContent}`;
  }

  // The path and the title are escaped because both go into markup; `icon` is inserted as it is
  // and must already be markup.
  function chip(path: string, icon = iconHtml('doc')): HTMLButtonElement {
    const element = createElement<HTMLButtonElement>(`
      <button type="button" class="kchat-source ctl-chip" title="${escapeHtml(path)}">
        ${icon}<span class="kivo-trace-chip-label">${escapeHtml(titleOf(path))}</span>
      </button>`);
    element.addEventListener('click', () => void openNote(path));
    return element;
  }

  return {
    get details() {
      return parts?.details ?? null;
    },
    refresh,
    addAction(element: HTMLElement): void {
      shown().actions.append(element);
    },
    /** `row` shows the call itself. */
    addCall(row: HTMLElement, tool: string): void {
      counts.steps += 1;
      // Tools are sorted by the start of their name. One that begins with `web_` sets the web flag
      // and does not add to the searches, even if "search" comes later in its name.
      if (tool.startsWith('search')) counts.searches += 1;
      if (tool.startsWith('web_')) usesWeb = true;
      shown().steps.append(row);
      refresh();
    },
    recordOutcome(outcome: ToolOutcome): void {
      if (outcome.status === 'proposal') counts.proposals += 1;
      if (outcome.status === 'ok')
        for (const path of outcome.sources ?? []) if (path) read.add(path);
      refresh();
    },
    /** The notes that the answer was drawn from, shown in `wrap`. */
    mountNotes(wrap: HTMLElement, sources: readonly string[]): void {
      // Empty paths and repeats go before counting, so the chips, the "more" number and the
      // summary agree.
      used = [...new Set(sources.filter(Boolean))];
      notes = createElement('<div class="kivo-trace-notes"></div>');
      notes.hidden = used.length === 0;
      if (used.length > 0) {
        shown();
        const group = notesGroup('kivo-trace-used', 'kivoTrace.used');
        group.append(...used.slice(0, MOST_CHIPS).map((path) => chip(path)));
        // Eleven notes give eight chips and a "more" chip for three, whose tooltip lists the
        // remaining paths one per line.
        const rest = used.slice(MOST_CHIPS);
        if (rest.length > 0) {
          const more = createElement('<span class="kivo-trace-more ctl-chip"></span>');
          more.textContent = translate('kivoTrace.more', { n: rest.length });
          more.title = rest.join('\n');
          group.append(more);
        }
        notes.append(group);
      }
      // Attached even when empty and hidden, so that a later recordWrite has a place for its chip
      // and can reveal it.
      wrap.append(notes);
      refresh();
    },
    /**
     * A change that was made; with the id of its entry in the history it can be taken back. Gives
     * the same way back to whoever shows the change too.
     */
    recordWrite(path: string, actionId?: string): UndoButton | undefined {
      const write: Write = { path, isUndone: false };
      writes.push(write);
      const step = createElement(`
        <div class="kivo-trace-step kivo-trace-write">
          <span class="kivo-trace-step-icon">${iconHtml('edit')}</span>
          <span data-i18n="kivoTrace.write.label"></span>
          <button type="button" class="kivo-trace-note" title="${escapeHtml(path)}">${escapeHtml(titleOf(path))}</button>
          <span class="kivo-trace-status" role="status"></span>
        </div>`);
      step.querySelector('.kivo-trace-note')!.addEventListener('click', () => void openNote(path));
      // Taking back needs both the id of the history entry and a handler; without either the step
      // is shown with no button.
      const undoButton =
        actionId && undoWrite
          ? createUndo(
              () => undoWrite(actionId, [path]),
              () => {
                // Runs once the undo has succeeded. It marks the step and, if there is one, the
                // chip, and refresh then moves the write to the undone count.
                write.isUndone = true;
                step.dataset.undone = 'true';
                if (write.chip) write.chip.dataset.undone = 'true';
                refresh();
              },
            )
          : undefined;
      const status = step.querySelector<HTMLElement>('.kivo-trace-status')!;
      if (undoButton) status.before(undoButton('kivo-trace-undo', status));
      shown().steps.append(step);
      if (notes) {
        // The group is made for the first change and reused after that. Appending it again just
        // moves it to the end.
        modified ??= notesGroup('kivo-trace-modified', 'kivoTrace.modified');
        write.chip = chip(path, `<span class="kivo-trace-chip-icon">${iconHtml('edit')}</span>`);
        modified.append(write.chip);
        notes.append(modified);
        notes.hidden = false;
      }
      refresh();
      // The caller can place another button with this. It shares the armed state and the outcome
      // with the one in the step.
      return undoButton;
    },
    /** The turn is over: it folds, unless the user decided otherwise. */
    finish(): void {
      if (parts && !isToggledByHand) parts.details.open = false;
      refresh();
    },
  };
}

function notesGroup(className: string, label: string): HTMLElement {
  return createElement(
    `<div class="${className} kchat-sources"><span class="kchat-sources-label" data-i18n="${label}"></span></div>`,
  );
}

/** One more button for the same way back; `status` says what became of it. */
export type UndoButton = (className: string, status: HTMLElement) => HTMLButtonElement;

/** Asks twice: the second click counts only while the first is fresh. */
function createUndo(undo: () => Promise<UndoResult>, onUndone: () => void): UndoButton {
  // Every place where this undo is offered. Label, state and outcome are written to all of them,
  // so they cannot disagree.
  const places: { button: HTMLButtonElement; status: HTMLElement }[] = [];
  let armed: ReturnType<typeof setTimeout> | undefined;

  function show(label: string, isDisabled = false): void {
    for (const { button } of places) {
      // The danger look follows `armed`, so `armed` has to be set or cleared before show is
      // called.
      button.classList.toggle('btn-danger', armed !== undefined);
      button.textContent = label;
      button.disabled = isDisabled;
    }
  }

  function disarm(): void {
    clearTimeout(armed);
    armed = undefined;
    show(translate('kivoTrace.undo'));
  }

  async function run(): Promise<void> {
    // Stops the timer first. If it ran out during the undo, disarm would enable the buttons again
    // while the work is still going on.
    disarm();
    show('…', true);
    say('');
    // A rejected call is treated like a failure without a reason: the general message appears and
    // the buttons return for another try.
    const result = await undo().catch((): UndoResult => ({ ok: false, conflict: false }));
    if (result.ok) say(translate('registry.undone'));
    else if (result.conflict) say(translate('registry.conflict'));
    else {
      say(result.error || translate('registry.unavailable'));
      return disarm();
    }
    // Reached on success and on conflict. Neither can be tried again, so all buttons go, but a
    // conflict stops at the next line and does not count as undone.
    for (const { button } of places) button.remove();
    if (!result.ok) return;
    for (const { status } of places) status.dataset.undone = 'true';
    onUndone();
  }

  function say(text: string): void {
    for (const { status } of places) status.textContent = text;
  }

  return (className, status) => {
    const button = createElement<HTMLButtonElement>(
      `<button type="button" class="btn-ghost btn-sm ${className}"></button>`,
    );
    // Lets the status take the focus from code when its button is removed.
    status.tabIndex = -1;
    places.push({ button, status });
    button.addEventListener('click', async () => {
      // The first click on any of the buttons arms them all for four seconds; a second click
      // within that time, on whichever button, runs the undo.
      if (armed === undefined) {
        armed = setTimeout(disarm, ARMED_MS);
        return show(translate('kivoTrace.undoConfirm'));
      }
      // Taken before run disables the button. Afterwards the focus goes back to the button if it
      // is still there, and otherwise to the status that replaced it.
      const passFocus = focusOf(button);
      await run();
      passFocus(button.isConnected ? button : status);
    });
    // Gives the new button its label. As it resets every place, adding a button also cancels a
    // pending confirmation.
    disarm();
    return button;
  };
}

/** Empty for none. */
function counted(what: string, n: number): string {
  // Empty rather than "0", so callers can drop it with a truth test.
  if (n === 0) return '';
  return translate(`kivoTrace.sum.${what}.${n === 1 ? 'one' : 'other'}`, { n });
}
