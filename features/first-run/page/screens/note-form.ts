// Four forms of a note, easier seen than read.

import { NOTE_ARCHETYPES } from '#vault/page/profile.ts';
import { noteFormVisual } from '../note-form-visual.ts';
import { heading, type ScreenView } from './parts.ts';

export function renderNoteFormStep({ state: { answers }, say }: ScreenView): string {
  const cards = NOTE_ARCHETYPES.map(
    (form) => `
      <button type="button" class="osf-card" data-noteform="${form}" aria-pressed="${answers.noteArchetype === form}">
        ${noteFormVisual(form, answers.language)}<b>${say(`onboarding.noteForm.${form}`)}</b>
      </button>`,
  );
  return `
    ${heading(say('onboarding.noteFormQ'))}
    <div class="osf-cards forms" role="group" aria-labelledby="osf-title">${cards.join('')}</div>`;
}
