// One proposal in full, with what can be done about it. Plain is what stands in the notes, dashed what
// would be written.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import type { MoveCheck } from '#contract/channels/vault-scans.ts';
import { readHostHtml } from '#features/rendering/page/read-mode.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { baseName, noteBaseName, parentPath } from '#vault/common/paths/entries.ts';
import type { ArrangedMove } from '../../common/moves/arrangement.ts';
import type { ReviewItem } from '../../common/sources.ts';
import type { InboxNote } from '../inbox/source.ts';
import { scoreLevel } from '../links/ranking.ts';
import type { ProposedLink } from '../links/source.ts';
import type { ArrangedBatch } from '../moves/source.ts';
import type { CaptureItem } from '../proposals/captures.ts';
import { parseReason, reasonText } from './reasons.ts';
import { plural, text } from './rows.ts';

export interface PreviewState {
  isBusy: boolean;
  /** Something else is being written. */
  isWriting: boolean;
  failure: string | undefined;
  /** Of a batch: its place among the others, from 1. */
  lot: { i: number; n: number };
  check: MoveCheck | null;
  /** Notes of a batch that are shown. */
  lines: number;
  /** Shown until the note itself is there. */
  excerpt: string;
}

/** A merge has a workbench of its own. */
export function previewHtml(item: ReviewItem | undefined, state: PreviewState): string {
  if (!item) return `<p class="rv-choose">${text('review.pv.empty')}</p>`;
  if (item.kind === 'classer') return inboxHtml(item.ref as InboxNote, state);
  if (item.kind === 'ia') return captureHtml(item as CaptureItem, state);
  if (item.kind === 'lier') return linkHtml(item.ref as ProposedLink, item, state);
  return item.kind === 'ranger' ? batchHtml(item, state) : '';
}

function headHtml(kicker: string, title: string, reason = ''): string {
  return `<header class="rv-pv-head"><p class="rv-kicker">${escapeHtml(kicker)}</p><h2 class="ui-headline">${escapeHtml(title)}</h2>${reason && `<p>${escapeHtml(reason)}</p>`}</header>`;
}

function folderLabel(path: string): string {
  return parentPath(path) || text('reorg.root');
}

function failureHtml({ failure }: PreviewState): string {
  if (!failure) return '';
  const { code, value } = parseReason(failure);
  const free =
    code === 'classer:conflict' && value
      ? ` <button type="button" class="btn-secondary btn-sm" data-act="use-free" data-title="${escapeHtml(value)}">${text('inboxTriage.action.useFree', { title: value })}</button>`
      : '';
  return `<p class="rv-fail" role="alert">${escapeHtml(reasonText(failure))}${free}</p>`;
}

interface Action {
  act: string;
  label: string;
  look?: string;
  path?: string;
  title?: string;
}

function buttonHtml({ act, label, look = 'btn-ghost', path, title }: Action, off: boolean): string {
  const key = act === 'validate' ? ' <kbd>↵</kbd>' : '';
  return `<button type="button" class="${look}" data-act="${act}"${path === undefined ? '' : ` data-path="${escapeHtml(path)}"`}${title ? ` title="${text(title)}"` : ''}${off ? ' disabled' : ''}>${text(label)}${key}</button>`;
}

function inboxHtml(
  { path, destination, title, rationale }: InboxNote,
  state: PreviewState,
): string {
  const { isBusy, isWriting, excerpt } = state;
  const off = isBusy ? ' disabled' : '';
  const name = noteBaseName(path);
  const field = (key: 'destination' | 'title', value: string) => {
    const label =
      key === 'destination' ? 'inboxTriage.field.destinationLabel' : 'inboxTriage.field.title';
    const named = text(`inboxTriage.field.${key}Named`, { name });
    const hint = text(`inboxTriage.field.${key}`);
    return `<label><span class="ui-label">${text(label)}</span><input class="ctl-field" data-field="${key}" value="${escapeHtml(value)}" placeholder="${hint}" aria-label="${named}" spellcheck="false"${off}></label>`;
  };
  return `${headHtml(folderLabel(path), name, rationale)}
    ${readHostHtml('rv-read', path, excerpt)}
    <div class="ui-proposed rv-fields">${field('destination', destination)}${field('title', title)}</div>
    ${failureHtml(state)}
    <div class="rv-acts">${buttonHtml({ act: 'validate', label: 'review.pv.validate', look: 'btn-secondary' }, isBusy || isWriting)}${buttonHtml({ act: 'read', label: 'review.pv.read', path }, false)}${buttonHtml({ act: 'ignore', label: 'review.row.ignore' }, isBusy)}<span class="gap"></span>${buttonHtml({ act: 'discard', label: 'review.pv.discard', title: 'review.pv.discardHint' }, isBusy)}</div>`;
}

function captureHtml({ title, reason, ref }: CaptureItem, state: PreviewState): string {
  const { path, content } = ref.note;
  const body = frontmatterBody(content).replace(/^[\r\n]+/, '');
  const isOff = state.isBusy || state.isWriting;
  return `${headHtml(folderLabel(path), title, reason)}
    <p class="rv-file">${text('review.pv.ia.note', { name: baseName(path) })}</p>
    <pre class="ui-proposed rv-note">${escapeHtml(body)}</pre>
    ${failureHtml(state)}
    <div class="rv-acts">${buttonHtml({ act: 'validate', label: 'assist.accept', look: 'btn-primary' }, isOff)}${buttonHtml({ act: 'ignore', label: 'assist.refuse' }, state.isBusy)}</div>`;
}

function linkHtml(
  { source, sourceTitle, target }: ProposedLink,
  item: ReviewItem,
  state: PreviewState,
): string {
  const { confidence } = item;
  const isOff = state.isBusy || state.isWriting;
  const level = confidence === undefined ? undefined : scoreLevel(confidence);
  const gauge = level
    ? `<span class="rv-gauge rv-gauge-${level}" title="${text('vlink.scoreTip')}"><i></i><i></i><i></i>${text(`vlink.score.${level}`)} · ${Math.round(confidence! * 100)} %</span>`
    : '';
  const folder =
    target.path === null ? '' : `<small>${escapeHtml(folderLabel(target.path))}</small>`;
  return `${headHtml(folderLabel(source), sourceTitle)}
    <p class="rv-file">${text('review.pv.target')}</p>
    <div class="ui-proposed rv-target">${iconHtml('link')}<b>${escapeHtml(target.title)}</b>${gauge}${folder}<p>${target.reason ? escapeHtml(target.reason) : text('vlink.reasonFallback')}</p></div>
    ${failureHtml(state)}
    <div class="rv-acts">${buttonHtml({ act: 'validate', label: 'review.pv.validateLink', look: 'btn-primary' }, isOff)}${buttonHtml({ act: 'read', label: 'review.pv.read', path: source }, false)}${buttonHtml({ act: 'ignore', label: 'review.row.ignore' }, state.isBusy)}</div>`;
}

function batchHtml({ title, reason, ref }: ReviewItem, state: PreviewState): string {
  const { batch, selected } = ref as ArrangedBatch;
  const { isBusy, isWriting, check, lines } = state;
  const isOff = isBusy || isWriting;
  const moves = batch.moves.slice(0, lines);
  const rest = batch.moves.length - moves.length;
  const more =
    rest > 0
      ? `<button type="button" class="btn-ghost btn-sm rv-more" data-act="open-lot">${text('review.more', { n: Math.min(rest, lines) })}</button>`
      : '';
  const leaving = moves.map((move) => {
    const isOn = selected.has(move.from);
    return `<li class="rv-line${isOn ? '' : ' off'}"><input type="checkbox" class="rv-line-chk" data-move="${escapeHtml(move.from)}"${isOn ? ' checked' : ''} aria-label="${text('reorg.lineAria')}"${isBusy ? ' disabled' : ''}><b title="${escapeHtml(move.from)}">${escapeHtml(noteBaseName(move.from))}</b><small class="ui-sub">${moveReason(move)}</small></li>`;
  });
  const arriving = moves.map(({ from, to }) =>
    selected.has(from)
      ? `<li class="rv-line" title="${escapeHtml(to)}"><i>+</i><span>${escapeHtml(noteBaseName(to))}</span></li>`
      : '<li class="rv-line off"></li>',
  );
  const newFolder = batch.createsFolder
    ? `<span class="ctl-chip">${text('reorg.batch.newFolder')}</span>`
    : '';
  const nothing =
    selected.size === 0
      ? `<p class="rv-integrity">${text('reorg.previewNone')}</p>`
      : checkHtml(check);
  return `${headHtml(text('review.pv.lot', state.lot), title, reason)}
    <div class="rv-acts rv-wide">${buttonHtml({ act: 'validate', label: 'review.pv.validateLot', look: 'btn-primary' }, isOff)}${buttonHtml({ act: 'ignore', label: 'review.row.ignore' }, isBusy)}<span class="gap"></span><span class="ui-hint">${text('review.group.ranger.act')}</span></div>
    ${nothing}${failureHtml(state)}
    <div class="rv-lot">
      <h3><label><input type="checkbox" data-all title="${text('reorg.allTip')}"${selected.size === batch.moves.length ? ' checked' : ''}${isBusy ? ' disabled' : ''}>${text('reorg.previewLeave')} <b>${escapeHtml(batch.from ?? text('reorg.root'))}</b></label></h3>
      <h3>${text('reorg.previewArrive')} <b>${escapeHtml(batch.target)}</b>${newFolder}</h3>
      <ul class="from">${leaving.join('')}</ul><ul class="ui-proposed">${arriving.join('')}</ul>
    </div>
    ${more}`;
}

function moveReason({ reason, evidence }: ArrangedMove): string {
  const { total = 0, inTarget = 0 } = evidence ?? {};
  if (reason === 'role-aligned') return text('reorg.why.rename');
  if (reason === 'root-to-home') return text('reorg.why.home', { n: inTarget, total });
  if (total === 0) return text('reorg.why.inboxNone');
  return total === 1 ? text('reorg.why.inboxOne') : text('reorg.why.inboxSplit', { total });
}

function checkHtml(check: MoveCheck | null): string {
  if (!check) return '';
  const { checked, rewritten, broken } = check;
  const parts = [
    plural('reorg.integrity.checked', checked),
    plural('reorg.integrity.rewritten', rewritten),
    broken > 0 ? plural('reorg.integrity.broken', broken) : text('reorg.integrity.none'),
  ];
  const icon = iconHtml(broken > 0 ? 'warn' : 'check');
  return `<p class="rv-integrity${broken > 0 ? ' err' : ''}" role="status">${icon}${parts.join(' · ')}</p>`;
}
