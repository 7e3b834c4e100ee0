// The first screen: what Orvane is for, beside a note on its way into the core.

import { facetedMarkHtml } from '#base/ui/brand-mark.ts';
import type { Language } from '#contract/texts/languages.ts';
import { noteFormVisual } from '../note-form-visual.ts';
import { alertLine, type Say, type ScreenView } from './parts.ts';

export function renderWelcome({ state, say }: ScreenView): string {
  const { answers, demoError } = state;
  return `${welcomeScreen(answers.language, say)}${alertLine(demoError ? say(demoError) : '')}`;
}

export function welcomeScreen(language: Language, say: Say): string {
  return `
    ${facetedMarkHtml({ className: 'osf-mark-svg', partPrefix: 'ow' })}
    <div class="osf-art" aria-hidden="true">
      ${noteFormVisual('deep', language)}
      <svg viewBox="0 0 640 380">
        <linearGradient id="osf-thread" gradientUnits="userSpaceOnUse" x1="222" x2="378">
          <stop stop-color="var(--trysk-violet)" stop-opacity="0.3"/><stop offset="1" stop-color="var(--trysk-red)"/>
        </linearGradient>
        <path d="M222 156C300 156 320 168 380 168M222 185C300 185 320 168 380 168M222 214C300 214 320 168 380 168"/>
      </svg>
    </div>
    <h1 id="osf-title">${say('onboarding.welcomeTitle')}</h1>
    <p class="osf-lead">${say('onboarding.welcomeLead')}</p>
    <div class="osf-more">
      <p class="fw-sub">${say('onboarding.welcomeP1')}</p>
      <p class="fw-sub">${say('onboarding.welcomeP2')}</p>
    </div>`;
}
