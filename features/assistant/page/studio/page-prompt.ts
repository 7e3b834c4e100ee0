// How a page is asked for.

import type { Language } from '#contract/texts/languages.ts';
import { outputLanguageDirectiveEn } from '#features/models/common/output-language.ts';
import {
  type ArtifactMaterial,
  type ArtifactPrompt,
  materialBlock,
  numbered,
} from './artifact-prompt.ts';

const RULES = [
  'Return the whole document, starting with the doctype: a specific, non-generic <title>, <meta name="viewport" content="width=device-width, initial-scale=1">, exactly one <h1>, and at least three named <section> elements, each introduced by an <h2>.',
  'All CSS stands in <style>. Never a script, an inline event handler, an iframe or embed, @import, a javascript: URL, or any http, https or protocol-relative URL. System font stacks only, never a web font.',
  'Define --bg, --fg, --accent and --muted as hex colours in :root, with a text/background contrast of at least 4.5:1. Use a 1.25 typographic scale, an 8px spacing scale and a text measure of at most 70ch.',
  'The layout is responsive, with clamp() and minmax(). A prefers-color-scheme override (dark or light) keeps the same tokens and contrast.',
  'Components are semantic, with well-defined states, spacing and density; at most 10 style="" attributes; every image has an alt text.',
  'Content is substantive and specific: never lorem ipsum, placeholder, TODO, "à compléter", generic filler or empty cards.',
  'Reflect the identity and the style preferences that you were given of the person, without weakening any rule above.',
];

const PACK_RULES = [
  'Ground every factual claim in the CONTEXT PACK. Reuse real numbers and short quotations only when they appear there. Never invent facts, prices, dates, names, paths or quotes. Cite the exact vault paths that you use.',
  'Use an image only when the pack lists its exact orvane-vault:// URL; never an invented image or a visual placeholder.',
];

const REVISION = `REVISION MODE:
Keep the current page and its factual content, apply only the requested change, and return the entire revised document. Do not remove or shorten unrelated content.`;

/** Makes the gateway think of what the person likes to look at. */
const STYLE =
  'Style, mise en page, couleurs et police : selon les préférences de la personne, si tu les connais.';

export interface PagePromptOptions {
  request: string;
  lang: Language;
  material: ArtifactMaterial;
  /** The page to revise. */
  currentHtml?: string | undefined;
}

export function buildPagePrompt(options: PagePromptOptions): ArtifactPrompt {
  const { request, lang, material, currentHtml } = options;
  const demand = currentHtml
    ? `Current page:\n<<<CURRENT_HTML>>>\n${currentHtml.trim()}\n<<<END_CURRENT_HTML>>>\n\nApply ONLY this change: ${request}\nReturn the ENTIRE page.`
    : `Demande : ${request}\n\n${STYLE}`;
  return {
    system: pageSystemPrompt(lang, material.pack !== null, Boolean(currentHtml)),
    user: `${demand}\n\n${materialBlock(material)}`,
  };
}

function pageSystemPrompt(lang: Language, hasPack: boolean, isRevision: boolean): string {
  const language = `OUTPUT LANGUAGE: ${outputLanguageDirectiveEn(lang)} Apply it to all visible copy; vault paths and technical tokens stay unchanged.`;
  const rules = [...RULES, language, ...(hasPack ? PACK_RULES : [])];
  return [
    `Create ONE complete, self-contained HTML page that fulfils the request.\n\nSTRICT RULES:\n${numbered(rules)}`,
    ...(isRevision ? [REVISION] : []),
    'Return HTML only, with no preamble, Markdown fence, or commentary.',
  ].join('\n\n');
}
