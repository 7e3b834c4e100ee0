// A dial of twelve hours around the core, one for each step of the first run.

import './dial.css';
import { createBrandMarkHtml, facetedMarkHtml } from '#base/ui/brand-mark.ts';

export interface Hour {
  state: 'on' | 'done' | 'pending';
  /** For those who listen; ready for markup. */
  label: string;
}

/** Dark until it has its hours. */
export function dialHtml(hours = DARK): string {
  return `
    <div class="osf-dial">
      <div data-slot="brand">
        ${createBrandMarkHtml({ className: 'osf-mark-svg osf-mark-small' })}
        ${facetedMarkHtml({ className: 'osf-mark-svg osf-mark-large', partPrefix: 'om' })}<span class="ui-unseen"></span>
      </div>
      <ol class="osf-steps" data-slot="steps">${hoursHtml(hours)}</ol>
    </div>`;
}

export function hoursHtml(hours: readonly Hour[]): string {
  return hours
    .map(
      ({ state, label }, at) =>
        `<li class="osf-step osf-step-${state}" style="--i: ${at + 1}"${state === 'on' ? ' aria-current="step"' : ''}><span class="ui-unseen">${label}</span></li>`,
    )
    .join('');
}

const DARK = Array.from({ length: 12 }, (): Hour => ({ state: 'pending', label: '' }));
