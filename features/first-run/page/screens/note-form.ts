// Four forms of a note, easier seen than read.

import type { Language } from '#contract/texts/languages.ts';
import { NOTE_ARCHETYPES, type NoteArchetype } from '#vault/page/profile.ts';
import { noteFormVisual } from '../note-form-visual.ts';
import { heading, type Say, type ScreenView } from './parts.ts';

export function renderNoteFormStep({ state: { answers }, say }: ScreenView): string {
  const { noteArchetype, language } = answers;
  return `${heading(say('onboarding.noteFormQ'))}${noteFormCards(noteArchetype, language, say)}`;
}

/** `labelId`: the element that asks. */
export function noteFormCards(
  chosen: NoteArchetype | null,
  language: Language,
  say: Say,
  labelId = 'osf-title',
): string {
  const cards = NOTE_ARCHETYPES.map(
    (form) => `
      <button type="button" class="osf-card${form === chosen ? ' osf-nf-on' : ''}" data-noteform="${form}" aria-pressed="${form === chosen}">
        ${noteFormVisual(form, language)}<b>${say(`onboarding.noteForm.${form}`)}</b>
      </button>`,
  );
  return `<div class="osf-cards forms" role="group" aria-labelledby="${labelId}">${cards.join('')}</div>`;
}
