// The pages of a site: the reader's page, filled with the texts of one note.

import { escapeHtml } from '#base/common/escape-html.ts';
import { withoutElements } from '#features/extraction/common/markup.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { TEMPLATE_TOKENS } from '../../common/site-format.ts';
import { visibleHtmlText } from '../scan/text.ts';
import type { DerivedPart } from '../scan/types.ts';

const LONGEST_SUMMARY = 160;
const HEADINGS = ['h1', 'h2', 'h3', 'h4', 'h5', 'h6'];

export interface PageTexts {
  lang: string;
  /** The way from the page to the root of the site. */
  base: string;
  /** The title of the note, if it is the page of one, then that of the site. */
  titles: readonly string[];
  description: string;
  /** Where the page can be reached from anywhere, when that is known. */
  url?: string | undefined;
}

export interface FilledPage {
  html: string;
  /** Every text that was put in. */
  parts: DerivedPart[];
}

export function fillTemplate(template: string, texts: PageTexts): FilledPage {
  const values = [[texts.lang], [texts.base], texts.titles, [texts.description]];
  const parts: DerivedPart[] = [];
  const escaped = (text: string) => {
    const value = escapeHtml(text);
    parts.push({ kind: 'html', value });
    return value;
  };
  let html = template;
  for (const [i, token] of TEMPLATE_TOKENS.entries()) {
    if (!template.includes(token)) throw new Error('Gabarit du reader incomplet');
    const value = values[i]!.map(escaped).join(' — ');
    html = html.replaceAll(token, () => value);
  }
  if (/__ORVANE_[A-Z_]+__/.test(html)) throw new Error('Jeton de gabarit inconnu');
  if (texts.url === undefined) return { html, parts };
  const head = html.indexOf('</head>');
  if (head === -1) throw new Error('Gabarit du reader sans </head>');
  const url = escaped(texts.url);
  const links = `<link rel="canonical" href="${url}">\n<meta property="og:url" content="${url}">\n`;
  return { html: html.slice(0, head) + links + html.slice(head), parts };
}

/** How a note begins, for those who see only a link to it; may be empty. */
export function pageSummary(markdown: string): string {
  const text = visibleHtmlText(withoutElements(renderMarkdown(markdown), HEADINGS));
  if (text.length <= LONGEST_SUMMARY) return text;
  return `${text
    .slice(0, LONGEST_SUMMARY - 3)
    .toWellFormed()
    .trimEnd()}…`;
}
