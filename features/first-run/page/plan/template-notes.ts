// The model note of each kind: what people duplicate to write one of their own.

import type { StarterNote } from '#contract/channels/universe.ts';
import {
  type FamilyId,
  familyGroup,
  familyTitle,
  NOTE_FAMILIES,
  pickLanguage,
} from './families.ts';
import { DUPLICATE_HINT, MODEL_WORD, POSSIBLE_DOMAINS_LABEL } from './tables.ts';
import type { PlanRow } from './types.ts';

/** The underscore marks the note as a model. */
function starterNoteFileName(family: FamilyId, language: string): string {
  const title = familyTitle(family, language).replace(/[\\/:*?"<>|]/g, '-');
  return `_${pickLanguage(MODEL_WORD, language)} — ${title}.md`;
}

export function starterNoteBody(
  family: FamilyId,
  language: string,
  domainNames: readonly string[] = [],
): string {
  const { fields = [], title, description, headings = [] } = NOTE_FAMILIES[family];
  const header = fields.map((field) => `${field}:`);
  // A decision has a type of its own, which a model of one must not bear.
  if (familyGroup(family) !== 'decisions') header.unshift(`type: ${family}`);

  const lines = header.length > 0 ? ['---', ...header, '---'] : [];
  lines.push(
    `# ${pickLanguage(MODEL_WORD, language)} — ${pickLanguage(title, language)}`,
    '',
    `> ${pickLanguage(description, language)}`,
    `> ${pickLanguage(DUPLICATE_HINT, language)}`,
  );
  if (domainNames.length > 0 && fields.includes('domain')) {
    lines.push('', `${pickLanguage(POSSIBLE_DOMAINS_LABEL, language)} ${domainNames.join(', ')}`);
  }
  for (const heading of headings) lines.push('', `## ${pickLanguage(heading, language)}`);
  return `${lines.join('\n')}\n`;
}

/** Where two kinds share a name and a folder, the first has the note. */
export function starterNotes(
  rows: readonly PlanRow[],
  language: string,
  domainNames: readonly string[],
): StarterNote[] {
  const bodies = new Map<string, string>();
  for (const { name, seeds = [] } of rows) {
    for (const { sub, family } of seeds) {
      const folder = sub === '' ? name : `${name}/${sub}`;
      const path = `${folder}/${starterNoteFileName(family, language)}`;
      if (!bodies.has(path)) bodies.set(path, starterNoteBody(family, language, domainNames));
    }
  }
  return [...bodies].map(([path, body]) => ({ path, body }));
}
