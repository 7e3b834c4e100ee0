// Short outcomes in the corner of the window: anyone emits `toast:…` on the bus, this shows them.

import { iconHtml } from '../common/icons.ts';
import type { Toast } from '../page/bus-topics.ts';
import { eventBus } from '../page/event-bus.ts';
import { translate } from '../page/i18n.ts';
import { isTypingTarget } from '../page/typing.ts';
import { textElement } from './markup.ts';

export type ToastKind = keyof typeof TOAST_ICONS;

export interface ToastOptions extends Omit<Toast, 'message'> {
  /** Stays when others need room, and when it is clicked. */
  persistent?: boolean;
  /** Names the close button. */
  closeLabel?: string;
}

export type ToastStack = ReturnType<typeof createToastStack>;

const TOAST_MAX_VISIBLE = 3;
const TOAST_DURATION_MS = 4000;
const LEAVING_MS = 240;
const GAP_PX = 8;
/** Characters of a second line from which the action goes below it. */
const LONG_SUB = 30;

const TOAST_ICONS = {
  success: '✓',
  error: '✕',
  info: iconHtml('info'),
  warn: iconHtml('warn'),
} as const;

export function createToastStack() {
  const dom = document.createElement('div');
  dom.id = 'toasts';
  dom.className = 'toasts-root';
  dom.setAttribute('role', 'status');
  dom.ariaLive = 'polite';
  document.body.append(dom);
  keepWriting(dom);
  new ResizeObserver(reportHeight).observe(dom);

  /** On screen, oldest first; those on their way out stay until they are gone. */
  let shown: HTMLElement[] = [];
  let reported = 0;

  const showKind = (kind: ToastKind) => (message: string, options?: ToastOptions) =>
    show(message, kind, options);

  for (const kind of Object.keys(TOAST_ICONS) as ToastKind[]) {
    eventBus.on(`toast:${kind}`, ({ message, ...options }) => show(message, kind, options));
  }
  eventBus.on('toast:close', ({ key }) => {
    for (const toast of shown) if (toast.dataset.key === key) close(toast);
  });

  return {
    show,
    success: showKind('success'),
    error: showKind('error'),
    info: showKind('info'),
    warn: showKind('warn'),
    clear: () => shown.forEach(close),
  };

  function show(message: string, kind: ToastKind = 'info', options: ToastOptions = {}): void {
    const toast = buildToast(message, kind, options);
    const last = options.key && shown.find(({ dataset }) => dataset.key === options.key);
    if (!last) makeRoom();
    toast.addEventListener('click', (event) => {
      const target = event.target as Element;
      if (event.detail > 1 && target.closest('.toast-action')) return; // two clicks want one undo
      if (target.closest('.toast-more')) attempt(options.more?.onClick);
      else if (target.closest('.toast-action')) attempt(options.action?.onClick);
      else if (!target.closest('.toast-close') && (options.persistent || holdsSelection(toast))) {
        return;
      }
      close(toast);
    });
    if (last) {
      toast.classList.add('toast-on');
      last.replaceWith(toast);
      shown = shown.filter((other) => other !== last);
    } else {
      dom.append(toast);
      requestAnimationFrame(() => toast.classList.add('toast-on'));
    }
    shown.push(toast);
    const duration = options.duration ?? TOAST_DURATION_MS;
    if (duration > 0) setTimeout(close, duration, toast);
  }

  function makeRoom(): void {
    while (shown.length >= TOAST_MAX_VISIBLE) {
      const oldest = shown.find((toast) => !toast.dataset.persistent);
      if (!oldest) return;
      close(oldest);
      shown = shown.filter((toast) => toast !== oldest);
    }
  }

  function close(toast: HTMLElement): void {
    if (!toast.isConnected) return;
    toast.classList.add('toast-leaving');
    setTimeout(() => {
      toast.remove();
      shown = shown.filter((other) => other !== toast);
    }, LEAVING_MS);
  }

  /** So that other notices can stand above these. The whole page is styled anew for it. */
  function reportHeight(): void {
    const height = dom.childElementCount > 0 ? dom.offsetHeight + GAP_PX : 0;
    if (height === reported) return;
    reported = height;
    document.documentElement.style.setProperty('--toasts-stack-offset', `${height}px`);
  }
}

function buildToast(message: string, kind: ToastKind, options: ToastOptions): HTMLElement {
  const toast = document.createElement('div');
  toast.className = `toast toast-${kind}`;
  if (options.persistent) toast.dataset.persistent = '1';
  if (options.key) toast.dataset.key = options.key;
  toast.innerHTML = `
    <span class="toast-icon" aria-hidden="true">${TOAST_ICONS[kind]}</span>
    <div class="toast-body"></div>
    <button type="button" class="toast-close">×</button>`;
  const [, body, closeButton] = toast.children as unknown as HTMLElement[];
  body?.append(textElement('div', 'toast-msg', message));
  if (options.sub) body?.append(textElement('div', 'toast-sub', options.sub));
  const actions = [
    options.action && textElement('button', 'toast-action', options.action.label),
    options.more && textElement('button', 'toast-action toast-more', options.more.label),
  ].filter((action) => action !== undefined);
  for (const action of actions) action.setAttribute('type', 'button');
  body?.after(...actions);
  const isLong = actions.length > 1 || (options.sub?.length ?? 0) > LONG_SUB;
  toast.classList.toggle('toast-long', actions.length > 0 && isLong);
  if (options.closeLabel) closeButton?.setAttribute('title', options.closeLabel);
  else closeButton?.setAttribute('data-i18n-aria-label', 'common.close');
  closeButton?.setAttribute('aria-label', options.closeLabel ?? translate('common.close'));
  return toast;
}

function attempt(action: (() => void) | undefined): void {
  try {
    action?.();
  } catch (error) {
    console.error('[toast] action', error);
  }
}

/** Whoever clicks a toast while writing goes on writing. */
function keepWriting(dom: HTMLElement): void {
  dom.dataset.passing = '';
  dom.tabIndex = -1; // a press has the focus here, not lost
  let writing: HTMLElement | undefined;
  dom.addEventListener('pointerdown', () => {
    writing = isTypingTarget() ? (document.activeElement as HTMLElement) : undefined;
  });
  dom.addEventListener('click', () => {
    const hasFocus = dom.contains(document.activeElement);
    if (hasFocus && !holdsSelection(dom)) writing?.focus({ preventScroll: true });
  });
}

/** The click that ends a selection must not take away the text that was selected. */
function holdsSelection(element: Element): boolean {
  const selection = getSelection();
  if (!selection || selection.isCollapsed || selection.rangeCount === 0) return false;
  return element.contains(selection.getRangeAt(0).commonAncestorContainer);
}
