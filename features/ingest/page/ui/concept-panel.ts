// What a run left behind: its index, writes that are still missing, and a map of its concepts.

import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { visualServices } from '#features/visuals/page/services.ts';
import type { IngestWriteOutcome } from '../../common/checkpoint.ts';
import { conceptMapParts } from '../../common/concept-map.ts';
import { createIngestWriteGate } from '../run/gate.ts';
import { waitingMessage } from '../run/waiting.ts';
import { writeFromCheckpoint } from '../run/write.ts';

/**
 * Both are called from the panel's own buttons; updated follows a retry or a restore, not a call
 * of show.
 */
export interface ConceptPanelOptions {
  open(path: string): void;
  /** After missing notes were written. */
  updated(outcome: IngestWriteOutcome): void;
}

/**
 * These notices offer a retry even when no write is counted as failed.
 */
const RETRY_NOTICES = ['index-failed', 'links-conflict', 'checkpoint-failed', 'additions-failed'];

/**
 * The outcome given to show drives everything: render derives the buttons from it, and act runs
 * the one job allowed at a time. A job that outlives its outcome is recognised by its turn and has
 * no effect on the panel.
 */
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
        <button type="button" class="btn-secondary"></button>
        <select class="ctl-field" data-i18n-aria-label="ingest.concepts.mapBranch"></select>
        <button type="button" class="btn-ghost"></button>
      </div>
      <p class="pi-hint ui-hint err" role="status"></p>
    </div>`);
  // Taken by their order in the markup, so moving a paragraph or a button there changes what these
  // names mean. The select between the buttons does not count.
  const [status, failure] = dom.querySelectorAll('p');
  const [index, retry, restore, map] = dom.querySelectorAll('button');
  const part = dom.querySelector('select')!;
  let outcome: IngestWriteOutcome | null = null;
  let isBusy = false;
  /** The whole analysis can go on, which also takes up the writes. */
  let goesOn = false;
  /** What it is busy with is a map. */
  let isDrawing = false;
  // Holds the key, not the text, so that a change of language translates the message anew.
  let errorKey = '';
  /** The notes of the maps that were drawn, by part. */
  let maps: string[] = [];
  // Raised by show for another outcome and by destroy. A job compares it with the value from its
  // start.
  let latest = 0;

  function render(): void {
    dom.hidden = outcome === null;
    if (!outcome) return;
    const { notices, failed, indexPath, notesDeleted } = outcome;
    status!.textContent = statusOf(outcome);
    status!.hidden = status!.textContent === '';
    index!.hidden = indexPath === null;
    // With failed at 0, "links-conflict" still makes the run incomplete, while "stopped" alone
    // does not.
    const isIncomplete = failed > 0 || notices.some((notice) => RETRY_NOTICES.includes(notice));
    retry!.hidden = goesOn || !isIncomplete;
    restore!.hidden = notesDeleted.length === 0;
    restore!.textContent = translatePlural('ingest.concepts.restore', notesDeleted.length);
    retry!.disabled = restore!.disabled = isBusy;
    // A single part leaves nothing to choose, yet it stays selected at index 0, which the map
    // button uses.
    part.hidden = part.options.length < 2;
    part.disabled = map!.disabled = isBusy;
    map!.hidden = part.options.length === 0;
    const isDrawn = isBusy && isDrawing;
    // Drawing goes first; otherwise a path kept for the chosen part means the button opens that
    // map instead of making one.
    const mapKey = isDrawn ? 'mapBusy' : maps[part.selectedIndex] ? 'mapOpen' : 'mapGenerate';
    map!.textContent = translate(`ingest.concepts.${mapKey}`);
    failure!.textContent = errorKey && translate(errorKey);
    failure!.hidden = errorKey === '';
  }

  /** There is nothing to choose where nothing can be drawn. */
  function listParts(): void {
    const isDrawable = outcome?.indexPath && visualServices();
    const { parts } = outcome && isDrawable ? conceptMapParts(outcome) : { parts: [] };
    const total = parts.length;
    // New options put the selection back on the first part, so a caller that wants to keep it must
    // restore it.
    part.replaceChildren(
      ...parts.map(
        (_, at) => new Option(translate('ingest.concepts.mapPart', { n: at + 1, total })),
      ),
    );
  }

  /** One thing at a time. What comes of it counts only while the same outcome is shown. */
  async function act(
    failureKey: string,
    work: (shown: IngestWriteOutcome, isCurrent: () => boolean) => Promise<void>,
  ): Promise<void> {
    if (!outcome || isBusy) return;
    const turn = latest;
    const isCurrent = () => turn === latest;
    isBusy = true;
    // Tied to the key that showMap passes; changing it there means changing it here.
    isDrawing = failureKey === 'mapFailed';
    errorKey = '';
    render();
    try {
      await work(outcome, isCurrent);
    } catch (error) {
      console.warn('[ingest]', failureKey, error);
      if (isCurrent()) errorKey = `ingest.concepts.${failureKey}`;
    }
    // A job that was overtaken must not clear isBusy: show has done so already, and the flag may
    // now belong to a newer job.
    if (!isCurrent()) return;
    isBusy = false;
    render();
  }

  // Retry and restore share this path and differ in the again flag, which goes on to the write.
  const resume = (again = false) =>
    act('retryFailed', async ({ checkpoint }, isCurrent) => {
      // The gate can ask at any time whether the outcome was replaced, and so learns of it during
      // the write.
      const gate = createIngestWriteGate(checkpoint.vaultId, checkpoint.folder, {
        stopped: () => !isCurrent(),
        madeFrom: checkpoint.madeFrom ?? [],
      });
      const next = await writeFromCheckpoint(checkpoint, gate, { again });
      if (!isCurrent()) return;
      // Set directly and before updated is called. If the owner then passes the same object to
      // show, it counts as no change, and this turn can still end normally in act.
      outcome = next;
      // The kept paths belong to the parts of the former outcome.
      maps = [];
      listParts();
      updated(next);
    });

  const showMap = () =>
    act('mapFailed', async (shown, isCurrent) => {
      // Read before the first wait, so the path is stored under the part for which it was asked.
      const at = part.selectedIndex;
      const { drawConceptMap } = await import('../concept-map.ts');
      const path = maps[at] ?? (await drawConceptMap(shown, at));
      // A map that is ready too late is neither kept nor opened.
      if (!isCurrent()) return;
      maps[at] = path;
      open(path);
    });

  index!.addEventListener('click', () => outcome?.indexPath && open(outcome.indexPath));
  retry!.addEventListener('click', () => void resume());
  restore!.addEventListener('click', () => void resume(true));
  map!.addEventListener('click', () => void showMap());
  part.addEventListener('change', render);
  const unsubscribe = eventBus.on('language-changed', () => {
    // Listing the parts again loses the selection, so it is carried across.
    const at = part.selectedIndex;
    listParts();
    part.selectedIndex = at;
    render();
  });
  host.append(dom);

  return {
    /** Another outcome ends what was under way for the one before. */
    show(next: IngestWriteOutcome | null, mayGoOn: boolean): void {
      goesOn = mayGoOn;
      // Compared by identity: an equal copy counts as another outcome and drops the kept maps. The
      // same object only updates goesOn and what depends on it.
      if (next !== outcome) {
        latest++;
        outcome = next;
        isBusy = false;
        errorKey = '';
        maps = [];
        listParts();
      }
      render();
    },
    destroy(): void {
      // Makes any running job stale, so it no longer renders or reports when it ends.
      latest++;
      outcome = null;
      unsubscribe();
      dom.remove();
    },
  };
}

function statusOf(outcome: IngestWriteOutcome): string {
  const deleted = outcome.notesDeleted.length;
  // Parts that are false or empty are filtered out before joining, so no stray spaces appear.
  return [
    deleted > 0 && translatePlural('ingest.concepts.deleted', deleted),
    waitingMessage(outcome),
    writesOf(outcome),
  ]
    .filter(Boolean)
    .join(' ');
}

function writesOf({ notices, failed, cause = '', notesCreated }: IngestWriteOutcome): string {
  if (notices.includes('proposals-review')) return translate('ingest.concepts.proposalsReview');
  if (notices.includes('stopped') && notesCreated.length === 0) return ''; // the window says so above
  // With 5 notes made and 2 failed, the text gets count 5 and failed 2, then the cause. Trimming
  // removes the space that an empty cause leaves.
  if (failed > 0) {
    const missing = translate('ingest.concepts.partial', { count: notesCreated.length, failed });
    return `${missing} ${cause}`.trim();
  }
  return notices.length > 0 ? translate('ingest.concepts.review') : '';
}
