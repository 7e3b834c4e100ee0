// Templates: what stands in one is meant to be repeated, and no secret.

import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { baseName, folderNames } from '#vault/common/paths/entries.ts';
import { isOwnTemplatePath } from '#vault/common/young-vault.ts';
import { normalizePath } from '../core/paths.ts';
import { isWrittenByPeople } from './own-copies.ts';

const FOLDER = /^(?:templates?|gabarits?|mod[eè]les?|plantillas?)$/i;
const NAME = /^(?:template|gabarit|mod[eè]le|plantilla)(?:$|[\s_.-])/i;

/** By its name alone only a note of people's own is one: a model may quote anything in "Modèle mental". */
export function isTemplateNote(path: string, source: string): boolean {
  if (isSureTemplate(path, source)) return true;
  if (!isWrittenByPeople({ path, source })) return false;
  const isDeclared = parseFrontmatter(source, Infinity).some(({ key, values }) =>
    /^template: true$/i.test(`${key}: ${values[0]}`),
  );
  return isDeclared || NAME.test(baseName(normalizePath(path)));
}

/** For private notes: one called "Modèle économique" is no template. */
export function isSureTemplate(path: string, source: string): boolean {
  const known = normalizePath(path);
  return (
    isOwnTemplatePath(known) ||
    folderNames(known).some((name) =>
      FOLDER.test(name.replace(/^(?:_+|\d+[\s._-]+)/, '').trim()),
    ) ||
    parseFrontmatter(source, Infinity).some(({ key, values }) =>
      /^type: template$/i.test(`${key}: ${values[0]}`),
    )
  );
}
