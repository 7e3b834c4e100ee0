// Shows the run in a corner of the window, whatever else is open; else the documents that wait.

import './badge.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { IngestRun } from '../../common/run.ts';
import { pendingDocuments } from '../pending-documents.ts';
import { ingestRunStore } from './run-store.ts';

/**
 * Everything shown is worked out in render, which the store and two events call again. A run that
 * is active takes the place before waiting documents.
 */
export function createIngestBadge({ onOpen }: { onOpen(): void }) {
  const dom = createElement(`
    <div id="ingest-badge" class="ibadge-root">
      <button type="button" class="ibadge-btn" data-action="open">${iconHtml('hourglass')}<span></span></button>
    </div>`);
  const button = dom.querySelector('button')!;
  const label = dom.querySelector('span:last-child')!;
  // Kept by render so that a click follows what the badge shows at that moment.
  let showsDocuments = false;

  // The event handlers below call this without arguments, so that an event's payload is not taken
  // for a run.
  function render(run: IngestRun = ingestRunStore.get()): void {
    // A finished run stays active until it has been seen; after that the documents get their turn.
    const isActive = run.status === 'running' || run.unseen;
    const documents = isActive ? [] : pendingDocuments();
    showsDocuments = documents.length > 0;
    const text = isActive ? labelOfRun(run) : labelOfDocuments(documents.length);
    const more = showsDocuments ? translate('ingest.badge.docsTip') : text;
    label.textContent = text;
    button.ariaLabel = text;
    button.title = isActive && run.title ? `${text} — ${run.title}` : more;
    dom.classList.toggle('ibadge-err', isActive && (run.status === 'error' || run.left > 0));
    dom.classList.toggle('ibadge-docs', showsDocuments);
    dom.classList.toggle('ibadge-on', isActive || showsDocuments);
  }

  button.addEventListener('click', () => {
    if (showsDocuments) eventBus.emit('ingest:docs-focus', {});
    else onOpen();
  });
  const unsubscribe = [
    ingestRunStore.subscribe(render),
    eventBus.on('ingest:docs-changed', () => render()),
    eventBus.on('language-changed', () => render()),
  ];
  document.body.append(dom);
  // Draws the state that exists at creation, without waiting for a change.
  render();

  return {
    isVisible: () => dom.classList.contains('ibadge-on'),
    // Ends the subscriptions too, else they would go on rendering into a removed element.
    destroy(): void {
      for (const stop of unsubscribe) stop();
      dom.remove();
    },
  };
}

/**
 * A finished run with something left is named as partial, whatever number of notes it made. A
 * total of 0 has no progress to count, so it gets the plain working text instead of "0 of 0".
 */
function labelOfRun({ status, current, total, notesCreated, left }: IngestRun): string {
  if (status === 'error') return translate('ingest.badge.failed');
  if (status === 'done') {
    if (left > 0) return translate('ingest.panel.partTitle');
    return translatePlural('ingest.badge.done', notesCreated.length);
  }
  if (total === 0) return translate('ingest.badge.working');
  return translate('ingest.badge.progress', { current, total });
}

/**
 * For 0 a text is still made, but render then leaves the badge without its ibadge-on class.
 */
function labelOfDocuments(n: number): string {
  return translate(n === 1 ? 'ingest.badge.docsOne' : 'ingest.badge.docs', { n });
}
