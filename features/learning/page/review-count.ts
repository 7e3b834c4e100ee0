// How many notes and cards are due for review, in the window's bar.

import './review-count.css';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { fireSrOpen } from './reviews.ts';

export interface SrStatusOptions {
  srSys: { dueCount(): number };
}

export function createSrStatusPanel({ srSys }: SrStatusOptions) {
  const dom = document.getElementById('sr-due')!;
  const count = document.getElementById('sr-due-count')!;
  dom.addEventListener('click', () => fireSrOpen());

  function refreshCount(): void {
    const n = srSys.dueCount();
    count.textContent = translate('sr.dueCount', { n });
    count.classList.toggle('zero', n === 0);
  }
  registerRelocalizer(refreshCount);
  return { refreshCount };
}
