// How a conversation is drawn: questions, answers, and the small tools that go with them.

import './messages.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { createCopyButton } from '#features/rendering/page/copy.ts';
import { enhanceRenderedNote } from '#features/rendering/page/enhance.ts';
import { makeWikilinksReachable } from '#features/rendering/page/read-mode.ts';
import type { ChatArtifact, ChatMessage } from '#vault/common/chat-note.ts';

export interface AnswerTools {
  regenerate?(): void;
  deepen?(): void;
}

export interface MessageActions extends Required<AnswerTools> {
  /** Takes the last question back into the field. */
  edit(): void;
  reopenArtifact?: ((kind: 'page' | 'code', artifact: ChatArtifact) => void) | undefined;
}

function questionElement({ content, attachments = [] }: ChatMessage): HTMLElement {
  const chips = attachments.map(
    ({ name, chars }) =>
      `<span class="kchat-attach ctl-chip" title="${escapeHtml(translate('kivoChat.attach.size', { n: chars }))}"><span class="kchat-attach-name">${escapeHtml(name)}</span></span>`,
  );
  return createElement(`
    <div class="kchat-msg kchat-msg-user">
      <div class="kchat-msg-role"><span data-i18n="kivoChat.you"></span></div>
      <div class="kchat-msg-content kchat-msg-plain">${escapeHtml(content)}</div>
      ${chips.length > 0 ? `<div class="kchat-msg-attachments kchat-sources">${chips.join('')}</div>` : ''}
    </div>`);
}

/** An answer that may still be coming. */
export function createAnswer() {
  const dom = createElement(`
    <div class="kchat-msg kchat-msg-kivo">
      <div class="kchat-msg-role"><span data-i18n="kivoChat.kivo"></span></div>
      <div class="kchat-msg-content md-rendered zr-content"></div>
    </div>`);
  const role = dom.querySelector('.kchat-msg-role')!;
  const content = dom.querySelector<HTMLElement>('.kchat-msg-content')!;

  return {
    dom,
    content,
    /** What stands there already keeps its place, and what is selected in it. */
    write(text: string): void {
      redrawMarkup(content, renderMarkdown(text));
    },
    /** The text is whole: code, formulas and long quotes get what belongs to them. */
    finish(text: string): void {
      this.write(text);
      enhanceRenderedNote(content, { animate: false });
      makeWikilinksReachable(content);
      for (const code of content.querySelectorAll('pre > code')) code.classList.add('kchat-code');
    },
    addTools(text: string, { regenerate, deepen }: AnswerTools = {}): void {
      const tools = createElement('<div class="kchat-msg-tools"></div>');
      if (deepen) {
        const markup = `<button type="button" class="kchat-deepen btn-ghost btn-sm" data-kivo-deepen="true" data-i18n="kivoChat.effort.deepen"></button>`;
        tools.append(button(markup, deepen));
      }
      if (regenerate) {
        tools.append(iconButton('kchat-regen', 'reset', 'kivoChat.regenerate', regenerate));
      }
      const copy = { label: translate('ui.copyReply'), className: 'kchat-copy btn-icon btn-sm' };
      tools.append(createCopyButton(() => text, { ...copy, baseClass: 'kchat-icon-btn' }));
      role.append(tools);
    },
  };
}

/** A page or some code that was made opens again from here. */
export function artifactButton(
  { kind, artifact }: ChatMessage,
  reopen: MessageActions['reopenArtifact'],
): HTMLElement | null {
  if (!artifact || !reopen || (kind !== 'page' && kind !== 'code')) return null;
  const row = createElement('<div class="kchat-msg-actions"></div>');
  const label = kind === 'page' ? 'kivoChat.openPreview' : 'kivoChat.viewCode';
  const markup = `<button type="button" class="kchat-artifact-btn btn-secondary btn-sm" data-i18n="${label}"></button>`;
  row.append(button(markup, () => reopen(kind, artifact)));
  return row;
}

/** A message that is over. */
export function messageElement(
  message: ChatMessage,
  actions: MessageActions,
  { isLast = false } = {},
): HTMLElement {
  if (message.role === 'user') return questionElement(message);
  const answer = createAnswer();
  answer.finish(message.content);
  const reopen = artifactButton(message, actions.reopenArtifact);
  if (reopen) answer.dom.append(reopen);
  answer.addTools(message.content, isLast ? { regenerate: actions.regenerate } : {});
  return answer.dom;
}

/** Only the last question can be changed, and only the last answer given anew. */
export function refreshMessageTools(list: HTMLElement, edit: (() => void) | null): void {
  const messages = (kind: string) => [...list.querySelectorAll(`:scope > .kchat-msg-${kind}`)];
  for (const tools of list.querySelectorAll('.kchat-user-tools')) tools.remove();
  const question = messages('user').at(-1);
  if (question && edit) {
    const tools = createElement('<div class="kchat-msg-tools kchat-user-tools"></div>');
    tools.append(iconButton('kchat-edit', 'edit', 'kivoChat.edit', edit));
    question.querySelector('.kchat-msg-role')!.append(tools);
  }
  const answers = messages('kivo');
  for (const answer of answers) {
    const isLast = answer === answers.at(-1);
    answer.classList.toggle('kchat-msg-last', isLast);
    if (isLast) continue;
    // All of them ask the last question again.
    const again = answer.querySelectorAll('.kchat-regen, .kchat-deepen, .kchat-turn-failure');
    for (const tool of again) tool.remove();
  }
}

function iconButton(
  className: string,
  icon: Parameters<typeof iconHtml>[0],
  label: string,
  onClick: () => void,
): HTMLButtonElement {
  return button(
    `<button type="button" class="kchat-icon-btn ${className} btn-icon btn-sm" data-i18n-title="${label}" data-i18n-aria-label="${label}">${iconHtml(icon)}</button>`,
    onClick,
  );
}

function button(markup: string, onClick: () => void): HTMLButtonElement {
  const element = createElement<HTMLButtonElement>(markup);
  element.addEventListener('click', onClick);
  return element;
}
