// What a run left behind: its index, writes that are still missing, and a map of its concepts.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { IngestWriteOutcome } from '../../common/checkpoint.ts';
import { createIngestWriteGate } from '../run/gate.ts';
import { writeFromCheckpoint } from '../run/write.ts';

export interface ConceptPanelOptions {
  open(path: string): void;
  /** After missing notes were written. */
  updated(outcome: IngestWriteOutcome): void;
}

const RETRY_NOTICES = ['index-failed', 'links-conflict', 'checkpoint-failed'];

export function createConceptReviewPanel(
  host: HTMLElement,
  { open, updated }: ConceptPanelOptions,
) {
  const dom = createElement(`
    <div class="pi-concepts" hidden>
      <p class="pi-hint ui-hint" role="status"></p>
      <div class="pi-acts">
        <button type="button" class="btn-ghost" data-i18n="ingest.concepts.index"></button>
        <button type="button" class="btn-ghost" data-i18n="ingest.concepts.retry"></button>
      </div>
      <p class="pi-hint ui-hint err" role="status"></p>
    </div>`);
  const [status, failure] = dom.querySelectorAll('p');
  const [index, retry] = dom.querySelectorAll('button');
  let outcome: IngestWriteOutcome | null = null;
  let isBusy = false;
  let errorKey = '';
  let latest = 0;

  function render(): void {
    dom.hidden = outcome === null;
    if (!outcome) return;
    const { notices, failed, indexPath } = outcome;
    status!.textContent = statusOf(outcome);
    status!.hidden = status!.textContent === '';
    index!.hidden = indexPath === null;
    retry!.hidden = failed === 0 && !notices.some((notice) => RETRY_NOTICES.includes(notice));
    retry!.disabled = isBusy;
    failure!.textContent = errorKey && translate(errorKey);
    failure!.hidden = errorKey === '';
  }

  async function resume(): Promise<void> {
    if (!outcome || isBusy) return;
    const turn = latest;
    const { checkpoint } = outcome;
    isBusy = true;
    errorKey = '';
    render();
    try {
      const gate = createIngestWriteGate(checkpoint.vaultId, checkpoint.folder, {
        stopped: () => turn !== latest,
      });
      const next = await writeFromCheckpoint(checkpoint, gate);
      if (turn !== latest) return;
      outcome = next;
      updated(next);
    } catch (error) {
      console.warn('[ingest] resume failed:', error);
      if (turn === latest) errorKey = 'ingest.concepts.retryFailed';
    }
    if (turn !== latest) return;
    isBusy = false;
    render();
  }

  index!.addEventListener('click', () => outcome?.indexPath && open(outcome.indexPath));
  retry!.addEventListener('click', () => void resume());
  const unsubscribe = eventBus.on('language-changed', render);
  host.append(dom);

  return {
    set(next: IngestWriteOutcome | null): void {
      latest++;
      outcome = next;
      isBusy = false;
      errorKey = '';
      render();
    },
    destroy(): void {
      latest++;
      outcome = null;
      unsubscribe();
      dom.remove();
    },
  };
}

function statusOf({ notices, failed, notesCreated }: IngestWriteOutcome): string {
  if (notices.includes('proposals-review')) return translate('ingest.concepts.proposalsReview');
  if (failed > 0) {
    return translate('ingest.concepts.partial', { count: notesCreated.length, failed });
  }
  return notices.length > 0 ? translate('ingest.concepts.review') : '';
}
