// Names under which files from outside are filed.

import { basename, extname } from 'node:path';
import { cutToBytes } from '#base/common/cut-to-bytes.ts';

/** Leaves room for a date, or for the number of a namesake. */
const MOST_STEM_BYTES = 220;

/** A name that makes no folder and no hidden file; throws when nothing is left of it. */
export function safeImportName(sent: unknown): string {
  let name = String(sent ?? '').trim();
  name = name.replace(/[/\\]+/g, '_').replace(/[:*?"<>|]+/g, '_');
  name = name.replace(/^[\s.]+/, '').trim();
  if (name === '') throw new Error('name required');
  const [extension = ''] = /\.[^.\s]{1,16}$/.exec(name) ?? []; // else a dot within a sentence
  return cutToBytes(basename(name, extension), MOST_STEM_BYTES) + extension;
}

/** The second `report.pdf` is `report (2).pdf`. */
export function suffixedName(name: string, number: number): string {
  if (number <= 1) return name;
  const extension = extname(name);
  return `${basename(name, extension)} (${number})${extension}`;
}

/** The name of a top-level folder; throws when it is none. There is no usual one to fall back on. */
export function knowledgeRootSegment(sent: unknown): string {
  const name = typeof sent === 'string' ? sent.trim() : '';
  if (name === '' || /[/\\]/.test(name) || name.startsWith('.')) {
    throw new Error('knowledgeRoot: expected a top-level vault folder name');
  }
  return name;
}
