// What Kivo would like to do, and the two buttons that decide it. Nothing is written before the yes.

import './approval.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { matchShortcut } from '#base/common/shortcuts.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { createElement } from '#base/ui/markup.ts';
import type { PendingAction, ToolProposal } from '#features/commands/common/tool-records.ts';
import { recordOutcomeEpisode, recordRefusalEpisode } from '#features/memory/page/client.ts';
import type { ChatController } from '../controller/types.ts';
import { type EditPreview, editCountText, renderEditCard } from './edit-card.ts';
import { focusOf } from './pass-focus.ts';
import { createCardPrivacy } from './privacy.ts';
import type { UndoButton } from './trace.ts';

/** An edit of a note carries what it changes. */
export type ShownProposal = ToolProposal & { edit?: EditPreview };

interface Surroundings {
  /** Whether the conversation is still about what it was about when the card came. */
  isCurrent(): boolean;
  /** Says it in the conversation too, which is saved; the card is not. */
  addNote(text: string): void;
}

export interface ApprovalOptions extends Surroundings, Pick<ChatController, 'approve' | 'reject'> {
  /** A note was changed; with the id of its entry in the history it can be taken back. */
  onWritten(path: string, actionId: string | undefined): UndoButton | undefined;
}

export function createApprovalCard(
  proposal: ShownProposal,
  { isCurrent, addNote, approve, reject, onWritten }: ApprovalOptions,
): HTMLElement {
  const { target, edit, title } = proposal;
  const isEdit = edit !== undefined && target.kind === 'vault';
  /** A quiz at its end, or a text in place of the one it has. */
  const changesNote = isEdit || (proposal.kind === 'note' && Boolean(proposal.baseHash));
  const isProfile = target.kind === 'identity';
  const domain = isProfile ? domainName(target.domain) : '';
  const where = [targetText(proposal), ...(isEdit ? [editCountText(edit)] : [])].join(' · ');
  const card = createCard({
    kind: `kivoChat.approve.kind.${changesNote ? 'edit' : proposal.kind}`,
    title: domain || proposal.title,
    summary: proposal.summary,
    target: where,
    yes: `kivoChat.approve.${isEdit ? 'apply' : 'accept'}`,
    no: 'kivoChat.approve.refuse',
  });
  card.dom.classList.toggle('kchat-approval-edit', isEdit);
  if (isEdit)
    card.dom.querySelector('.kchat-approve-yes')!.classList.replace('btn-secondary', 'btn-primary');
  if (isEdit) card.addBody(renderEditCard(edit));
  else if (proposal.preview) card.addBody(previewElement(proposal.preview));
  const privacy = createCardPrivacy(proposal);
  card.addBody(privacy.dom);

  card.onYes(async () => {
    if (!isCurrent()) return refuse('kivoChat.approve.changedSinceProposal');
    const result = await approve(proposal, privacy.madeFrom()).catch((error) => ({
      ok: false as const,
      error,
      canRetry: true,
    }));
    if (!result.ok) {
      if (result.error === 'note_changed_since_proposal') {
        return refuse('kivoChat.approve.changedSinceProposal');
      }
      const failure = refuse('kivoChat.approve.failed', { error: wordsOf(result.error) });
      return { ...failure, canRetry: result.canRetry };
    }
    void recordOutcomeEpisode(`Proposition appliquée : ${title}`, 'proposal', { ref: where });
    const values = { target: domain || result.written };
    if (result.inEditor) {
      addNote(translate('kivoChat.edit.appliedInEditorNote', values));
      const verdict = translate('kivoChat.edit.appliedInEditor');
      const { takeBack } = result;
      return {
        isDone: true,
        verdict,
        takeBack:
          takeBack &&
          (() => {
            const isBack = takeBack();
            if (isBack) addNote(translate('kivoChat.approve.undone', values));
            return isBack;
          }),
      };
    }
    const undoButton =
      target.kind === 'vault' ? onWritten(result.written, result.actionId) : undefined;
    addNote(translate(`kivoChat.approve.${isProfile ? 'identityWritten' : 'written'}`, values));
    const verdict = translate('kivoChat.approve.done', values);
    return { isDone: true, verdict, undoButton, more: await privacy.written(result.written) };
  });
  card.onNo(async () => {
    void recordRefusalEpisode(`Proposition refusée : ${title}`, 'proposal', { ref: where });
    addNote(translate(`kivoChat.approve.${isProfile ? 'identityRefusedNote' : 'refusedNote'}`));
    const result = await reject(proposal).catch((error) => ({ ok: false as const, error }));
    if (result.ok) return refuse('kivoChat.approve.refusedDone');
    return refuse('kivoChat.approve.refuseFailed', { error: wordsOf(result.error) });
  });
  return card.dom;
}

export interface ActionOptions extends Surroundings {
  confirm(token: string): Promise<{ ok: boolean; message: string }>;
  reject(token: string): void;
}

/** An action of the application that waits for a yes. */
export function renderActionCard(
  { token, actionId, trust, title, description, params }: PendingAction,
  { isCurrent, addNote, confirm, reject }: ActionOptions,
): HTMLElement {
  const isDestructive = trust === 'destructive';
  const card = createCard({
    kind: `actions.confirm.kind.${trust}`,
    title,
    summary: description,
    target: Object.values(params).map(String).join(' · '),
    yes: `actions.confirm.${isDestructive ? 'yesDestructive' : 'yes'}`,
    no: 'actions.confirm.no',
  });
  card.dom.classList.add('kchat-action-card');
  card.dom.classList.toggle('kchat-action-danger', isDestructive);
  Object.assign(card.dom.dataset, { actionId, trust });
  card.onYes(async () => {
    if (!isCurrent()) return refuse('actions.confirm.expired');
    const result = await confirm(token).catch(() => null);
    if (!result) return refuse('actions.result.failed');
    if (!result.ok) return { isDone: false, verdict: result.message };
    addNote(result.message);
    return { isDone: true, verdict: translate('actions.confirm.done') };
  });
  card.onNo(async () => {
    reject(token);
    addNote(translate('actions.confirm.refusedNote', { title }));
    return refuse('actions.confirm.refused');
  });
  return card.dom;
}

/** A bare code says nothing to anybody. */
function wordsOf(error: unknown): string {
  const words = ipcErrorMessage(error);
  return /^\w+$/.test(words) ? translate('ipcError.UNKNOWN') : words;
}

interface Verdict {
  isDone: boolean;
  verdict: string;
  /** Nothing is decided: both buttons stay. */
  canRetry?: boolean | undefined;
  undoButton?: UndoButton | undefined;
  /** By the keys that the verdict names, pressed where it stands; false when that is no longer possible. */
  takeBack?: (() => boolean) | undefined;
  /** What else there is to say of it. */
  more?: HTMLElement | undefined;
}

function refuse(key: string, values?: Record<string, string>): Verdict {
  return { isDone: false, verdict: translate(key, values) };
}

interface CardTexts {
  title: string;
  summary: string;
  /** Empty for none. */
  target: string;
  /** Keys of texts. */
  kind: string;
  yes: string;
  no: string;
}

/** Both buttons stop at the first click; what they answer ends the card, unless it may be tried again. */
function createCard({ title, summary, target, kind, yes, no }: CardTexts) {
  const dom = createElement(`
    <div class="kchat-approval ui-proposed">
      <div class="kchat-approval-head">
        <span class="kchat-approval-title">${escapeHtml(title)}</span>
        <span class="kchat-approval-kind" data-i18n="${kind}"></span>
      </div>
      ${summary && summary !== title ? `<div class="kchat-approval-summary">${escapeHtml(summary)}</div>` : ''}
      ${target && !summary.includes(target) ? `<div class="kchat-approval-target">${escapeHtml(target)}</div>` : ''}
      <div class="kchat-approval-actions">
        <button type="button" class="kchat-approve-yes btn-secondary btn-sm" data-i18n="${yes}"></button>
        <button type="button" class="kchat-approve-no btn-ghost btn-sm" data-i18n="${no}"></button>
      </div>
      <div class="kchat-approval-verdict" role="status" tabindex="-1" hidden></div>
    </div>`);
  const actions = dom.querySelector<HTMLElement>('.kchat-approval-actions')!;
  const buttons = [...actions.querySelectorAll('button')] as [HTMLButtonElement, HTMLButtonElement];
  const verdictLine = dom.querySelector<HTMLElement>('.kchat-approval-verdict')!;

  function decide(button: HTMLButtonElement, answer: () => Promise<Verdict>): void {
    button.addEventListener('click', async () => {
      const passFocus = focusOf(button);
      for (const each of buttons) each.disabled = true;
      const { isDone, verdict, canRetry, undoButton, takeBack, more } = await answer();
      if (canRetry) {
        for (const each of buttons) each.disabled = false;
        verdictLine.textContent = verdict;
        verdictLine.hidden = false;
        verdictLine.scrollIntoView({ block: 'nearest' });
        return passFocus(button);
      }
      dom.classList.add(isDone ? 'done' : 'refused');
      verdictLine.innerHTML = `${isDone ? iconHtml('check') : ''}<span></span>`;
      verdictLine.lastElementChild!.textContent = verdict;
      if (undoButton) {
        const status = createElement('<span class="kchat-approval-undone"></span>');
        verdictLine.append(undoButton('kchat-approval-undo', status), status);
      }
      if (more) verdictLine.append(more);
      verdictLine.addEventListener('keydown', (event) => {
        if (!takeBack || !matchShortcut(event, 'mod+Z')) return;
        event.preventDefault(); // the browser would change what was last written in the question
        if (!takeBack()) return;
        verdictLine.querySelector('.tx-ic')?.remove();
        verdictLine.lastElementChild!.textContent = translate('registry.undone');
      });
      verdictLine.hidden = false;
      passFocus(verdictLine);
    });
  }

  return {
    dom,
    addBody: (body: HTMLElement) => actions.before(body),
    onYes: (answer: () => Promise<Verdict>) => decide(buttons[0], answer),
    onNo: (answer: () => Promise<Verdict>) => decide(buttons[1], answer),
  };
}

function previewElement(text: string): HTMLElement {
  const preview = createElement('<pre class="kchat-approval-preview"></pre>');
  preview.textContent = text;
  return preview;
}

function targetText({ target }: ToolProposal): string {
  if (target.kind === 'vault') return target.path;
  if (target.kind === 'deck') return target.deckTitle;
  return translate('kivoChat.approve.identityTarget', { domain: domainName(target.domain) });
}

function domainName(slug: string): string {
  return translate(`kivoChat.domain.${slug}`);
}
