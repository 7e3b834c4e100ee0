// The splash as markup: the page comes with it, so that it shows before any script.

import { facetedMarkHtml } from '../core/brand-mark.ts';

const MARK = facetedMarkHtml({ className: 'bs-mark', partPrefix: 'bs' });

export const SPLASH_HTML = `<div id="boot-overlay">${MARK}<div class="bs-title">ORVANE</div></div>`;
