// The list of proposals as markup: a row is one sentence, what changes and then why.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { DISCARD } from '../../common/inbox/triage.ts';
import { isFree, type ReviewFilter, type ReviewList, ROWS_SHOWN } from '../../common/list.ts';
import { isCheckable, itemsOf, splitTitle } from '../../common/queue.ts';
import { REVIEW_SOURCES, type ReviewItem, type ReviewKind } from '../../common/sources.ts';
import { type InboxNote, NOTES_A_CALL } from '../inbox/source.ts';
import type { LinkPlan } from '../links/source.ts';
import type { ArrangedBatch } from '../moves/source.ts';
import { parseReasons, reasonText } from './reasons.ts';

export interface QueueView extends ReviewList {
  /** What a search for links would do; null when nobody knows. */
  weavable: LinkPlan | null;
  /** The links of some notes only: how these are called. */
  scope: string | null;
}

const EMPTY_TEXTS: Readonly<Record<ReviewKind, string>> = {
  ia: 'review.empty.ia',
  classer: 'inboxTriage.list.emptyOk',
  fusionner: 'dups.empty',
  ranger: 'reorg.tidyTitle',
  lier: 'vlink.emptyTitle',
};

export function text(key: string, values?: Record<string, string | number>): string {
  return escapeHtml(translate(key, values));
}

export function plural(key: string, count: number): string {
  return escapeHtml(translatePlural(key, count));
}

/** An id as an attribute can hold it: that of a merge has a NUL in it. */
export function idAttribute(id: string): string {
  return escapeHtml(id.replaceAll('\0', '␞'));
}

export function idFromAttribute(value: string): string {
  return value.replaceAll('␞', '\0');
}

export function filterLabel(filter: ReviewFilter): string {
  if (filter === 'tout') return translate('review.filter.all');
  if (filter === 'ignorees') return translate('review.filter.ignored');
  return translate(`review.kind.${filter}`);
}

export function queueHtml(view: QueueView): string {
  const { queue, filter } = view;
  if (filter !== 'tout') return sectionHtml(view, filter as ReviewKind);
  const isShown = (kind: ReviewKind) =>
    kind === 'lier' ||
    itemsOf(queue, kind).length > 0 ||
    (kind !== 'ia' && queue.sources[kind].status !== 'ready');
  const isNothing = REVIEW_SOURCES.every(
    (kind) =>
      kind === 'lier' ||
      (queue.sources[kind].status === 'ready' && itemsOf(queue, kind).length === 0),
  );
  const nothing = isNothing
    ? `<div class="ui-empty rv-none" data-item="none"><b>${text('review.empty.allTitle')}</b><p>${text('review.empty.allBody')}</p></div>`
    : '';
  return (
    nothing +
    REVIEW_SOURCES.filter(isShown)
      .map((kind) => sectionHtml(view, kind))
      .join('')
  );
}

function sectionHtml(view: QueueView, kind: ReviewKind): string {
  return `<section class="rv-group" data-item="${kind}">${headHtml(view, kind)}${bodyHtml(view, kind)}</section>`;
}

function headHtml({ queue, scope }: QueueView, kind: ReviewKind): string {
  const { status, note } = queue.sources[kind];
  const items = itemsOf(queue, kind);
  const isKnown = status === 'ready' || items.length > 0;
  let count = isKnown ? plural(`review.group.${kind}`, items.length) : '';
  let hint = kind === 'fusionner' ? text('review.group.fusionner.act') : '';
  if (kind === 'ranger') {
    const moves = items.reduce(
      (sum, { ref }) => sum + (ref as ArrangedBatch).batch.moves.length,
      0,
    );
    const parts = [
      plural('review.group.ranger.lots', items.length),
      plural('review.group.ranger.moves', moves),
    ];
    count = isKnown ? parts.join(' · ') : '';
    hint = text('review.group.ranger.act');
  }
  if (kind === 'lier') {
    if (status !== 'ready') count = text('review.group.lier.sub');
    if (scope !== null) hint = text('review.scope', { scope });
  }
  const remarks = parseReasons(note).filter(({ code }) => code !== 'classer:needs-gesture');
  if (status === 'ready' && remarks.length > 0) {
    const said = remarks.map(({ code, value }) => reasonText(value ? `${code}:${value}` : code));
    hint = escapeHtml(said.join(' · '));
  }
  if (status === 'loading' && kind !== 'lier' && items.length > 0) {
    const isSorting = kind === 'classer' && items.some(({ batchable }) => !batchable);
    hint = text(isSorting ? 'review.classify.running' : 'review.group.refreshing');
  }
  return `<header class="rv-group-h"><span><b>${text(`review.kind.${kind}`)}</b>${count}</span>${hint && `<span class="hint">${hint}</span>`}</header>`;
}

function bodyHtml(view: QueueView, kind: ReviewKind): string {
  const { queue, filter } = view;
  const { status, error = '', retry, note } = queue.sources[kind];
  const items = itemsOf(queue, kind);
  if (kind !== 'lier' && status === 'loading' && items.length === 0) {
    return `<div class="rv-ask"><p>${text('review.group.loading')}</p></div>`;
  }
  if (status === 'error') {
    const said = text('review.group.error', { reason: reasonText(error) });
    return askHtml(said, retry ? 'retry' : '', text('review.retry'), kind);
  }
  if (kind === 'lier' && status !== 'ready') return linkPromptHtml(view);
  const shown = view.shown.get(kind) ?? ROWS_SHOWN;
  const rows = items.slice(0, shown).map((item) => rowHtml(view, item));
  rows.push(moreHtml(kind, items.length - shown));
  // Whether links are missing is known once all notes were looked at.
  const isJudged = kind !== 'lier' || note?.includes('lier:complete');
  const isEmpty = items.length === 0 && filter === kind && isJudged;
  const empty = isEmpty ? `<p class="rv-empty">${text(EMPTY_TEXTS[kind])}</p>` : '';
  const isWaiting = kind === 'classer' && note?.includes('classer:needs-gesture');
  const prompt = isWaiting ? classifyPromptHtml(items) : '';
  const again =
    kind === 'lier'
      ? `<div class="rv-ask"><button type="button" class="btn-secondary btn-sm" data-rv="search">${text('review.pending.relaunch')}</button></div>`
      : '';
  return prompt + rows.join('') + empty + again;
}

function moreHtml(kind: ReviewFilter, rest: number): string {
  if (rest <= 0) return '';
  const more = text('review.more', { n: Math.min(rest, ROWS_SHOWN) });
  return `<button type="button" class="btn-ghost btn-sm rv-more" data-rv="more" data-kind="${kind}">${more}</button>`;
}

function askHtml(said: string, action: string, label: string, kind: ReviewKind): string {
  const button = action
    ? `<button type="button" class="btn-secondary btn-sm" data-rv="${action}" data-kind="${kind}">${label}</button>`
    : '';
  return `<div class="rv-ask"><p>${said}</p>${button}</div>`;
}

function classifyPromptHtml(items: readonly ReviewItem[]): string {
  const count = items.filter(({ ref }) => !(ref as InboxNote).destination).length;
  const body =
    count > NOTES_A_CALL
      ? text('review.classify.bodyLarge', { n: count, some: NOTES_A_CALL })
      : plural('review.classify.body', count);
  const said = `<b>${text('review.classify.title')}</b><br>${body}`;
  return askHtml(said, 'classify', text('review.classify.go'), 'classer');
}

function linkPromptHtml({ queue, weavable }: QueueView): string {
  if (queue.sources.lier.status === 'loading') {
    return askHtml(text('review.pending.searching'), 'stop', text('review.pending.stop'), 'lier');
  }
  const search = text('review.pending.search');
  if (weavable === null) {
    return askHtml(text('review.pending.bodyUnknown', { max: 12 }), 'search', search, 'lier');
  }
  const { notes, isWaiting } = weavable;
  if (notes > 0) return askHtml(plural('review.pending.body', notes), 'search', search, 'lier');
  return isWaiting
    ? askHtml(text('review.pending.bodyWaiting'), 'search', text('review.pending.show'), 'lier')
    : askHtml(text('review.pending.bodyNone'), '', '', 'lier');
}

function rowHtml(view: QueueView, item: ReviewItem): string {
  const { queue, checked, focused, busy, failures } = view;
  const { id, kind, title, reason, confidence } = item;
  const { main, arrow = '', target: place = '' } = splitTitle(title);
  const target = isUnwanted(item) ? translate('review.pv.discard') : place;
  const isStale = queue.stale.has(id);
  const canCheck = isCheckable(queue, item) && isFree(view, item);
  const isChecked = canCheck && checked.has(id);
  const name = { name: main };
  const box = canCheck
    ? `<button type="button" class="ui-check${isChecked ? ' on' : ''}" role="checkbox" tabindex="-1" data-rv="check" aria-checked="${isChecked}" aria-label="${text('review.row.check', name)}"></button>`
    : `<span class="ui-check rv-inert" title="${text(inertReason(view, item))}"></span>`;
  const isUnplaced = kind === 'classer' && !(ref(item) as InboxNote).destination;
  const why = isStale
    ? text('review.row.stale')
    : isUnplaced
      ? text('review.row.unclassified')
      : escapeHtml(reason);
  const batch = kind === 'ranger' ? (ref(item) as ArrangedBatch).batch : undefined;
  const meta = [
    ...(confidence === undefined ? [] : [`${Math.round(confidence * 100)} %`]),
    ...(batch ? [plural('reorg.count', batch.moves.length)] : []),
  ];
  const failure = failures.get(id);
  return `<div class="rv-row${isStale ? ' stale' : ''}${busy.has(id) ? ' writing' : ''}" role="option" aria-selected="${isChecked}"${id === focused ? ' aria-current="true"' : ''} data-id="${idAttribute(id)}">
    ${kind === 'fusionner' ? '' : box}
    <div class="rv-what" title="${escapeHtml(title)}">${escapeHtml(main)}${target && ` <span>${arrow} ${escapeHtml(target)}</span>`}</div>
    ${meta.length > 0 ? `<div class="rv-meta">${meta.join(' · ')}</div>` : ''}
    <div class="ui-sub rv-why" title="${why}">${why}</div>
    ${batch?.createsFolder ? `<div class="rv-new-dir">${text('reorg.batch.newFolder')}</div>` : ''}
    ${failure ? `<p class="rv-fail">${escapeHtml(reasonText(failure))}</p>` : ''}
    <button type="button" class="btn-ghost btn-sm rv-ignore" tabindex="-1" data-rv="ignore" aria-label="${text('review.row.ignoreNamed', name)}"${busy.has(id) ? ' disabled' : ''}>${text('review.row.ignore')}</button>
  </div>`;
}

function ref({ ref }: ReviewItem): unknown {
  return ref;
}

function isUnwanted(item: ReviewItem): boolean {
  return item.kind === 'classer' && (ref(item) as InboxNote).destination === DISCARD;
}

function inertReason(view: QueueView, item: ReviewItem): string {
  const { kind } = item;
  if (!isFree(view, item)) return 'review.group.refreshing';
  if (isUnwanted(item)) return 'review.code.discard';
  return kind === 'fusionner' ? 'review.row.noBatch' : 'review.row.unclassified';
}

export interface IgnoredEntry {
  id: string;
  kind: ReviewKind;
  title: string;
  pair?: { a: string; b: string };
}

export function ignoredHtml(entries: readonly IgnoredEntry[], shown: number): string {
  if (entries.length === 0) return `<p class="rv-empty">${text('review.empty.ignored')}</p>`;
  const rows = entries.slice(0, shown).map(({ id, kind, title }) => {
    const { main, arrow = '', target = '' } = splitTitle(title);
    return `<div class="rv-row ign" data-id="${idAttribute(id)}"><div class="rv-what">${escapeHtml(main)}${target && ` <span>${arrow} ${escapeHtml(target)}</span>`}</div><div class="ui-sub rv-why">${text(`review.kind.${kind}`)}</div><button type="button" class="btn-ghost btn-sm" data-rv="restore">${text('review.row.restore')}</button></div>`;
  });
  rows.push(moreHtml('ignorees', entries.length - shown));
  return `<section class="rv-group" data-item="ignored">${rows.join('')}</section>`;
}

/** What was just done, with its way back. */
export interface DoneBanner {
  /** What stands before the name. */
  prefix?: string;
  text: string;
  open?: string;
  canUndo: boolean;
  /** Markup about what was changed since. */
  drift?: string | undefined;
}

export function doneHtml(all: readonly DoneBanner[], flash: string, isWriting: boolean): string {
  if (all.length === 0 && !flash) return '';
  const lines = all.map((done, at) => doneLineHtml(done, at, isWriting)).join('');
  return `<div class="rv-done" role="status">${lines}${flash && `<p>${escapeHtml(flash)}</p>`}</div>`;
}

function doneLineHtml(done: DoneBanner, at: number, isWriting: boolean): string {
  const { prefix, open, canUndo, drift = '' } = done;
  const openButton =
    open === undefined
      ? ''
      : `<button type="button" class="btn-ghost btn-sm" data-rv="open-done">${text('review.done.open')}</button>`;
  const undo = canUndo
    ? `<button type="button" class="btn-secondary btn-sm" data-rv="undo"${isWriting ? ' disabled' : ''}>${text('review.done.undo')}</button>`
    : '';
  const name = escapeHtml(done.text);
  const said = prefix ? `${text(prefix)} <b>${name}</b>` : name;
  return `<div data-done="${at}"><div class="rv-done-line">${iconHtml('check')}<span>${said}</span>${openButton}${undo}</div>${drift}</div>`;
}
