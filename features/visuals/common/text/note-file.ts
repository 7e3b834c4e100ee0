// The note in which a drawing lives: a header that names it, and its record as a block of JSON.

import { foldLetters } from '#base/common/prose/letters.ts';
import { frontmatterSpan } from '#vault/common/header/frontmatter.ts';
import {
  applyProperties,
  parseFrontmatter,
  parseProperties,
  yamlScalar,
} from '#vault/common/header/properties.ts';
import { isVisualNotePath, VISUALS_LAYER_DIR } from '#vault/common/paths/index-infra.ts';
import type { VisualIssue, VisualSpec } from '../spec/format.ts';
import { parseVisualSpec, UNSUPPORTED_VERSION } from '../spec/parse.ts';
import { findFencedBlocks } from './blocks.ts';
import { lineBreakOf } from './lines.ts';

const BLOCK_LANG = 'orvane-visual';

/** In which the members of each record of a drawing are written. */
const MEMBER_ORDER =
  'v id type lang title source path anchor kind head len hash text added_by_kivo by_user root steps edges cyclic events items criteria unit series from to when name label children detail order values points value raw'.split(
    ' ',
  );

export type ParsedVisualNote =
  /** `json` is the drawing as the note has it. */
  | { ok: true; spec: VisualSpec; json: string }
  | { ok: false; state: 'not-a-visual' }
  | { ok: false; state: 'invalid-spec' | 'unsupported-version'; issues: VisualIssue[] };

export function visualNoteName({ id, title }: Pick<VisualSpec, 'id' | 'title'>): string {
  return `${visualSlug(title.text)}-${id.slice(2, 8)}`;
}

export function visualNotePath(name: string): string {
  return `${VISUALS_LAYER_DIR}/${name}.md`;
}

/** Where the frozen picture of a drawing lies; undefined for any other note. */
export function visualSnapshotPath(path: string): string | undefined {
  const name = /^_orvane-visuals\/([^/\\\u0000-\u001f\u007f]+)\.md$/i.exec(path)?.[1];
  return name === undefined || name.includes('..') ? undefined : `${VISUALS_LAYER_DIR}/${name}.svg`;
}

const LETTERS: Readonly<Record<string, string>> = {
  œ: 'oe',
  æ: 'ae',
  ß: 'ss',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  þ: 'th',
  ı: 'i',
};

export function visualSlug(title: string): string {
  const plain = foldLetters(
    title.toLowerCase().replace(/[œæßøłđðþı]/g, (letter) => LETTERS[letter]!),
  )
    .normalize('NFKD')
    .replace(/\p{M}/gu, '');
  const words = plain.match(/[a-z0-9]+/g) ?? [];
  return words.join('-').slice(0, 48).replace(/-+$/, '') || 'visual';
}

/** Whether the note is a drawing itself, or says so. */
export function isVisualNote(path: string, text: string): boolean {
  return isVisualNotePath(path) || headerValue(text, 'type')?.toLowerCase() === 'visual';
}

export function serializeVisualNote(
  spec: VisualSpec,
  { sourceLink }: { sourceLink?: string | undefined } = {},
): string {
  return [
    '---',
    'type: visual',
    `title: ${yamlTitle(spec.title.text)}`,
    `visual_type: ${spec.type}`,
    `visual_id: ${spec.id}`,
    ...(sourceLink === undefined ? [] : [`source: ${sourceLinkValue(sourceLink)}`]),
    '---',
    '',
    `\`\`\`${BLOCK_LANG}`,
    specJson(spec),
    '```',
    '',
  ].join('\n');
}

export function parseVisualNote(text: string): ParsedVisualNote {
  if (headerValue(text, 'type')?.toLowerCase() !== 'visual') {
    return { ok: false, state: 'not-a-visual' };
  }
  const json = specBlockJson(text);
  if (json === undefined) {
    const issues: VisualIssue[] = [{ code: 'json-invalid', detail: 'no orvane-visual block' }];
    return { ok: false, state: 'invalid-spec', issues };
  }
  const parsed = parseVisualSpec(json);
  if (parsed.ok) return { ok: true, spec: parsed.spec, json };
  const isNewer = parsed.issues.some(({ detail }) => detail === UNSUPPORTED_VERSION);
  const state = isNewer ? 'unsupported-version' : 'invalid-spec';
  return { ok: false, state, issues: parsed.issues };
}

/** What the note calls its source; empty when it names none. */
export function sourceNameOf(text: string): string {
  const value = headerValue(text, 'source') ?? '';
  if (value.length > 1024) return '';
  return /\[\[([^\]\n]+)\]\]/.exec(value)?.[1] ?? value.replace(/^\[+|\]+$/g, '');
}

/** The drawing as the note has it; undefined when it has none. */
export function specBlockJson(text: string): string | undefined {
  const block = specBlock(text);
  return block && text.slice(block.contentStart, block.contentEnd).replace(/\r?\n$/, '');
}

/** The note with another drawing in the place of its own; undefined when it has none. */
export function replaceSpecInNote(text: string, spec: VisualSpec): string | undefined {
  const block = specBlock(text);
  if (!block) return undefined;
  const lineBreak = lineBreakOf(text);
  const json = `${specJson(spec)}\n`.replaceAll('\n', lineBreak);
  const replaced = text.slice(0, block.contentStart) + json + text.slice(block.contentEnd);
  const title = spec.title.text;
  const named =
    parseProperties(text).title === title ? replaced : applyProperties(replaced, { title });
  return withHeaderWord(withHeaderWord(named, 'visual_type', spec.type), 'visual_id', spec.id);
}

/** The header repeats some words of the drawing. */
function withHeaderWord(text: string, key: string, word: string): string {
  const { kind, yamlFrom, yamlTo } = frontmatterSpan(text);
  if (kind !== 'ok') return text;
  const header = text
    .slice(yamlFrom, yamlTo)
    .replace(
      new RegExp(`^(${key}:[ \\t]+)(\\S(?:.*?\\S)?)(?=[ \\t]*\\r?$)`, 'm'),
      (line, start: string, value: string) =>
        value.replace(/^(["'])(.*)\1$/, '$2') === word ? line : start + word,
    );
  return text.slice(0, yamlFrom) + header + text.slice(yamlTo);
}

function specBlock(text: string) {
  return findFencedBlocks(text).find(({ lang }) => lang === BLOCK_LANG);
}

function specJson(spec: VisualSpec): string {
  return JSON.stringify(spec, MEMBER_ORDER, 2);
}

function headerValue(text: string, wanted: string): string | undefined {
  return parseFrontmatter(text).find(({ key }) => key === wanted)?.values[0];
}

const PLAIN_TITLE = /^\p{L}(?:[\p{L}\p{N} ,.'’()/+&%–-]*[\p{L}\p{N})%.])?$/u;
const YAML_WORD = /^(?:y|n|yes|no|on|off|true|false|null)$/i;

function yamlTitle(title: string): string {
  const line = title.replace(/\s+/g, ' ').trim();
  return PLAIN_TITLE.test(line) && !YAML_WORD.test(line) ? line : yamlScalar(line);
}

function sourceLinkValue(link: string): string {
  const clean = link.replace(/[\u0000-\u001f\u007f]/g, ' ').trim();
  const whole = /^\[\[[^[\]]+\]\]$/.test(clean) ? clean : `[[${clean}]]`;
  return /["\\]/.test(whole) ? yamlScalar(whole) : `"${whole}"`;
}
