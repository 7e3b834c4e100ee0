// One text for each drawing, whatever the order in which its record was built, and a hash of it.

import { contentHash } from '#vault/common/note-index/entry.ts';
import type { VisualSpec } from './format.ts';

const DEEPEST = 64;

/** Only for hashes: notes keep an indented form. */
export function canonicalJson(value: unknown, depth = 0): string {
  if (depth > DEEPEST) throw new Error('canonicalJson: nesting too deep');
  if (typeof value === 'string') return JSON.stringify(value.normalize('NFC'));
  if (value === null || typeof value === 'boolean' || typeof value === 'number') {
    return JSON.stringify(value);
  }
  if (typeof value !== 'object') throw new Error(`canonicalJson: unsupported ${typeof value}`);
  if (Array.isArray(value)) {
    return `[${value.map((item) => canonicalJson(item, depth + 1)).join(',')}]`;
  }
  const members = Object.entries(value)
    .filter(([, member]) => member !== undefined)
    .map(([name, member]) => [name.normalize('NFC'), member] as const)
    .sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0))
    .map(([name, member]) => `${JSON.stringify(name)}:${canonicalJson(member, depth + 1)}`);
  return `{${members.join(',')}}`;
}

const hashes = new WeakMap<VisualSpec, string>();

/** Asked for each figure and each theme, so it is kept: nobody changes a drawing in place. */
export function visualSpecHash(spec: VisualSpec): string {
  let hash = hashes.get(spec);
  if (hash === undefined) {
    hash = contentHash(canonicalJson(spec));
    hashes.set(spec, hash);
  }
  return hash;
}
