// One line above an answer that takes longer: what it is worth waiting for.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { EffortEvent, TurnEvent } from '../loop/events.ts';

type AnswerCheck = Extract<TurnEvent, { type: 'answer-complete' }>;

/**
 * At zero notes the announcement stands alone. With three notes read it is followed by " · " and
 * the readMany text with n = 3; a single note has a text of its own, without a number.
 */
function effortAnnounceText(eta: number, notesRead: number): string {
  const announced = translate('kivoChat.contract.announce', { eta });
  if (notesRead === 0) return announced;
  const read =
    notesRead === 1
      ? translate('kivoChat.contract.readOne')
      : translate('kivoChat.contract.readMany', { n: notesRead });
  return `${announced} · ${read}`;
}

/**
 * The mode decides first, so items are named only when it is neither a rewrite nor a patch.
 * Missing fixes count as none, and a patch with none or one gets the fixingOne text; two give
 * fixingMany with n = 2.
 */
function answerCheckText({ mode, items, fixes = [] }: AnswerCheck): string {
  const n = fixes.length;
  if (mode === 'rewrite') return translate('kivoChat.contract.rewriting');
  if (mode === 'patch') {
    return n > 1
      ? translate('kivoChat.contract.fixingMany', { n })
      : translate('kivoChat.contract.fixingOne');
  }
  return items.length === 0
    ? translate('kivoChat.contract.checking')
    : translate('kivoChat.contract.completing', { items: items.join(', ') });
}

export function createEffortLine(content: HTMLElement) {
  const dom = createElement('<div class="kchat-effort-line" role="status"></div>');
  /** Seconds that were announced, as long as nothing else was said. */
  let eta: number | undefined;
  // Grows only while an estimate is showing, and is not set back when the estimate is dropped: a
  // later announcement goes on from the same count.
  let notesRead = 0;

  function show(kind: string, text = translate(`kivoChat.effort.${kind}`)): void {
    dom.dataset.kind = kind;
    dom.textContent = text;
    // Inserting an element that is already in the page moves it, so there is never a second line.
    // Until the first call the line is not in the page at all.
    content.before(dom);
  }

  return {
    onEffort(event: EffortEvent): void {
      if (event.type !== 'level') {
        // Without an estimate onNoteRead does nothing, so notes read later cannot put the
        // announcement back over this text.
        eta = undefined;
        show(event.type === 'strong' ? 'strong' : 'digging');
      } else if (event.announce && event.eta) {
        // An estimate that is missing or zero does not get here but shows as bigTask. A level
        // event without announce leaves the line as it was.
        eta = event.eta;
        show('announce', effortAnnounceText(eta, notesRead));
      } else if (event.announce) show('bigTask');
    },
    onAnswerCheck(event: AnswerCheck): void {
      eta = undefined;
      show('completing', answerCheckText(event));
    },
    onNoteRead(): void {
      if (eta === undefined) return;
      notesRead += 1;
      show('announce', effortAnnounceText(eta, notesRead));
    },
    /** Something else was put before the answer. */
    stayLast(): void {
      // A line that was never shown, or was removed, must not come back just because something
      // else was inserted.
      if (dom.isConnected) content.before(dom);
    },
    remove: () => dom.remove(),
  };
}
