// The splash and the loader as markup: the page comes with them, so that they show before any script.

import { facetedMarkHtml } from '#base/ui/brand-mark.ts';

export const SPLASH_HTML = `<div id="boot-overlay">${brandHtml('bs')}</div>`;

/** Lies below the splash with its mark in the same place, and stays until the page can be used. */
export const LOADER_HTML = `<div id="loader">${brandHtml('zl')}<span class="zl-status"></span></div>`;

function brandHtml(partPrefix: string): string {
  const mark = facetedMarkHtml({ className: `${partPrefix}-mark`, partPrefix });
  return `${mark}<div class="${partPrefix}-title">ORVANE</div>`;
}
