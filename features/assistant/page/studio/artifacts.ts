// What the assistant made and the vault keeps: pages, known by a slug, and code, by a file name.

import type { ArtifactSummary, PageSummary } from '#contract/channels/kivo.ts';

export interface ArtifactKey {
  kind: 'page' | 'code';
  /** A page's slug, a code file's name. */
  id: string;
}

export interface Artifact extends ArtifactKey {
  title: string;
  /** Milliseconds since the epoch; 0 when nobody knows. */
  mtime: number;
}

export interface CodeArtifact {
  code: string;
  filename: string;
  /** Defaults to that of the file's name. */
  language?: string;
  explanation?: string;
  /** Titles of the notes that it rests on. */
  citations?: readonly string[];
}

export const PAGES_DIR = '.orvane/pages';
export const ARTIFACTS_DIR = '.orvane/artifacts';
export const PAGE_SLUG_RE = /^[a-z0-9-]{1,64}$/;
const SLUG_MAX_CHARS = 64;

/** Newest first. */
export function mergeArtifactLists(
  pages: readonly PageSummary[],
  code: readonly ArtifactSummary[],
): Artifact[] {
  return [
    ...pages.map(({ slug, title, mtime }): Artifact => {
      return { kind: 'page', id: slug, title: title || slug, mtime };
    }),
    ...code.map(({ filename, mtime }): Artifact => {
      return { kind: 'code', id: filename, title: filename, mtime };
    }),
  ].sort((a, b) => b.mtime - a.mtime || a.id.localeCompare(b.id));
}

export function artifactPath({ kind, id }: ArtifactKey): string {
  return kind === 'page' ? `${PAGES_DIR}/${id}.html` : `${ARTIFACTS_DIR}/${id}`;
}

/** May be empty. */
export function slugifyPageName(name: string): string {
  return name
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, SLUG_MAX_CHARS)
    .replace(/-$/, '');
}

const LANGUAGES: Readonly<Record<string, string>> = {
  py: 'python',
  ts: 'typescript',
  js: 'javascript',
  sh: 'bash',
  shell: 'bash',
  yml: 'yaml',
};

export function languageFromFilename(filename: string): string {
  const ending = filename.slice(filename.lastIndexOf('.') + 1).toLowerCase();
  return LANGUAGES[ending] ?? ending;
}
