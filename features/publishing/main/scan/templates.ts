// Templates: what stands in one is meant to be repeated, and no secret.

import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { normalizePath } from '../core/paths.ts';

export function isTemplateNote(path: string, source: string): boolean {
  const known = normalizePath(path);
  const folders = parentPath(known).split('/');
  return (
    folders.some((name) => FOLDER.test(name.replace(/^(?:_+|\d+[\s._-]+)/, '').trim())) ||
    /^(?:template|gabarit|mod[eè]le|plantilla)(?:$|[\s_.-])/i.test(baseName(known)) ||
    parseFrontmatter(source, Infinity).some(({ key, values }) =>
      /^(?:type: template|template: true)$/i.test(`${key}: ${values[0]}`),
    )
  );
}

const FOLDER = /^(?:templates?|gabarits?|mod[eè]les?|plantillas?)$/i;
