// How someone works, as they told it: the language of generated texts, notes, folders and work.

import { memberOr } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, persistUiLanguageSetting, setLanguage } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import { guessArchetype, structureFromPaths } from '../common/structure/plans.ts';
import {
  type Archetype,
  archetypeOfSystem,
  WORK_TYPES,
  type WorkType,
} from '../common/structure/systems.ts';

export const NOTE_ARCHETYPES = ['deep', 'systemic', 'atomic', 'action'] as const;
export type NoteArchetype = (typeof NOTE_ARCHETYPES)[number];

export interface ProfilePreferences {
  /** Of texts that a model writes. */
  outputLanguage: Language;
  noteArchetype: NoteArchetype;
  organizationSystem: Archetype;
  workType: WorkType;
}

/** What was never told, or makes no sense, has its default. */
export function readProfilePreferences(): ProfilePreferences {
  return {
    outputLanguage: languageOr(readStoredJson<unknown>('OUTPUT_LANGUAGE', null)),
    noteArchetype: memberOr(NOTE_ARCHETYPES, readStoredJson('NOTE_ARCHETYPE', null), 'deep'),
    organizationSystem: archetypeOfSystem(readStoredJson('ORGANIZATION_SYSTEM', null)),
    workType: memberOr(WORK_TYPES, readStoredJson('WORK_TYPE', null), 'mixed'),
  };
}

/** Leaves out what `changes` leaves out. A way of organising is kept as what it comes down to. */
export function saveProfilePreferences(
  changes: { readonly [Name in keyof ProfilePreferences]?: unknown },
): void {
  const { outputLanguage, noteArchetype, workType, organizationSystem } = changes;
  if (outputLanguage !== undefined) {
    const language = languageOr(outputLanguage);
    writeStoredJson('OUTPUT_LANGUAGE', language);
    setLanguage(language); // the interface speaks it too
    persistUiLanguageSetting(language);
  }
  if (noteArchetype !== undefined) {
    writeStoredJson('NOTE_ARCHETYPE', memberOr(NOTE_ARCHETYPES, noteArchetype, 'deep'));
  }
  if (workType !== undefined) writeStoredJson('WORK_TYPE', memberOr(WORK_TYPES, workType, 'mixed'));
  if (organizationSystem !== undefined) {
    const archetype = archetypeOfSystem(organizationSystem);
    const stored = readStoredJson('ORGANIZATION_SYSTEM', null);
    writeStoredJson('ORGANIZATION_SYSTEM', archetype);
    if (archetype !== stored) {
      eventBus.emit('profile:organization-changed', { organizationSystem: archetype });
    }
  }
}

/** Guesses from its folders how the vault is organised, as long as nobody has said it. */
export function guessOrganizationSystem(paths: readonly string[]): void {
  if (readStoredJson('ORGANIZATION_SYSTEM', null) !== null) return;
  saveProfilePreferences({ organizationSystem: guessArchetype(structureFromPaths(paths)) });
}

/** The same for a vault whose notes are not known yet. */
export async function detectOrganizationSystem(): Promise<void> {
  if (readStoredJson('ORGANIZATION_SYSTEM', null) !== null) return;
  const scan = await getOrvane()?.vault?.scanIndex?.({ maxFiles: 800, maxBytesPerNote: 2000 });
  if (scan) guessOrganizationSystem(scan.notes.map(({ path }) => path));
}

function languageOr(value: unknown): Language {
  return isLanguage(value) ? value : currentLanguage();
}
