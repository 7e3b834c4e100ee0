// The files of a site as an export makes them, each with the proof by which all that is not the export's
// own fixed text gets read before it goes out.

import { PAGE_SLUG } from '../../common/site-format.ts';
import { proofValue } from '../scan/scan.ts';
import type { AuditProof, DerivedPart, FileContent } from '../scan/types.ts';

/** Names that say nothing about the vault. */
export type FixedFile = 'data/site.json' | 'data/graph.json' | 'llms.txt' | 'index.html';

export function createOutput() {
  const files = new Map<string, FileContent>();
  const audit = new Map<string, AuditProof>();

  function put(path: string, content: FileContent, derived: readonly DerivedPart[]): void {
    if (files.has(path)) throw new Error('Chemin de sortie en double');
    files.set(path, content);
    audit.set(path, { value: proofValue(content), derived });
  }

  return {
    files,
    audit,
    putFixed: (file: FixedFile, text: string, derived: readonly DerivedPart[]) =>
      put(file, text, derived),
    putNote(number: number, markdown: string): void {
      put(noteFile(number), markdown, [{ kind: 'markdown', value: markdown, verbatim: true }]);
    },
    /** Answers where the picture lies. */
    putImage(number: number, bytes: Uint8Array): string {
      const path = `media/a${ordinal(number)}.png`;
      put(path, bytes, [{ kind: 'bytes', value: bytes }]);
      return path;
    },
    /** A page's name comes from the vault, so it is read like the rest. */
    putPage(slug: string, html: string, derived: readonly DerivedPart[]): void {
      if (!PAGE_SLUG.test(slug)) throw new Error('Slug invalide');
      put(`n/${slug}/index.html`, html, [{ kind: 'text', value: slug }, ...derived]);
    },
  };
}

export type SiteOutput = ReturnType<typeof createOutput>;

export function noteFile(number: number): string {
  return `notes/n${ordinal(number)}.md`;
}

function ordinal(number: number): string {
  return String(number).padStart(5, '0');
}
