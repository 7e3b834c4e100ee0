// Holds the place of what reading draws inside notes and does not exist yet: copy buttons that work
// but look plain, and formulas that stay source.

import { translate } from '../core/i18n.ts';

export interface CopyButtonOptions {
  label?: string;
  className?: string;
  baseClass?: string;
}

export function createCopyButton(
  getText: () => string,
  { label = 'Copier', className = '', baseClass = 'ui-copy-btn' }: CopyButtonOptions = {},
): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = `${baseClass} ${className}`.trim();
  button.ariaLabel = button.title = label;
  button.addEventListener('click', () => void navigator.clipboard.writeText(getText()));
  return button;
}

export const createCodeCopyButton = (getText: () => string): HTMLButtonElement =>
  createCopyButton(getText, { label: translate('reading.code.copy'), baseClass: 'zr-code-copy' });

export const renderMathBlock = (
  _carrier: HTMLElement,
  _options: { copyButton(getText: () => string): HTMLElement },
): void => {};
