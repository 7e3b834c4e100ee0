// A few words about a conversation, with what can be done about it.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';

export interface NoticeButton {
  /** Of its text. */
  key: string;
  onClick(button: HTMLButtonElement): void;
}

export interface NoticeOptions {
  /** Read out at once. */
  isUrgent?: boolean;
  className?: string;
}

export function createNotice(
  text: string,
  buttons: readonly NoticeButton[] = [],
  { isUrgent = false, className = '' }: NoticeOptions = {},
): HTMLElement {
  const notice = createElement(`
    <div class="kchat-notice ${className}" role="${isUrgent ? 'alert' : 'status'}">
      <p class="kchat-notice-text"></p>
    </div>`);
  if (text) notice.firstElementChild!.textContent = text;
  else notice.firstElementChild!.remove();
  if (buttons.length === 0) return notice;
  const row = createElement('<div class="kchat-notice-actions"></div>');
  for (const [at, { key, onClick }] of buttons.entries()) {
    const look = at === 0 ? 'btn-secondary' : 'btn-ghost';
    const button = createElement<HTMLButtonElement>(
      `<button type="button" class="kchat-notice-btn ${look} btn-sm" data-i18n="${key}"></button>`,
    );
    button.addEventListener('click', () => onClick(button));
    row.append(button);
  }
  notice.append(row);
  return notice;
}

/** A turn that ended without its answer, or with less. `text` is empty when its message explains it. */
export function failureNotice(
  text: string,
  openSettings: () => void,
  retry: () => void,
): HTMLElement {
  return createNotice(
    text,
    [
      { key: 'rail.settings.label', onClick: openSettings },
      { key: 'common.retry', onClick: retry },
    ],
    { isUrgent: true, className: 'kchat-turn-failure' },
  );
}

/** Orvane cannot do that yet: whoever misses it can say so. */
export function missingFunctionNotice(): HTMLElement {
  const tell = { key: 'actions.guide.feedback', onClick: () => eventBus.emit('feedback:open', {}) };
  return createNotice(translate('actions.guide.feedbackHint'), [tell], {
    className: 'kchat-notice-missing',
  });
}
