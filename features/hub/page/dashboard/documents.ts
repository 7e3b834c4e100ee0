// The documents of the vault that wait to be made notes of, above the cards.

import { escapeHtml } from '#base/common/escape-html.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { redrawItems, redrawMarkup } from '#base/ui/redraw.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import type { HubOptions } from '../options.ts';

/** More than these are listed when somebody asks for them: the cards come first. */
const SHOWN = 5;

/** Answers what ends it. `onResize` hears when the strip comes or goes. */
export function showPendingDocuments(
  strip: HTMLElement,
  { documents }: HubOptions,
  onResize: () => void,
): () => void {
  if (!documents) return () => {};
  strip.innerHTML = `<header></header><ul></ul>
    <button type="button" class="btn-ghost btn-sm" data-act="docs-more"></button>`;
  const [head, list, more] = strip.children as unknown as [HTMLElement, HTMLElement, HTMLElement];
  let isWhole = false;
  const update = () => {
    const paths = documents.list();
    const wasHidden = strip.hidden;
    strip.hidden = paths.length === 0;
    redrawMarkup(head, headHtml(paths.length));
    isWhole &&= paths.length > SHOWN;
    const shown = isWhole ? paths : paths.slice(0, SHOWN);
    redrawItems(list, shown.map(rowHtml).join(''));
    more.hidden = shown.length === paths.length;
    more.textContent = translatePlural('dashdocs.more', paths.length - shown.length);
    if (strip.hidden !== wasHidden) onResize();
  };
  strip.addEventListener('click', ({ target }) => {
    const { act, doc } = (target as Element).closest<HTMLElement>('[data-act]')?.dataset ?? {};
    if (act === 'docs-dismiss') documents.dismiss(documents.list());
    else if (act === 'docs-more') {
      isWhole = true;
      update();
      const next = list.children[SHOWN] as HTMLElement;
      next.tabIndex = -1; // not one of its buttons: a key that is held would press it
      next.focus();
    } else if (doc && act === 'doc-analyze') documents.analyze(doc);
    else if (doc) documents.dismiss([doc]);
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

function headHtml(count: number): string {
  const say = (name: string) => escapeHtml(translatePlural(`dashdocs.${name}`, count));
  const tip = escapeHtml(translate('dashdocs.dismissAllTip'));
  const all = `<button type="button" class="btn-ghost btn-sm" data-act="docs-dismiss" title="${tip}">${escapeHtml(translate('dashdocs.dismissAll'))}</button>`;
  return `<b>${say('title')}</b><span class="dash-w-sub">${say('sub')}</span>${count > 1 ? all : ''}`;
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
