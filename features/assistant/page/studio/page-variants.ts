// A first page in three styles, so that the user can say which one they like.

import { detectCommandLanguage } from '#base/common/prose/language.ts';
import { validateHtml } from '../../common/html-rules.ts';
import {
  type ArtifactDeps,
  type ArtifactFailure,
  type ArtifactRequest,
  askModel,
  failureOf,
  gatherMaterial,
  withRequest,
} from './artifact-call.ts';
import { extractHtmlDocument } from './html-document.ts';
import { buildPagePrompt } from './page-prompt.ts';

export interface PageVariant {
  key: StyleKey;
  html: string;
}

export const PAGE_STYLE_VARIANTS = [
  {
    key: 'editorial',
    hint: 'editorial magazine. Palette: background warm paper #F4EFE6, text ink #171512, accent vermilion #C94B32, muted stone #746F67. Typography: system serif for display, system sans-serif for body, 1.25 scale with oversized headlines. Density: spacious reading rhythm, strong 70ch measure. Components: masthead, ruled section labels, pull quotes, numbered evidence cards, asymmetric editorial grid.',
  },
  {
    key: 'minimal',
    hint: 'Swiss minimal. Palette: background white #FAFAF8, text charcoal #171717, accent cobalt #2457E6, muted cool gray #666B73. Typography: system sans-serif only, disciplined 1.25 scale, compact uppercase labels. Density: restrained, generous negative space. Components: strict modular grid, thin rules, concise stat blocks, plain buttons, aligned metadata, no ornamental effect.',
  },
  {
    key: 'dark',
    hint: 'dark luxury. Palette: background obsidian #0C0D10, text ivory #F4F0E8, accent amber #D9A441, muted slate #A5A8AF. Typography: system serif display with system sans-serif body, 1.25 scale, measured tracking. Density: cinematic but readable, medium spacing. Components: layered hero, fine gold dividers, restrained metric cards, testimonial quotations, subtle solid-surface depth without gradients.',
  },
] as const;

/** No style came out as a page that may be shown. */
export const NO_VALID_VARIANT = 'no valid variant';

export type StyleKey = (typeof PAGE_STYLE_VARIANTS)[number]['key'];

/** One call for each style. A style that failed, or broke the rules, is left out. Never rejects. */
export async function generatePageVariants(
  { prompt, lang }: ArtifactRequest,
  given: ArtifactDeps,
): Promise<{ ok: true; variants: readonly PageVariant[] } | ArtifactFailure> {
  const request = prompt.trim();
  const deps = withRequest(request, given);
  if (request === '') return { ok: false, error: 'empty prompt' };
  try {
    const { system, user } = buildPagePrompt({
      request,
      material: await gatherMaterial(request, deps),
      lang: detectCommandLanguage(request) ?? lang ?? deps.outputLanguage(),
    });
    const variants: PageVariant[] = [];
    let failure: ArtifactFailure = { ok: false, error: NO_VALID_VARIANT };
    for (const { key, hint } of PAGE_STYLE_VARIANTS) {
      const styled = `${system}\n\nMANDATORY STYLE DIRECTION: ${hint}`;
      const answer = await askModel({ system: styled, user }, deps);
      if (!answer.ok) {
        failure = answer;
        continue;
      }
      const html = extractHtmlDocument(answer.text);
      if (html !== '' && validateHtml(html).ok) variants.push({ key, html });
    }
    return variants.length > 0 ? { ok: true, variants } : failure;
  } catch (error) {
    return failureOf(error);
  }
}
