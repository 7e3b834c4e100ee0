// The documents of the vault that wait to be made notes of, above the cards.

import { escapeHtml } from '#base/common/escape-html.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { redrawItems } from '#base/ui/redraw.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import type { HubOptions } from '../options.ts';

/** Answers what ends it. `onResize` hears when the strip comes or goes. */
export function showPendingDocuments(
  strip: HTMLElement,
  { documents }: HubOptions,
  onResize: () => void,
): () => void {
  if (!documents) return () => {};
  strip.innerHTML = '<header></header><ul></ul>';
  const [head, list] = strip.children as unknown as [HTMLElement, HTMLElement];
  const update = () => {
    const paths = documents.list();
    const wasHidden = strip.hidden;
    strip.hidden = paths.length === 0;
    const title = translate(`dashdocs.title${paths.length === 1 ? 'One' : ''}`, {
      n: paths.length,
    });
    head.innerHTML = `<b>${escapeHtml(title)}</b><span class="dash-w-sub">${escapeHtml(translate('dashdocs.sub'))}</span>`;
    redrawItems(list, paths.map(rowHtml).join(''));
    if (strip.hidden !== wasHidden) onResize();
  };
  strip.addEventListener('click', ({ target }) => {
    const { act, doc } = (target as Element).closest<HTMLElement>('[data-doc]')?.dataset ?? {};
    if (doc && act === 'doc-analyze') documents.analyze(doc);
    else if (doc) documents.dismiss(doc);
  });
  update();
  const subscriptions = [
    documents.onChange(update),
    registerRelocalizer(update),
    eventBus.on('ingest:docs-focus', () => {
      if (strip.hidden) return;
      strip.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
      strip.querySelector<HTMLElement>('[data-act="doc-analyze"]')?.focus({ preventScroll: true });
      strip.classList.remove('dash-docs-ping');
      void strip.offsetWidth; // so that it plays again
      strip.classList.add('dash-docs-ping');
    }),
  ];
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe();
  };
}

function rowHtml(path: string): string {
  const file = escapeHtml(path);
  const [analyze, dismiss, tip] = ['analyze', 'dismiss', 'dismissTip'].map((name) =>
    escapeHtml(translate(`dashdocs.${name}`)),
  );
  return `
    <li data-item="${file}" class="dash-doc">
      <span class="dash-doc-name" title="${file}">${escapeHtml(baseName(path))}</span>
      <span class="dash-w-sub">${escapeHtml(parentPath(path))}</span>
      <button type="button" class="btn-ghost btn-sm" data-act="doc-dismiss" data-doc="${file}" title="${tip}">${dismiss}</button>
      <button type="button" class="btn-secondary btn-sm" data-act="doc-analyze" data-doc="${file}">${analyze}</button>
    </li>`;
}
