// A notice that waits for the user: a click anywhere on it does what it offers.

import { escapeHtml } from '#base/common/escape-html.ts';
import { createElement } from '#base/ui/markup.ts';
import { ensureToastStack, leaveStack, trimToastStack } from './stack.ts';

/**
 * The icon and the variant go into the markup as they are given. The texts are plain and get
 * escaped by showActionToast, so a caller that escaped them first would show the entities to the
 * user.
 */
export interface ActionToastOptions {
  /** A class of its own. */
  variant?: string;
  /** Markup. */
  icon: string;
  title: string;
  meta: string;
  /** What a click does. */
  actionLabel: string;
  closeLabel: string;
  onAction(): unknown;
  onClose?(): void;
}

/**
 * Nothing here starts a timer: the notice stays until a click, or until the caller uses the
 * returned close. Its data-persistent mark keeps trimToastStack from taking it away for a newer
 * notice.
 */
export function showActionToast(options: ActionToastOptions) {
  const { variant = '', icon, title, meta, actionLabel, closeLabel, onAction, onClose } = options;
  const el = createElement(`
    <div class="nn-toast action ${variant}" data-persistent="1">
      <div class="nn-toast-act" role="button" tabindex="0" aria-label="${escapeHtml(`${title}. ${actionLabel}`)}">
        <span class="nn-toast-icon" aria-hidden="true">${icon}</span>
        <div class="nn-toast-title">${escapeHtml(title)}</div>
        <em class="nn-toast-meta">${escapeHtml(meta)}</em>
      </div>
      <button type="button" class="toast-close" title="${escapeHtml(closeLabel)}" aria-label="${escapeHtml(closeLabel)}">×</button>
    </div>`);
  let isClosed = false;

  el.addEventListener('click', ({ target }) => {
    // After close the element stays in the page for the 280 ms of its exit, and a second click in
    // that time must not run the action again.
    if (isClosed) return;
    close();
    if ((target as Element).closest('.toast-close')) return onClose?.();
    try {
      // Only a synchronous throw lands in the catch below. A returned promise is not awaited, so
      // an async action has to handle its own failure.
      onAction();
    } catch (error) {
      console.error('[nn-toast] action', error);
    }
  });
  el.querySelector('.nn-toast-act')!.addEventListener('keydown', (event) => {
    if (!['Enter', ' '].includes((event as KeyboardEvent).key)) return;
    // Keeps Space from scrolling the page. The click is then sent to the whole notice, whose
    // closest('.toast-close') finds nothing, so it counts as the action and not as closing.
    event.preventDefault();
    el.click();
  });
  const stack = ensureToastStack();
  trimToastStack(stack);
  stack.append(el);
  // The class waits for a frame so that the entry can be animated. A notice closed before that
  // frame must not light up again, hence the toggle on isClosed.
  requestAnimationFrame(() => el.classList.toggle('on', !isClosed));
  return { el, close };

  function close(): void {
    if (isClosed) return;
    isClosed = true;
    leaveStack(el);
  }
}
