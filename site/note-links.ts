// The links of published notes, as addresses of the site. A note names another by its place among the notes,
// `[text](Folder/Note.md)`, where no server has anything.

import { referencesOf } from '#features/publishing/common/references.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { decodedSource } from '#vault/common/links/media-paths.ts';

/** `pageOf` gives the address of a note's page, undefined for what is no note of the site. */
export function withPageAddresses(
  markdown: string,
  pageOf: (id: string) => string | undefined,
): string {
  const bodyStart = frontmatterEnd(markdown);
  let written = '';
  let done = 0;
  for (const reference of referencesOf(markdown)) {
    if (reference.kind !== 'link' || reference.start < bodyStart) continue;
    const page = pageOf(decodedSource(reference.target));
    if (page === undefined) continue;
    written += `${markdown.slice(done, reference.start)}[${reference.label}](${page})`;
    done = reference.end;
  }
  return written + markdown.slice(done);
}
