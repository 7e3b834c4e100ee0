// What a run has worked out and what of it is written: kept in a note beside the others, so that the
// writing can be taken up again without asking any model. What is read back is trusted in nothing.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, listOf, recordOf, type UnknownRecord } from '#base/common/records.ts';
import { isLanguage } from '#contract/texts/languages.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import { baseName, noteBaseName } from '#vault/common/paths/entries.ts';
import { type Concept, type ConceptPlan, RELATION_KINDS, SECTION_KINDS } from './concept-plan.ts';
import { isIngestIndexPath } from './file-name.ts';
import type { Idea } from './ideas.ts';
import { addToNotion, bareIdeas, ideasOfConcept, laterIdeas } from './notion.ts';
import { isOtherSourcesItem, isSafeNotePath, type OtherSourcesItem } from './other-sources.ts';
import type { PlannedNote } from './placement.ts';
import type { CreatedNote } from './progress.ts';

/** A note as the vault stored it. */
export interface Receipt {
  path: string;
  content: string;
  actionId?: string;
}

export interface CheckpointNote {
  conceptId: string;
  planned: PlannedNote;
  state: 'pending' | 'created' | 'failed' | 'reused';
  receipt?: Receipt;
  issue?: 'write-failed' | 'links-conflict';
  /** The note that the vault has on this concept already. */
  existing?: { path: string; title: string; available: boolean };
  proposal?: OtherSourcesItem;
  proposalPublished?: boolean;
  /** Where the user moved the note; null when it was deleted. */
  now?: string | null;
  /** What was read later and is still to be added to the note. */
  addition?: string;
  /** A model has written it by now: it takes the place of the bare ideas that stand there. */
  isRenewed?: true;
}

/** What is made of the notes once they stand. */
export const FINISHING_STEPS = ['map', 'log', 'sheet', 'cards', 'links', 'tensions'] as const;
export type FinishingStep = (typeof FINISHING_STEPS)[number];

export interface IngestCheckpoint {
  version: 1;
  sourceKey: string;
  /** The root of the vault. */
  vaultId: string;
  folder: string;
  /** Files of the vault whose text was read: whoever writes the notes names them. */
  madeFrom?: readonly string[];
  plan: ConceptPlan;
  checkpointPath: string;
  indexPath: string;
  /** One for each concept. */
  notes: CheckpointNote[];
  notices: string[];
  indexReceipt?: Receipt;
  /** Passages of the source, and the numbers of those that no model has read yet. */
  passages?: number;
  unread?: number[];
  /** The concepts whose notes hold bare ideas, since no model wrote them. Earlier versions kept no list. */
  unwritten?: string[];
  /** Read, but not planned yet: a run that is cut off there goes on from them. */
  ideas?: readonly Idea[] | undefined;
  /** What models answered for notes that do not stand yet, by the hash of the question. */
  answers?: Readonly<Record<string, string>> | undefined;
  /** For how many notes, in their order, each step is done. Runs of earlier versions have none. */
  finished?: Partial<Record<FinishingStep, number>>;
  /** The key of the same text before it was corrected, whose notes this one takes over. */
  formerKey?: string;
}

export interface IngestWriteOutcome {
  checkpoint: IngestCheckpoint;
  indexPath: string | null;
  notesCreated: CreatedNote[];
  notesReused: CreatedNote[];
  /** Written once, and deleted by the user since. */
  notesDeleted: CreatedNote[];
  /** Passages that no model has read yet, of how many. */
  unread: number;
  passages: number;
  /** Notes that hold bare ideas until a model writes them. */
  unwritten: number;
  /** Ideas that were read, and wait for a model that makes notes of them. */
  unplanned: number;
  /** A summary, a map, cards or links are still to be made of the notes. */
  isUnfinished?: boolean;
  /** The author's map, which a person made their own: the notes are not in it. */
  keptMap?: string;
  /** Planned notes that are still missing. */
  failed: number;
  /** Why the first of them could not be written, for the user. */
  cause?: string;
  notices: string[];
}

/** A book of a thousand pages has a third of it. */
const MOST_CHARS = 32_000_000;

export function checkpointPathFor(folder: string, sourceKey: string): string {
  return `${folder}/_ingest-${contentHash(sourceKey)}.md`;
}

export function indexPathFor(folder: string, sourceKey: string): string {
  return `${folder}/Index — ${contentHash(sourceKey)}.md`;
}

/** What was worked out of a source, or of a part of it. */
export interface SourceReading {
  plan: ConceptPlan;
  /** For each concept that is new in the plan. */
  notes: readonly PlannedNote[];
  proposals: readonly OtherSourcesItem[];
  passages: number;
  unread: readonly number[];
  /** The concepts whose notes no model has written. Defaults to none. */
  unwritten?: readonly string[];
  /** By their concepts: notes of an earlier reading that a model has written now. */
  rewritten?: ReadonlyMap<string, PlannedNote>;
  /** Still to be planned. */
  ideas?: readonly Idea[];
  answers?: Readonly<Record<string, string>>;
}

export function newCheckpoint({
  sourceKey,
  vaultId,
  folder,
  madeFrom = [],
  ...reading
}: Pick<IngestCheckpoint, 'sourceKey' | 'vaultId' | 'folder' | 'madeFrom'> &
  SourceReading): IngestCheckpoint {
  return {
    version: 1,
    sourceKey,
    vaultId,
    folder,
    madeFrom,
    plan: reading.plan,
    checkpointPath: checkpointPathFor(folder, sourceKey),
    indexPath: indexPathFor(folder, sourceKey),
    notes: newNotes(reading, 0),
    notices: [],
    passages: reading.passages,
    unread: [...reading.unread],
    unwritten: [...(reading.unwritten ?? [])],
    ideas: reading.ideas,
    answers: reading.answers,
    finished: {},
  };
}

/**
 * The notes that an earlier try made of the same text, before it was corrected: what is planned for their
 * places takes them over, and so does the index.
 */
export function takeOverNotes(
  checkpoint: IngestCheckpoint,
  { notes, indexPath, indexReceipt, sourceKey: formerKey }: IngestCheckpoint,
): IngestCheckpoint {
  const earlier = new Map(notes.map(({ receipt, now = receipt?.path }) => [now, receipt]));
  return {
    ...checkpoint,
    formerKey,
    notes: checkpoint.notes.map((note) => {
      if (note.receipt) return note;
      const receipt = earlier.get(note.planned.path);
      return receipt ? { ...note, receipt, state: 'created', isRenewed: true } : note;
    }),
    ...(indexReceipt && !checkpoint.indexReceipt && { indexPath, indexReceipt }),
  };
}

/** With what was read later: new notes, and more to say in those that stand. */
export function extendCheckpoint(
  checkpoint: IngestCheckpoint,
  reading: SourceReading,
): IngestCheckpoint {
  const { plan, unread, unwritten = [], rewritten, ideas, answers, proposals } = reading;
  const claims = new Map(plan.evidence.map((item) => [item.id, item]));
  const notes = checkpoint.notes.map((note, at): CheckpointNote => {
    const written = rewritten?.get(note.conceptId);
    if (written && !note.receipt) return newNote(note.conceptId, written, proposals);
    if (written) {
      const { addition: _addition, ...known } = note; // it speaks of that, too
      return { ...known, planned: written, isRenewed: true };
    }
    const known = checkpoint.plan.concepts[at]!.claimIds.length;
    const more = plan.concepts[at]!.claimIds.slice(known).map((id) => claims.get(id)!);
    if (more.length === 0 || note.existing) return note;
    const text = laterIdeas(more, plan.sourceTitle);
    const planned = { ...note.planned, content: addToNotion(note.planned.content, text) };
    const addition = [note.addition, text].filter(Boolean).join('\n\n');
    return { ...note, planned, ...(note.receipt && { addition }) };
  });
  // Whoever wants a deleted note back wants it written.
  const deleted = notes.filter(({ now }) => now === null).map(({ conceptId }) => conceptId);
  const back = checkpoint.unwritten?.filter((id) => deleted.includes(id)) ?? [];
  return {
    ...checkpoint,
    plan,
    notes: [...notes, ...newNotes(reading, notes.length)],
    unread: [...unread],
    unwritten: [...new Set([...unwritten, ...back])],
    ideas,
    answers,
  };
}

function newNotes({ plan, notes, proposals }: SourceReading, known: number): CheckpointNote[] {
  return notes.map((planned, at) => newNote(plan.concepts[known + at]!.id, planned, proposals));
}

function newNote(
  conceptId: string,
  planned: PlannedNote,
  proposals: readonly OtherSourcesItem[],
): CheckpointNote {
  if (!planned.duplicateOf) return { conceptId, planned, state: 'pending' };
  const proposal = proposals.find(({ notion }) => notion.path === planned.path);
  if (!isOtherSourcesItem(proposal)) throw new Error('INGEST_DUPLICATE_WITHOUT_PROPOSAL');
  const { path, title } = planned.duplicateOf;
  const existing = { path, title, available: false };
  return { conceptId, planned, state: 'reused', existing, proposal, proposalPublished: false };
}

export function checkpointText(checkpoint: IngestCheckpoint): string {
  const json = JSON.stringify(checkpoint, null, 2);
  return `---\ntype: ingest-plan\n---\n\n\`\`\`orvane-ingest\n${json}\n\`\`\`\n`;
}

/**
 * The state in a vault that was moved since, or that another computer shares: it is that of this one. So
 * is that of a source whose folder lies elsewhere by now.
 */
export function checkpointInVault(text: string, vaultId: string, folder: string): string {
  const own = text.replace(
    /"vaultId": *"(?:[^"\\]|\\.)*"/,
    () => `"vaultId":${JSON.stringify(vaultId)}`,
  );
  const [, before] = /"folder": *"((?:[^"\\]|\\.)*)"/.exec(own) ?? [];
  const now = JSON.stringify(folder).slice(1, -1);
  if (!before || before === now) return own;
  const paths = new RegExp(`((?<!\\\\)"|\\[\\[)${RegExp.escape(before)}(?=[/"])`, 'g');
  return own.replace(paths, (_path, start: string) => start + now);
}

/** Null for whatever this run of this source in this vault has not written itself. */
export function validateCheckpoint(
  text: string,
  sourceKey: string,
  vaultId: string,
  folder: string,
): IngestCheckpoint | null {
  if (text === '' || text.length > MOST_CHARS) return null;
  const json = /^```orvane-ingest\r?\n([\s\S]*?)\r?\n```[ \t]*\r?$/m.exec(text)?.[1];
  const value = parseRecord(json);
  try {
    if (!value || !isSound(value, { sourceKey, vaultId, folder })) return null;
    return value as unknown as IngestCheckpoint;
  } catch {
    return null; // a member that is not what its neighbours promise
  }
}

export function outcomeOf(checkpoint: IngestCheckpoint): IngestWriteOutcome {
  const { notes, plan, notices, indexReceipt, unread = [], passages = 0, ideas = [] } = checkpoint;
  const unwritten = unwrittenNotes(checkpoint);
  const isMissing = (note: CheckpointNote) => {
    const { existing, receipt, proposalPublished } = note;
    if (!existing) return !receipt;
    return !existing.available || (!proposalPublished && !unwritten.includes(note));
  };
  const written = notes.flatMap(({ receipt, now = receipt?.path, planned }) =>
    receipt ? [{ path: now ?? null, planned, receipt }] : [],
  );
  return {
    checkpoint,
    indexPath: indexReceipt?.path ?? null,
    notesCreated: written.flatMap(({ path, planned: { title }, receipt }) => {
      if (path === null) return [];
      const isRenamed = baseName(path) !== baseName(receipt.path);
      return [{ path, title: isRenamed ? noteBaseName(path) : title }];
    }),
    notesDeleted: written.flatMap(({ path, planned }) =>
      path === null ? [{ path: planned.path, title: planned.title }] : [],
    ),
    notesReused: notes.flatMap(({ existing, planned }) =>
      existing?.available ? [{ path: existing.path, title: planned.title }] : [],
    ),
    unread: unread.length,
    passages,
    unwritten: unwritten.filter(({ receipt, existing }) => receipt ?? existing).length,
    unplanned: ideas.length,
    failed: notes.filter(isMissing).length,
    notices: [...new Set([...plan.notices, ...notices])],
  };
}

/** How much waits for a model that answers: none of it is ever made twice. */
export function leftToModels(outcome: IngestWriteOutcome): number {
  const { unread, unwritten, unplanned, isUnfinished = false } = outcome;
  return unread + unwritten + unplanned + Number(isUnfinished);
}

/** With notes that could not be written, or not before a stop. */
export function leftToDo(outcome: IngestWriteOutcome): number {
  return outcome.failed + leftToModels(outcome);
}

/** Those that were not deleted since. */
export function unwrittenNotes({ notes, unwritten = [] }: IngestCheckpoint): CheckpointNote[] {
  return notes.filter(({ conceptId, now }) => now !== null && unwritten.includes(conceptId));
}

/** Earlier versions only kept that some notes hold bare ideas: their texts tell which. */
export function withUnwritten(checkpoint: IngestCheckpoint): IngestCheckpoint {
  const { plan, notes, unwritten = [] } = checkpoint;
  const claims = new Map(plan.evidence.map(({ id, claim }) => [id, claim]));
  const isBare = (concept: Concept, at: number) => {
    const own = concept.claimIds.map((id) => claims.get(id)!);
    const { planned, existing } = notes[at]!;
    const holdsIdeas = !existing && planned.content.includes(bareIdeas(concept.claimIds, own));
    return holdsIdeas && ideasOfConcept(concept, own) !== undefined;
  };
  const bare = plan.notices.includes('synthesis-fallback') ? plan.concepts.filter(isBare) : [];
  const ids = new Set([...unwritten, ...bare.map(({ id }) => id)]);
  if (ids.size === unwritten.length) return { ...checkpoint, unwritten };
  const notices = plan.notices.filter((notice) => notice !== 'synthesis-fallback');
  return { ...checkpoint, plan: { ...plan, notices }, unwritten: [...ids] };
}

interface Expected {
  sourceKey: string;
  vaultId: string;
  folder: string;
}

function isSound(value: UnknownRecord, { sourceKey, vaultId, folder }: Expected): boolean {
  const { notes, plan, indexReceipt, notices, indexPath } = value;
  if (value.version !== 1 || value.sourceKey !== sourceKey) return false;
  if (value.vaultId !== vaultId || value.folder !== folder) return false;
  if (!isRecord(plan) || !Array.isArray(notes)) return false;
  const isInside = (path: unknown): path is string =>
    typeof path === 'string' &&
    path.startsWith(`${folder}/`) &&
    !/[\\\x00-\x1f\x7f]/.test(path) &&
    !path.split('/').some((segment) => segment === '..' || segment === '.');
  const isIndexName = isInside(indexPath) && isIngestIndexPath(indexPath);
  const isIndexSound =
    indexReceipt === undefined ||
    (isReceipt(indexReceipt, isInside) && indexReceipt.path === indexPath);
  return (
    value.checkpointPath === checkpointPathFor(folder, sourceKey) &&
    isIndexName &&
    isIndexSound &&
    isTexts(notices) &&
    (value.madeFrom === undefined || isTexts(value.madeFrom)) &&
    (value.formerKey === undefined || typeof value.formerKey === 'string') &&
    (value.passages === undefined || isCount(value.passages)) &&
    (value.unread === undefined || listOf(value.unread).every(isCount)) &&
    (value.unwritten === undefined || isTexts(value.unwritten)) &&
    (value.ideas === undefined || (Array.isArray(value.ideas) && value.ideas.every(isStatement))) &&
    (value.answers === undefined || isTexts(Object.values(recordOf(value.answers)))) &&
    (value.finished === undefined || Object.values(recordOf(value.finished)).every(isCount)) &&
    isPlan(plan) &&
    areNotes(notes, plan as unknown as ConceptPlan, folder, isInside)
  );
}

function isPlan(plan: UnknownRecord): boolean {
  const { evidence, concepts, exclusions } = plan;
  if (plan.version !== 1 || typeof plan.sourceTitle !== 'string') return false;
  if (!isCount(plan.calls) || !isCount(plan.inputChars) || !isLanguage(plan.lang)) return false;
  if (!isTexts(plan.notices)) return false;
  if (![evidence, concepts, exclusions].every(Array.isArray)) return false;

  const waiting = new Set<unknown>();
  const isEvidence = listOf(evidence).every((item) => {
    if (!isRecord(item) || typeof item.id !== 'string' || !/^c\d+$/.test(item.id)) return false;
    const isNew = !waiting.has(item.id);
    waiting.add(item.id);
    return isNew && isClaim(item.claim) && isVerified(item.verified);
  });
  const ids = new Set(listOf(concepts).map((concept) => isRecord(concept) && concept.id));
  const areConcepts =
    ids.size === listOf(concepts).length &&
    listOf(concepts).every((concept) => isConcept(concept, ids, waiting));
  const areExcluded = listOf(exclusions).every(
    (item) => isRecord(item) && isFilled(item.reason) && waiting.delete(item.claimId),
  );
  return isEvidence && areConcepts && areExcluded && waiting.size === 0;
}

/** Takes its ideas from those that wait: each belongs to one place. */
function isConcept(concept: unknown, ids: ReadonlySet<unknown>, waiting: Set<unknown>): boolean {
  if (!isRecord(concept)) return false;
  const { id, title, claimIds, chapters, aliases, sections, relations, ambiguities, family } =
    concept;
  const areOwn = (list: unknown) =>
    Array.isArray(list) && list.length > 0 && list.every((id) => listOf(claimIds).includes(id));
  return (
    typeof id === 'string' &&
    isFilled(title) &&
    isTexts(claimIds) &&
    claimIds.length > 0 &&
    claimIds.every((claimId) => waiting.delete(claimId)) &&
    Array.isArray(chapters) &&
    chapters.every(isCount) &&
    isTexts(aliases) &&
    isTexts(ambiguities) &&
    (family === null || typeof family === 'string') &&
    Array.isArray(sections) &&
    sections.every(
      (section) =>
        isRecord(section) &&
        typeof section.label === 'string' &&
        SECTION_KINDS.some((kind) => kind === section.kind) &&
        areOwn(section.claimIds),
    ) &&
    Array.isArray(relations) &&
    relations.every(
      (relation) =>
        isRecord(relation) &&
        relation.to !== id &&
        ids.has(relation.to) &&
        RELATION_KINDS.some((kind) => kind === relation.kind) &&
        areOwn(relation.claimIds),
    )
  );
}

function isClaim(claim: unknown): boolean {
  return (
    isStatement(claim) &&
    isRecord(claim) &&
    isTexts(claim.evidences) &&
    Array.isArray(claim.fromChunks) &&
    claim.fromChunks.every(isCount) &&
    (claim.statements === undefined ||
      (Array.isArray(claim.statements) && claim.statements.every(isStatement)))
  );
}

function isStatement(value: unknown): boolean {
  return (
    isRecord(value) &&
    isTexts([value.title, value.body, value.evidence, value.chunkTitle]) &&
    isCount(value.chunkIndex) &&
    (value.tags === undefined || isTexts(value.tags))
  );
}

function isVerified(quotes: unknown): boolean {
  if (quotes === undefined) return true;
  return (
    Array.isArray(quotes) &&
    quotes.every(
      (quote) =>
        isRecord(quote) &&
        typeof quote.text === 'string' &&
        (quote.page === undefined || (isCount(quote.page) && quote.page > 0)) &&
        (quote.chapter === undefined || typeof quote.chapter === 'string'),
    )
  );
}

function areNotes(
  notes: readonly unknown[],
  plan: ConceptPlan,
  folder: string,
  isInside: (path: unknown) => path is string,
): boolean {
  const open = new Set(plan.concepts.map(({ id }) => id));
  const paths = new Set<string>();
  return (
    notes.length === plan.concepts.length &&
    notes.every((value) => {
      if (!isRecord(value) || !isRecord(value.planned)) return false;
      const note = value as unknown as CheckpointNote;
      const { planned, state, receipt, issue, existing, proposalPublished } = note;
      const isNew = !paths.has(planned.path);
      paths.add(planned.path);
      return (
        open.delete(note.conceptId) &&
        isNew &&
        isInside(planned.path) &&
        planned.path.endsWith('.md') &&
        isTexts([planned.content, planned.title]) &&
        isTexts(planned.links) &&
        ['pending', 'created', 'failed', 'reused'].includes(state) &&
        (issue === undefined || typeof issue === 'string') &&
        (note.addition === undefined || typeof note.addition === 'string') &&
        (note.isRenewed === undefined || note.isRenewed === true) &&
        (note.now === undefined || note.now === null || isSafeNotePath(note.now)) &&
        (receipt === undefined ? state !== 'created' : state === 'created') &&
        (receipt === undefined || isReceipt(receipt, isInside)) &&
        (proposalPublished === undefined || typeof proposalPublished === 'boolean') &&
        (existing === undefined ? isPlainNote(note) : isReusedNote(note, plan, folder))
      );
    })
  );
}

function isPlainNote({ state, proposal, proposalPublished, planned }: CheckpointNote): boolean {
  const isProposed = proposal !== undefined || proposalPublished !== undefined;
  return state !== 'reused' && !isProposed && planned.duplicateOf === undefined;
}

function isReusedNote(note: CheckpointNote, plan: ConceptPlan, folder: string): boolean {
  const { existing, proposal, planned, state, receipt } = note;
  return (
    isRecord(existing) &&
    isSafeNotePath(existing.path) &&
    typeof existing.title === 'string' &&
    typeof existing.available === 'boolean' &&
    receipt === undefined &&
    state === 'reused' &&
    isOtherSourcesItem(proposal) &&
    proposal.target.path === existing.path &&
    proposal.notion.path === planned.path &&
    proposal.notion.title === planned.title &&
    proposal.source.folder === folder &&
    proposal.source.title === plan.sourceTitle &&
    proposal.lang === plan.lang
  );
}

function isReceipt(value: unknown, isInside: (path: unknown) => path is string): value is Receipt {
  return (
    isRecord(value) &&
    isInside(value.path) &&
    typeof value.content === 'string' &&
    (value.actionId === undefined || typeof value.actionId === 'string')
  );
}

function isCount(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0;
}

function isFilled(value: unknown): boolean {
  return typeof value === 'string' && value.trim() !== '';
}

function isTexts(value: unknown): value is string[] {
  return Array.isArray(value) && value.every((text) => typeof text === 'string');
}
