// What a note's new name changes in its own text, and what a title becomes as a name.

import { cutToBytes } from '#base/common/cut-to-bytes.ts';
import { frontmatterSpan, repairFrontmatter } from '../header/frontmatter.ts';
import { yamlScalar } from '../header/properties.ts';

/** The text with its header's title replaced, if that was the note's old name. */
export function renameFrontmatterTitle(text: string, oldTitle: string, newTitle: string): string {
  const { kind } = frontmatterSpan(text);
  if (kind !== 'ok' && kind !== 'fused') return text;
  const sound = kind === 'fused' ? (repairFrontmatter(text)?.text ?? text) : text;
  const { end } = frontmatterSpan(sound);
  const line = /^(title[ \t]*:[ \t]*)(.*?)([ \t]*\r?)$/im.exec(sound.slice(0, end));
  if (!line) return text;
  const [whole, key = '', value = '', rest = ''] = line;
  const quote = /^(["']).+\1$/.exec(value)?.[1] ?? '';
  if (value !== quote + oldTitle + quote && value !== yamlScalar(oldTitle)) return text;
  const isSafe = quote === '' ? PLAIN_SCALAR.test(newTitle) : !/["'\\]/.test(newTitle);
  const written = key + (isSafe ? quote + newTitle + quote : yamlScalar(newTitle)) + rest;
  return sound.slice(0, line.index) + written + sound.slice(line.index + whole.length);
}

/** Nothing in it reads as YAML's own signs. */
const PLAIN_SCALAR = /^(?![-?:,[\]{}#&*!|>'"%@`\s])(?:(?!: | #).)*[^:\s]$/;

/** Leaves room for an ending and for the number of a namesake. */
const MOST_NAME_BYTES = 220;

/** What a title becomes as a file name; empty when nothing of it can stand there. */
export function sanitizeNoteFileName(title: string): string {
  const name = title
    .replace(/[\\/:*?"<>|]/g, ' ')
    .replace(/[\x00-\x1F]/g, '')
    .replace(/\s+/g, ' ')
    .replace(/^[\s.]+/, '');
  return cutToBytes([...name].slice(0, 120).join(''), MOST_NAME_BYTES).trim();
}
