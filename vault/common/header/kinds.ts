// What kind of thing a note is, such as a decision or a journal page, where it can be told.

import { foldLetters } from '#base/common/prose/letters.ts';
import { baseName } from '../paths/entries.ts';
import { type FolderRole, folderRoleOf } from '../structure/roles.ts';
import { parseFrontmatter } from './properties.ts';

export type NoteKind =
  'decision' | 'question' | 'idea' | 'draft' | 'thesis' | 'journal' | 'project';

export interface KindSigns {
  path: string;
  content: string;
  title: string;
  tags: readonly string[];
  /** Date on which the note is to be looked at again. */
  review?: string | undefined;
}

/** Words of tags and type fields. */
const ALIASES: Readonly<Record<NoteKind, string>> = {
  decision: 'decision decisions decisiones decision-log',
  question: 'question questions pregunta preguntas open-question question-ouverte openquestions',
  idea: 'idee idees idea ideas',
  draft: 'draft drafts brouillon brouillons borrador borradores',
  thesis: 'these theses thesis tesis',
  journal: 'journal daily daily-note diary diario',
  project: 'project projects projet projets proyecto proyectos',
};

const NOTE_KIND_ALIASES: ReadonlyMap<string, NoteKind> = new Map(
  (Object.entries(ALIASES) as [NoteKind, string][]).flatMap(([kind, words]) =>
    words.split(' ').map((word) => [word, kind] as const),
  ),
);

const TYPE_KEYS = ['type', 'kind', 'category', 'categorie', 'note_type', 'notetype', 'tipo'];
const CONFIDENCE_KEYS = ['confidence', 'confidence_min', 'confidence_max'];
const STATUS_KEYS = ['status', 'statut', 'estado'];
const DRAFT_STATUSES = [
  'draft',
  'brouillon',
  'borrador',
  'wip',
  'en cours',
  'a ecrire',
  'to write',
];
const BLOCKING_TAG = 'objectifs';

const FOLDER_KINDS: Partial<Record<FolderRole, NoteKind>> = {
  decisions: 'decision',
  questions: 'question',
  ideas: 'idea',
  drafts: 'draft',
  theses: 'thesis',
  journal: 'journal',
};

/** A title such as "Decision: leave the town". */
const TITLE_KINDS: readonly [RegExp, NoteKind][] = (
  [
    ['d[ée]cisi[oó]n', 'decision'],
    ['id[ée]e|idea', 'idea'],
    ['th[èe]se|thesis|tesis', 'thesis'],
    ['brouillon|draft|borrador', 'draft'],
    ['projet|project|proyecto', 'project'],
    ['question|pregunta', 'question'],
  ] as const
).map(([words, kind]) => [new RegExp(`^(?:${words})\\s*[:—–-]\\s*\\S`, 'i'), kind]);

const DECISION_HEADING = /^#{1,3}[ \t]*d[ée]cisi[oó]n(?!\p{L})/imu;
const OPTIONS_HEADING =
  /^#{1,3}[ \t]*(?:options?|opciones|alternatives?|alternativas?)(?!\p{L})/imu;

/** The first sign that speaks decides: what the header says, then folder, title and text. */
export function inferNoteKind({
  path,
  content,
  title,
  tags,
  review,
}: KindSigns): NoteKind | undefined {
  if (isKindExcludedPath(path)) return undefined;
  const fields = parseFrontmatter(content, Infinity).map(({ key, values }) => ({
    key: key.toLowerCase(),
    values: values.map(normalizeKindValue),
  }));
  const types = fields.filter(({ key }) => TYPE_KEYS.includes(key)).flatMap(({ values }) => values);
  const declared = firstKind(types);
  if (declared) return declared;

  const labels = tags.map(normalizeKindValue);
  if (labels.includes(BLOCKING_TAG)) return undefined;
  const labelled = firstKind(labels);
  if (labelled) return labelled;
  for (const { key, values } of fields) {
    if (CONFIDENCE_KEYS.includes(key)) return 'decision';
    if (STATUS_KEYS.includes(key) && values.some((value) => DRAFT_STATUSES.includes(value))) {
      return 'draft';
    }
  }
  for (const folder of path.split('/').slice(0, -1)) {
    const role = folderRoleOf(folder);
    const kind = role && FOLDER_KINDS[role];
    if (kind) return kind;
  }
  const named = TITLE_KINDS.find(([pattern]) => pattern.test(title.trim()))?.[1];
  if (named) return named;
  if (/[?¿]\s*$/.test(title)) return 'question';
  if (/(?:^|\/)\d{4}-\d\d-\d\d(?:\.md)?$/i.test(path)) return 'journal';
  const weighs = DECISION_HEADING.test(content) && (review || OPTIONS_HEADING.test(content));
  return weighs ? 'decision' : undefined;
}

/** Tasks, conversations and hidden places hold no notes of any kind. */
function isKindExcludedPath(path: string): boolean {
  const rel = path.replaceAll('\\', '/').toLowerCase();
  return /^(?:tasks|chats)\//.test(rel) || /(?:^|\/)[._]/.test(rel);
}

/** `#type/Décisions` is "decisions". */
function normalizeKindValue(value: string): string {
  const name = value.trim().replace(/^#/, '');
  return foldLetters(baseName(name)).trim();
}

function firstKind(words: readonly string[]): NoteKind | undefined {
  for (const word of words) {
    const kind = NOTE_KIND_ALIASES.get(word);
    if (kind) return kind;
  }
  return undefined;
}
