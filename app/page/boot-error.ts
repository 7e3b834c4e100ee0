// Says why the page could not start, instead of an empty window.

import './boot-error.css';
import { translate } from '#base/page/i18n.ts';

let isShown = false;

/** Only the first error shows: those after it mostly follow from it. */
export function showBootError(error: unknown, phase = 'boot'): void {
  if (isShown) return;
  isShown = true;
  document.getElementById('loader')?.classList.add('gone');
  const overlay = document.createElement('div');
  overlay.id = 'boot-error';
  overlay.role = 'alert';
  const details = document.createElement('pre');
  details.textContent = formatBootError(error);
  overlay.append(
    line(translate('boot.error.title')),
    line(translate('boot.error.details', { phase })),
    details,
  );
  document.body.append(overlay);
}

function formatBootError(error: unknown): string {
  if (error instanceof Error) return `${error.name}: ${error.message}\n\n${error.stack ?? ''}`;
  if (typeof error === 'string') return error;
  try {
    return JSON.stringify(error, null, 2) ?? '';
  } catch {
    return Object.prototype.toString.call(error);
  }
}

/** Returns what stops listening: once the page has started, an error no longer hides it. */
export function installBootErrorCapture(): () => void {
  const onError = ({ error }: ErrorEvent) => {
    if (error) showBootError(error, 'runtime');
  };
  const onRejection = ({ reason }: PromiseRejectionEvent) => showBootError(reason, 'promise');
  window.addEventListener('error', onError);
  window.addEventListener('unhandledrejection', onRejection);
  return () => {
    window.removeEventListener('error', onError);
    window.removeEventListener('unhandledrejection', onRejection);
  };
}

function line(text: string): HTMLElement {
  const paragraph = document.createElement('p');
  paragraph.textContent = text;
  return paragraph;
}
