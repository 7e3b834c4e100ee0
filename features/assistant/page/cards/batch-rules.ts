// Notes and pages that are to be created together: what such a plan may hold.

import { isRecord } from '#base/common/records.ts';
import { extractJsonLenient } from '#features/models/common/json-lenient.ts';
import { chatSlug } from '#vault/common/chat-note.ts';
import { sanitizeNoteFileName } from '#vault/common/links/relink.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { validateHtml } from '../../common/html-rules.ts';
import { safeNotePath } from '../tools/note-paths.ts';

export const BATCH_LIMITS = {
  items: 24,
  itemBytes: 120_000,
  totalBytes: 800_000,
  /** Of a model, while a plan is made. */
  calls: 25,
} as const;

/** What a model plans. */
export interface PlannedItem {
  kind: 'note' | 'page';
  title: string;
  brief: string;
}

/** What the user is asked to agree to. */
export interface BatchPlan {
  id: string;
  /** The root of the vault that it was made for. */
  vaultId: string;
  items: readonly BatchItem[];
  /** Paths of the notes whose words the model had for them. */
  madeFrom?: readonly string[];
}

export interface BatchItem {
  id: string;
  kind: 'note' | 'page';
  title: string;
  path: string;
  /** All of it: Markdown, or the HTML of a page. */
  content: string;
  /** Items that have to be created before. */
  dependsOn: readonly string[];
  /** Nothing may stand there yet. */
  initial: 'absent';
}

const PAGES_DIR = '.orvane/pages/';
const PAGE_PATH = /^\.orvane\/pages\/[a-z0-9-]+\.html$/;
const MOST_TITLE_CHARS = 200;
const MOST_BRIEF_CHARS = 4000;

/** What a model answered. Throws when it is no plan, or not one of `count` items. */
export function parseBatchPlanJson(answer: string, count?: number): PlannedItem[] {
  const items = parsedList(answer);
  const isWanted = count === undefined ? items.length > 0 : items.length === count;
  if (!isWanted || items.length > BATCH_LIMITS.items) throw new Error('batch_count_mismatch');
  return items.map((item) => {
    const { kind, title, brief } = isRecord(item) ? item : {};
    if (
      (kind !== 'note' && kind !== 'page') ||
      !isText(title, MOST_TITLE_CHARS) ||
      !isText(brief, MOST_BRIEF_CHARS)
    ) {
      throw new Error('batch_invalid_plan');
    }
    return { kind, title: title.trim(), brief: brief.trim() };
  });
}

/** `folder` is where new notes go. */
export function batchItemPath(
  { kind, title }: Pick<PlannedItem, 'kind' | 'title'>,
  folder: string,
): string {
  if (kind === 'page') return `${PAGES_DIR}${chatSlug(title)}.html`;
  // ".NET" would be a hidden file.
  return `${folder}/${sanitizeNoteFileName(title.replace(/[\\/:*?"<>|\u0000-\u001f]/g, '-'))}.md`;
}

export function isPagePath(path: string): boolean {
  return PAGE_PATH.test(path);
}

export function pageSlugOf(path: string): string {
  return path.slice(PAGES_DIR.length, -'.html'.length);
}

/** Throws the code of the first fault. */
export function validateBatchPlan({ id, vaultId, items }: BatchPlan): void {
  if (!id || !vaultId || items.length === 0 || items.length > BATCH_LIMITS.items) {
    throw new Error('batch_size');
  }
  const ids = new Set<string>();
  const paths = new Set<string>();
  let total = 0;
  for (const item of items) {
    const bytes = new TextEncoder().encode(item.content).length;
    total += bytes;
    const fault = faultOf(item, ids, paths);
    if (fault) throw new Error(fault);
    if (bytes > BATCH_LIMITS.itemBytes || total > BATCH_LIMITS.totalBytes) {
      throw new Error('batch_bytes');
    }
    ids.add(item.id);
    paths.add(item.path.toLowerCase());
  }
}

function faultOf(
  { id, kind, title, path, content, dependsOn, initial }: BatchItem,
  earlier: ReadonlySet<string>,
  taken: ReadonlySet<string>,
): string | null {
  const isNotePath = safeNotePath(path) === path && !isKivoBlindPath(path);
  const isSound = kind === 'note' ? isNotePath : kind === 'page' && isPagePath(path);
  if (!isSound || initial !== 'absent') return 'batch_target';
  if (!id || earlier.has(id) || taken.has(path.toLowerCase())) return 'batch_duplicate';
  const isReady = dependsOn.every((before) => earlier.has(before));
  if (!title.trim() || !content.trim() || !isReady) return 'batch_dependency';
  return kind === 'page' && !validateHtml(content).ok ? 'batch_html_rejected' : null;
}

/** Models like to say something around it. */
function parsedList(answer: string): unknown[] {
  const accept = (value: unknown) => Array.isArray(value) && value.every(isRecord);
  const list = extractJsonLenient(answer, 'array', { wrapperKeys: ['items', 'plan'], accept });
  if (list) return list;
  throw new Error(
    extractJsonLenient(answer, 'object') ? 'batch_count_mismatch' : 'batch_invalid_plan',
  );
}

function isText(value: unknown, most: number): value is string {
  return typeof value === 'string' && value.trim() !== '' && value.length <= most;
}
