// A conversation with Kivo as a note: readable in any editor, and read back as people left it.

import { localDateIso } from '#base/common/local-date.ts';
import { parseJson } from '#base/common/parse-json.ts';
import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { plainSlug } from '#base/common/prose/letters.ts';
import { noteYamlText } from './header/fields.ts';
import { frontmatterBody } from './header/frontmatter.ts';
import { isNoteRole } from './header/provenance.ts';
import { type NoteContext, validNoteContext } from './note-context.ts';

export interface ChatThread {
  /** The name of its file, without `.md`; fixed once the thread is saved. */
  id: string;
  title: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  updatedAt: number;
  messages: readonly ChatMessage[];
  roleId?: string;
  /** The note that the conversation is about. */
  noteContext?: NoteContext;
  /** What people wrote into its file themselves, each as it stood there. */
  own?: { header: string; preface: string };
}

export interface ChatMessage {
  role: 'user' | 'assistant';
  content: string;
  /** Milliseconds since the epoch; a file keeps the minutes only. */
  ts: number;
  /** What an answer is. */
  kind?: 'question' | 'page' | 'code';
  artifact?: ChatArtifact;
  attachments?: readonly AttachmentName[];
  /** Paths of the notes that an answer was drawn from. The file keeps only the links in its words. */
  sources?: readonly string[];
  /** Paths of the private notes whose words it may hold. */
  madeFrom?: readonly string[];
}

/** Pages are kept elsewhere. A script is kept here, unless its user wanted it among the files. */
export type ChatArtifact = { slug: string } | { filename: string; code?: string };

/** What a conversation remembers of a file: never its text. */
export interface AttachmentName {
  name: string;
  chars: number;
}

export const CHATS_DIR = 'Chats';
/** What each save of a conversation calls itself in the history. */
export const CHAT_TOOL = 'kivo-chat';
const UNTITLED_CHAT = 'Conversation';

/** Other notes in the folder are no conversations. */
export const CHAT_FILE = /^\d{4}-\d{2}-\d{2}-[a-z0-9-]{1,64}\.md$/;

/** Written anew by each save, here or on its way to the disk. */
const SAVED_FIELD =
  /^(?:type|id|created|updated|casquette|note-context|role|origin|origin_tool)\s*:/;

const MOST_TITLE_CHARS = 60;
const MOST_ATTACHMENT_NAME_CHARS = 120;

/** A line that would open the next message. A space before it keeps it in the text. */
const SPEAKER_IN_TEXT = /^( *\*\*(?:Toi|Kivo)\*\*\s*—)/gm;
const SHIELDED_SPEAKER = /^ ( *\*\*(?:Toi|Kivo)\*\*\s*—)/gm;
const SPEAKER = /^\*\*(Toi|Kivo)\*\*\s*—\s*(.*)$/;
const ATTACHMENT = /^pièce jointe : (.+) \((\d+) caractères\)$/;

/** Conversations have a list of their own: among the notes that somebody wrote they are in the way. */
export function isChatPath(path: string): boolean {
  return path.startsWith(`${CHATS_DIR}/`);
}

/** What a conversation is called; undefined for other notes. Links know only the name of its file. */
export function chatTitleOf(path: string, text: string): string | undefined {
  if (!isChatPath(path) || headerFields(text).get('type') !== 'kivo-chat') return undefined;
  return /^# (.*\S)/m.exec(frontmatterBody(text))?.[1];
}

export function chatFileName({ id }: Pick<ChatThread, 'id'>): string {
  return `${id}.md`;
}

/** Day and title. Two conversations may share it: whoever saves them gives the second another. */
export function chatIdFor(title: string, createdAt: number): string {
  return `${localDateIso(new Date(createdAt))}-${chatSlug(title)}`;
}

export function chatSlug(title: string): string {
  const slug = plainSlug(title);
  return slug.slice(0, MOST_TITLE_CHARS) || 'conversation';
}

export function chatTitleFrom(text: string): string {
  const line = oneLine(text);
  const title = cutText(line, MOST_TITLE_CHARS).trim();
  const lastSpace = title.length < MOST_TITLE_CHARS ? -1 : title.lastIndexOf(' ');
  const whole = lastSpace > 20 ? title.slice(0, lastSpace) : title;
  // A link may have lost its end.
  return whole.replace(/!?\[\[([^[\]]*)\]?$|!?\[$/, '$1').trim() || UNTITLED_CHAT;
}

/** 1 to 64 lower-case letters, digits and hyphens. */
export function isRoleId(value: unknown): value is string {
  return typeof value === 'string' && /^[a-z0-9][a-z0-9-]{0,63}$/.test(value);
}

export function serializeChatNote(thread: ChatThread): string {
  const { id, title, createdAt, updatedAt, messages, roleId, noteContext, own } = thread;
  const header = [
    '---',
    'type: kivo-chat',
    `id: ${id}`,
    `created: ${new Date(createdAt).toISOString()}`,
    `updated: ${new Date(updatedAt).toISOString()}`,
    // Not `role`: that key says what kind of note this is, and each save writes it.
    ...(roleId ? [`casquette: ${roleId}`] : []),
    ...(noteContext ? [`note-context: ${JSON.stringify(noteContext)}`] : []),
    ...(own?.header ? [own.header] : []),
    '---',
    `# ${title}`,
  ].join('\n');
  const preface = own?.preface ? [own.preface] : [];
  return `${[header, ...preface, ...messages.map(messageText)].join('\n\n')}\n`;
}

/** Null for a note that is no conversation. */
export function parseChatNote(text: string, now: number): ChatThread | null {
  if (!text.trim()) return null;
  const fields = headerFields(text);
  if ((fields.get('type') ?? 'kivo-chat') !== 'kivo-chat') return null;
  const lines = frontmatterBody(text).split(/\r?\n/);
  const first = lines.findIndex((line) => line.trim());
  const heading = /^# (.*)$/.exec(lines[first]?.trim() ?? '')?.[1]?.trim();
  const createdAt = timeOf(fields.get('created')) ?? now;
  const said = lines.slice(heading === undefined ? 0 : first + 1);
  const messages = readMessages(said, createdAt);
  if (!heading && messages.length === 0) return null;
  const question = messages.find(({ role }) => role === 'user')?.content ?? '';
  const title = heading || chatTitleFrom(question);
  const roleId = [fields.get('role'), fields.get('casquette')].find(
    (role) => isRoleId(role) && !isNoteRole(role),
  );
  const noteContext = validNoteContext(parseJson(fields.get('note-context')));
  const opening = said.findIndex((line) => SPEAKER.test(line));
  const own = {
    header: ownHeader(text),
    preface: said
      .slice(0, opening < 0 ? undefined : opening)
      .join('\n')
      .trim(),
  };
  return {
    id: fields.get('id') || chatIdFor(title, createdAt),
    title,
    createdAt,
    updatedAt: timeOf(fields.get('updated')) ?? createdAt,
    messages,
    ...(roleId && { roleId }),
    ...(noteContext && { noteContext }),
    ...((own.header || own.preface) && { own }),
  };
}

/** The fields that no save writes, such as tags, with the lines that belong to each. */
function ownHeader(text: string): string {
  const fields = (noteYamlText(text) ?? '').split(/\r?\n(?=[^\s#-])/);
  return fields
    .filter((field) => !SAVED_FIELD.test(field))
    .join('\n')
    .trim();
}

function messageText(
  message: ChatMessage,
  at: number,
  { [at - 1]: before }: readonly ChatMessage[],
): string {
  const { role, content, ts, artifact, attachments = [], madeFrom = [], sources = [] } = message;
  const time = new Date(ts).toTimeString().slice(0, 5);
  if (role === 'user') {
    const files = attachments.flatMap(attachmentLine);
    const text = [...files, ...(files.length > 0 ? [''] : []), content.trim()].join('\n');
    const quoted = text.replace(/^/gm, '> ').replace(/^> $/gm, '>');
    return `**Toi** — ${time}${notesMarker(madeFrom)}\n\n${quoted}`;
  }
  // Without a mark, links here and in the question tell of notes that were read.
  const isNaming = message.madeFrom && sources.length === 0;
  const hasLinks = `${before?.content}${content}`.includes('[[');
  const marker = artifact ? artifactMarker(artifact) : notesMarker(madeFrom, isNaming && hasLinks);
  const text = [content.trim(), ...(artifact ? scriptBlock(artifact) : [])].join('\n\n');
  return `**Kivo** — ${time}${marker}\n\n${text.replace(SPEAKER_IN_TEXT, ' $1')}`.trimEnd();
}

function attachmentLine({ name, chars }: AttachmentName): string[] {
  const shown = cutText(oneLine(name), MOST_ATTACHMENT_NAME_CHARS);
  const count = Math.max(0, Math.round(chars) || 0);
  return shown ? [`pièce jointe : ${shown} (${count} caractères)`] : [];
}

/** In a fence that is longer than any within. */
function scriptBlock(artifact: ChatArtifact): string[] {
  if (!('code' in artifact) || artifact.code === undefined) return [];
  const { code, filename } = artifact;
  const longest = Math.max(2, ...Array.from(code.matchAll(/`+/g), ([marks]) => marks.length));
  const fence = '`'.repeat(longest + 1);
  return [`${fence}${filename.slice(filename.lastIndexOf('.') + 1)}\n${code}\n${fence}`];
}

const SCRIPT_BLOCK = /(?:^|\n)(`{3,})[^\n`]*\n(.*)\n\1$/s;

function artifactMarker(artifact: ChatArtifact): string {
  return 'slug' in artifact
    ? `\n<!-- kivo:page:${artifact.slug} -->`
    : `\n<!-- kivo:code:${artifact.filename} -->`;
}

/** Nothing in the name of a note may end the comment. */
function notesMarker(paths: readonly string[], isForNone = false): string {
  if (paths.length === 0 && !isForNone) return '';
  return `\n<!-- kivo:notes:${JSON.stringify(paths).replaceAll('>', '\\u003e')} -->`;
}

function notesMarked(marker: string): string[] | undefined {
  const paths = parseJson(/^<!--\s*kivo:notes:(.*?)\s*-->/.exec(marker)?.[1]);
  return Array.isArray(paths) ? paths.filter((path) => typeof path === 'string') : undefined;
}

function headerFields(text: string): Map<string, string> {
  const lines = (noteYamlText(text) ?? '').matchAll(/^([\w-]+):[^\S\n]*(.*)$/gm);
  return new Map([...lines].map(([, key = '', value = '']) => [key, value.trim()]));
}

function readMessages(lines: readonly string[], createdAt: number): ChatMessage[] {
  const found: { speaker: string; time: string; lines: string[] }[] = [];
  for (const line of lines) {
    const [, speaker, time = ''] = SPEAKER.exec(line) ?? [];
    if (speaker) found.push({ speaker, time, lines: [] });
    else found.at(-1)?.lines.push(line);
  }
  return found.flatMap(({ speaker, time, lines }) => {
    const ts = timeOfDay(time, createdAt);
    const text = lines.join('\n').trim();
    return speaker === 'Toi' ? userMessage(text, ts) : answerMessage(text, ts);
  });
}

function userMessage(text: string, ts: number): ChatMessage[] {
  const marker = /^<!--\s*kivo:notes:.*(?:\n|$)/.exec(text)?.[0] ?? '';
  const madeFrom = notesMarked(marker);
  const quoted = text.slice(marker.length).trim();
  const lines = quoted.replace(/^> ?/gm, '').trim().split('\n');
  const attachments: AttachmentName[] = [];
  for (const line of lines) {
    const [, name, chars] = ATTACHMENT.exec(line.trim()) ?? [];
    if (!name) break;
    attachments.push({ name, chars: Number(chars) });
  }
  const content = lines.slice(attachments.length).join('\n').trim();
  if (!content && attachments.length === 0) return [];
  return [
    {
      ...({ role: 'user', content, ts } as const),
      ...(attachments.length > 0 && { attachments }),
      ...(madeFrom && { madeFrom }),
    },
  ];
}

/** Only what stands before the text is a mark: an answer may speak of one. */
function answerMessage(text: string, ts: number): ChatMessage[] {
  const marker = /^<!--\s*kivo:(?:page|code|notes):.*(?:\n|$)/.exec(text)?.[0] ?? '';
  const content = text.slice(marker.length).replace(SHIELDED_SPEAKER, '$1').trim();
  const slug = /^<!--\s*kivo:page:([a-z0-9-]+)\s*-->/i.exec(marker)?.[1];
  const filename = /^<!--\s*kivo:code:([a-z0-9.-]+)\s*-->/i.exec(marker)?.[1];
  if (slug) return [{ role: 'assistant', content, ts, kind: 'page', artifact: { slug } }];
  if (filename) {
    const block = SCRIPT_BLOCK.exec(content);
    const artifact = block ? { filename, code: block[2]! } : { filename };
    const said = content.slice(0, block?.index).trim();
    return [{ role: 'assistant', content: said, ts, kind: 'code', artifact }];
  }
  const madeFrom = notesMarked(marker);
  const answer = { role: 'assistant', content, ts } as const;
  return content ? [madeFrom ? { ...answer, madeFrom } : answer] : [];
}

function timeOfDay(time: string, createdAt: number): number {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})/.exec(time) ?? [];
  if (!hours) return createdAt;
  return new Date(createdAt).setHours(Number(hours), Number(minutes), 0, 0);
}

function timeOf(text: string | undefined): number | undefined {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? undefined : time;
}
