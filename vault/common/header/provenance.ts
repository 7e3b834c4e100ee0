// What kind of note a note is and who wrote it: read from its header, else from where it lies.

import { isWhiteSpace, squeezedLength } from '#base/common/prose/white-space.ts';
import type { WriteContext } from '../registry/write-context.ts';
import {
  frontmatterBody,
  frontmatterSpan,
  frontmatterYaml,
  hasFrontmatter,
  PROVENANCE_KEYS,
  repairFrontmatter,
} from './frontmatter.ts';
import { valueEnd } from './properties.ts';

const NOTE_ROLES = ['thought', 'resource', 'work', 'system'] as const;
const NOTE_ORIGINS = ['human', 'ai', 'mixed'] as const;

export type NoteRole = (typeof NOTE_ROLES)[number];
export type NoteOrigin = (typeof NOTE_ORIGINS)[number];

export interface NoteProvenance {
  role: NoteRole;
  origin: NoteOrigin;
  /** The tool that wrote the note, where the header says so. */
  originTool?: string;
  /** False when the header declares both role and origin. */
  inferred: boolean;
}

/** The header as plain texts by key. */
export type HeaderMap = Readonly<Record<string, string>>;

/** What each feature may draw on: work and system notes never come back as memories or cards. */
const CONSUMER_ROLES = {
  resurface: ['thought', 'resource'],
  flashcards: ['thought', 'resource'],
  tensions: ['thought'],
  identity: ['thought'],
  kivo: ['thought', 'resource', 'work', 'system'],
} as const satisfies Record<string, readonly NoteRole[]>;

export type ProvenanceView = 'all' | 'ai' | 'thought' | 'resource';

/** Reason of the write that repairs a damaged header, and nothing else. */
export const REPAIR_FRONTMATTER_REASON = 'repair-frontmatter';

/** Tool of the background writes that let links follow a moved note. */
export const LINKER = 'linker';

export function isNoteRole(value: unknown): value is NoteRole {
  return NOTE_ROLES.some((role) => role === value);
}

export function isNoteOrigin(value: unknown): value is NoteOrigin {
  return NOTE_ORIGINS.some((origin) => origin === value);
}

export function consumesRole(consumer: keyof typeof CONSUMER_ROLES, role: NoteRole): boolean {
  return CONSUMER_ROLES[consumer].some((known) => known === role);
}

export function resolveRole(path: string, header: HeaderMap = {}): NoteRole {
  if (isNoteRole(header.role)) return header.role;
  if (isWork(path, header)) return 'work';
  if (isInfrastructure(path)) return 'system';
  return isResource(header) ? 'resource' : 'thought';
}

export function resolveOrigin(path: string, header: HeaderMap = {}): NoteOrigin {
  if (isNoteOrigin(header.origin)) return header.origin;
  const derived = /^(?:_wiki\/|_index\.md$)/i.test(path.replaceAll('\\', '/'));
  return derived || isResource(header) || isWork(path, header) ? 'ai' : 'human';
}

export function resolveProvenance(path: string, header: HeaderMap = {}): NoteProvenance {
  return {
    role: resolveRole(path, header),
    origin: resolveOrigin(path, header),
    ...(header.origin_tool !== undefined && { originTool: header.origin_tool }),
    inferred: !isNoteRole(header.role) || !isNoteOrigin(header.origin),
  };
}

/** Whether the folder tree shows a note in this view. */
export function matchesProvenanceView(
  view: ProvenanceView,
  path: string,
  header: HeaderMap = {},
): boolean {
  const { role, origin } = resolveProvenance(path, header);
  if (view === 'all') return true;
  if (view === 'ai') return origin === 'ai';
  return view === 'thought' ? role === 'thought' && origin !== 'ai' : role === 'resource';
}

/** Top-level keys of the header, the last of each. A damaged header counts as repaired. */
export function provenanceFrontmatter(text: string): HeaderMap {
  const yaml = frontmatterYaml(repairFrontmatter(text)?.text ?? text) ?? '';
  const entries = yaml.split(/\r?\n/).flatMap((line) => {
    const key = /^[\w-]+(?=:)/.exec(line)?.[0];
    if (key === undefined) return [];
    const value = line.slice(key.length + 1).trim();
    return [[key, value.replace(/^(["'])(.*)\1$/, '$2')] as const];
  });
  return Object.fromEntries(entries);
}

function provenanceBody(text: string): string {
  return frontmatterBody(repairFrontmatter(text)?.text ?? text);
}

/**
 * Whether a person changed enough of a text to share its authorship: at least 20 characters and one
 * in twenty of the longer body, blanks aside. An edit that would take too long to measure does not
 * count; the user can still validate the note.
 */
export function isMeaningfulHumanEdit(before: string, after: string): boolean {
  const [a, b] = [provenanceBody(before), provenanceBody(after)];
  // Most edits of a long note are short: only what lies between the common ends is looked at.
  const ends = commonEnds(a, b);
  while (ends.start > 0 && isWhiteSpace(a.charCodeAt(ends.start - 1))) ends.start--;
  while (ends.end > 0 && isWhiteSpace(a.charCodeAt(a.length - ends.end))) ends.end--;
  const [from, to] = [a, b].map((text) => squeeze(text, ends)) as [string, string];
  const longer = Math.max(from.length, to.length);
  if (from === to || longer < LEAST_EDIT) return false;

  const shared =
    squeezedLength(a.slice(0, ends.start)) + squeezedLength(a.slice(a.length - ends.end));
  const threshold = Math.max(LEAST_EDIT, Math.ceil((shared + longer) * 0.05));
  if (Math.abs(from.length - to.length) >= threshold) return true;
  const { start, end } = commonEnds(from, to);
  const [old, now] = [from.slice(start, from.length - end), to.slice(start, to.length - end)];
  if (old.length < threshold && now.length < threshold) return false;
  if (old.length * Math.min(now.length, 2 * threshold + 1) > 2_000_000) return false;
  return isDistanceAtLeast(threshold, old, now);
}

/** Characters that a person must change at least to share the authorship of a short text. */
const LEAST_EDIT = 20;

interface Ends {
  /** Characters that two texts have in common at their beginning, and at their end. */
  start: number;
  end: number;
}

function commonEnds(a: string, b: string): Ends {
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a.charCodeAt(start) === b.charCodeAt(start)) start++;
  let end = 0;
  const [lastA, lastB] = [a.length - 1, b.length - 1];
  while (end < shorter - start && a.charCodeAt(lastA - end) === b.charCodeAt(lastB - end)) end++;
  return { start, end };
}

/** The text between its ends, each run of white space one blank, none at the edges of a note. */
function squeeze(text: string, { start, end }: Ends): string {
  const squeezed = text.slice(start, text.length - end).replace(/\s+/g, ' ');
  const trimmed = start === 0 ? squeezed.trimStart() : squeezed;
  return end === 0 ? trimmed.trimEnd() : trimmed;
}

/**
 * The text to write, with who wrote it stamped at the end of its header. Throws `INVALID_FRONTMATTER`
 * when the header cannot take the stamp, except for what a user types: that is saved as it is.
 */
export function stampProvenance(
  path: string,
  text: string,
  context: WriteContext,
  before?: string,
): string {
  if (!/\.md$/i.test(path)) return text;
  if (context.actor === 'system' && context.tool === LINKER) return text; // the words are the same
  if (context.reason === REPAIR_FRONTMATTER_REASON) {
    const expected = before === undefined ? undefined : repairFrontmatter(before)?.text;
    if (context.actor === 'user' && text === expected) return text;
    throw invalidFrontmatter();
  }
  const isTyped = context.actor === 'user' && context.tool === 'editor';
  if (frontmatterSpan(text).kind === 'malformed') {
    if (isTyped) return text;
    throw invalidFrontmatter();
  }

  const note = repairFrontmatter(text)?.text ?? text;
  const stamp = provenanceAfter(path, text, context, before);
  const written = before === undefined && context.actor === 'kivo' ? [] : ownKeys(before ?? text);
  const keys = PROVENANCE_KEYS.filter((key) => !written.includes(key));
  const stamped = withStamp(note, keys, stamp);
  const isSound = !hasFrontmatter(note) || frontmatterBody(stamped) === frontmatterBody(note);
  if (isSound) return stamped;
  if (isTyped) return text; // the header has no room left
  throw invalidFrontmatter();
}

type Stamp = Record<(typeof PROVENANCE_KEYS)[number], string>;

function provenanceAfter(
  path: string,
  text: string,
  { actor, tool, ...context }: WriteContext,
  before: string | undefined,
): Stamp {
  const incoming = provenanceFrontmatter(text);
  const previous = before === undefined ? incoming : provenanceFrontmatter(before);
  const origin = originAfter(path, text, { actor, tool, ...context }, before);
  const oldTool = actor === 'user' && origin === 'ai' ? previous.origin_tool : undefined;
  return {
    origin,
    origin_tool: oldTool || tool,
    role: isNoteRole(previous.role) ? previous.role : (context.role ?? resolveRole(path, incoming)),
  };
}

/** What the assistant wrote stays its own until a person shares in it; `mixed` stays for good. */
function originAfter(
  path: string,
  text: string,
  { actor, origin, reason }: WriteContext,
  before: string | undefined,
): NoteOrigin {
  if (before === undefined) {
    if (origin !== undefined) return origin;
    return actor === 'kivo' ? 'ai' : resolveOrigin(path, provenanceFrontmatter(text));
  }
  const previous = resolveOrigin(path, provenanceFrontmatter(before));
  if (previous === 'ai' && actor === 'user') {
    const shares = reason === 'validate-provenance' || isMeaningfulHumanEdit(before, text);
    return shares ? 'mixed' : 'ai';
  }
  if (previous === 'human' && (actor === 'kivo' || (actor !== 'user' && origin === 'ai'))) {
    return provenanceBody(before).trim() === provenanceBody(text).trim() ? 'human' : 'mixed';
  }
  return previous;
}

/**
 * Keys of the stamp that the user holds for something else, such as `role: Designer` for a contact:
 * they stay, and the note's own role or origin is worked out.
 */
function ownKeys(text: string): string[] {
  const header = provenanceFrontmatter(text);
  const lines = yamlLines(text);
  const isOwn = (key: 'origin' | 'role') => {
    const at = lines.findLastIndex((line) => line.startsWith(`${key}:`));
    return at !== -1 && (header[key] !== '' || valueEnd(lines, at, lines.length) > at + 1);
  };
  return [
    ...(isNoteOrigin(header.origin) || !isOwn('origin') ? [] : ['origin']),
    ...(isNoteRole(header.role) || !isOwn('role') ? [] : ['role']),
  ];
}

function yamlLines(text: string): string[] {
  return frontmatterYaml(repairFrontmatter(text)?.text ?? text)?.split(/\r?\n/) ?? [];
}

/** The note with these keys, and only once, at the end of its header. */
function withStamp(note: string, keys: readonly (keyof Stamp)[], stamp: Stamp): string {
  const eol = note.includes('\r\n') ? '\r\n' : '\n';
  const added = keys.map((key) => `${key}: ${stamp[key]}${eol}`).join('');
  const span = frontmatterSpan(note);
  if (span.kind !== 'ok') {
    const bom = note.startsWith('\uFEFF') ? '\uFEFF' : '';
    return `${bom}---${eol}${added}---${eol}${note.slice(bom.length)}`;
  }
  const lines = note.slice(span.yamlFrom, span.yamlTo).split('\n');
  for (let at = lines.length - 1; at >= 0; at--) {
    if (!keys.some((key) => lines[at]!.startsWith(`${key}:`))) continue;
    const value = lines.slice(at, valueEnd(lines, at, lines.length));
    lines.splice(at, value.length, ...value.filter((line) => line.startsWith('#')));
  }
  return note.slice(0, span.yamlFrom) + lines.join('\n') + added + note.slice(span.yamlTo);
}

/** Whether the two texts are that many single-character edits apart, looking no further. */
function isDistanceAtLeast(threshold: number, a: string, b: string): boolean {
  let previous = new Int32Array(b.length + 2).fill(threshold);
  let current = previous.slice();
  for (let column = 0; column <= Math.min(threshold, b.length); column++) previous[column] = column;
  for (let row = 1; row <= a.length; row++) {
    const first = Math.max(1, row - threshold);
    const last = Math.min(b.length, row + threshold);
    current[first - 1] = first === 1 ? Math.min(row, threshold) : threshold;
    let nearest = current[first - 1]!;
    for (let column = first; column <= last; column++) {
      const same = a.charCodeAt(row - 1) === b.charCodeAt(column - 1);
      const replaced = previous[column - 1]! + (same ? 0 : 1);
      const added = Math.min(previous[column]!, current[column - 1]!) + 1;
      const steps = Math.min(replaced, added, threshold);
      current[column] = steps;
      if (steps < nearest) nearest = steps;
    }
    current[last + 1] = threshold;
    if (row > threshold && nearest === threshold) return true;
    [previous, current] = [current, previous];
  }
  return previous[b.length] === threshold;
}

function isWork(path: string, header: HeaderMap): boolean {
  return (
    /^\.orvane\/(?:pages|artifacts)\//i.test(path.replaceAll('\\', '/')) ||
    foldersOf(path).some((folder) => /^(?:chats?|studio|kivo-pages|kivo-code)$/.test(folder)) ||
    /^(?:kivo-page|studio|kivo-chat)$/.test(header.type ?? header.kind ?? '')
  );
}

function isInfrastructure(path: string): boolean {
  const names = /^(?:[._].*|templates?|logs?|attachments?|assets|trash|pi[eè]ces[-_ ]jointes)$/s;
  return /(?:^|[\\/])_index\.md$/i.test(path) || foldersOf(path).some((name) => names.test(name));
}

function isResource(header: HeaderMap): boolean {
  return (
    (Boolean(header.source) && header.source !== 'orvane-capture') ||
    Boolean(header.cluster || header.atomized || header.atomized_at || header.atomize) ||
    /^(?:atom|atomic|source|resource)$/.test(header.type ?? header.kind ?? '') ||
    /^(?:ingest|atomize|auto-atomize)$/.test(header.origin_tool ?? '')
  );
}

/** Folder names without their number: `10. Templates` is `templates`. */
function foldersOf(path: string): string[] {
  const folders = path.normalize('NFC').split(/[\\/]/).slice(0, -1);
  return folders.map((folder) =>
    folder
      .replace(/^\d+[.\s_-]+/, '')
      .trim()
      .toLowerCase(),
  );
}

function invalidFrontmatter(): Error {
  return Object.assign(new Error('INVALID_FRONTMATTER'), { code: 'INVALID_FRONTMATTER' });
}
