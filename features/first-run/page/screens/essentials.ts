// Language, a key of one's own, and the AI to use without one.

import { escapeHtml } from '#base/common/escape-html.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';
import type { InterviewAnswers } from '../answers.ts';
import { KEY_PROVIDERS } from '../interview/state.ts';
import { alertLine, choice, heading, type Say, type ScreenView } from './parts.ts';

/** Each in its own words, for those who read no other. */
export const LANGUAGE_NAMES = { fr: 'Français', en: 'English', es: 'Español' } as const;

export function renderEssentials({ state, options, say }: ScreenView): string {
  return `
    ${heading(say('onboarding.essTitle'), say('onboarding.essDesc'))}
    <div class="osf-scroll">
      ${languageAndKey(state.answers, say)}
      ${options.setHostedAi ? renderHostedAiChoice(state, say) : ''}
    </div>`;
}

export function languageAndKey(
  { language, apiKey, apiProvider }: Pick<InterviewAnswers, 'language' | 'apiKey' | 'apiProvider'>,
  say: Say,
): string {
  const provider = KEY_PROVIDERS.find(({ id }) => id === apiProvider) ?? KEY_PROVIDERS[0]!;
  const languages = LANGUAGES.map((id) => ({ id, label: LANGUAGE_NAMES[id] }));
  return `
    <div class="fw-field osf-label-line">
      <label class="ui-label" for="osf-lang">${say('onboarding.langLabel')}</label>
      <select class="ctl-field" id="osf-lang" data-field="language">${optionsOf(languages, language)}</select>
    </div>
    <div class="fw-field">
      <div class="osf-label-line">
        <label class="ui-label" for="osf-key">${say('onboarding.keyLabel')}</label>
        <a class="fw-link" data-slot="get-key" href="${escapeHtml(provider.link)}" target="_blank" rel="noreferrer">${say('onboarding.getKey')}</a>
      </div>
      <div class="osf-key">
        <select class="ctl-field" data-field="apiProvider" aria-label="${say('onboarding.providerLabel')}">${optionsOf(KEY_PROVIDERS, provider.id)}</select>
        <input class="ctl-field" type="password" id="osf-key" data-field="apiKey" value="${escapeHtml(apiKey)}" placeholder="${say('onboarding.keyPlaceholder')}" autocomplete="off" spellcheck="false" aria-describedby="osf-key-hint">
      </div>
      <p class="ui-hint" id="osf-key-hint">${say('onboarding.keyHint')}</p>
    </div>`;
}

function renderHostedAiChoice(
  { hostedConsent, hostedWrite }: ScreenView['state'],
  say: Say,
): string {
  const chip = (value: 'granted' | 'denied', key: string) =>
    choice({
      data: `data-hosted="${value}"`,
      label: say(key),
      isChosen: hostedConsent === value,
      isDisabled: hostedWrite === 'running',
    });
  const facts = (['sent', 'to', 'kept'] as const).map(
    (fact) =>
      `<dt>${say(`hostedConsent.${fact}Title`)}</dt><dd>${say(`hostedConsent.${fact}`)}</dd>`,
  );
  const note =
    hostedWrite === 'failed'
      ? alertLine(say('onboarding.hostedFailed'))
      : `<p class="ui-hint">${say('onboarding.hostedLater')}</p>`;
  return `
    <div class="fw-field" data-slot="hosted-ai">
      <span class="ui-label" id="osf-hosted">${say('onboarding.hostedTitle')}</span>
      <p class="ui-hint">${say('onboarding.hostedIntro')}</p>
      <dl class="osf-facts">${facts.join('')}</dl>
      <div class="osf-opts two" role="radiogroup" aria-labelledby="osf-hosted">
        ${chip('granted', 'onboarding.hostedAllow')}${chip('denied', 'onboarding.hostedLocal')}
      </div>
      <div data-slot="hosted-note">${note}</div>
    </div>`;
}

function optionsOf(entries: readonly { id: string; label: string }[], chosen: string): string {
  return entries
    .map(
      ({ id, label }) =>
        `<option value="${id}"${id === chosen ? ' selected' : ''}>${escapeHtml(label)}</option>`,
    )
    .join('');
}
