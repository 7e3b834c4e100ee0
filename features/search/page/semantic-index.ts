// Keeps the index of meanings current: a first pass soon after the start, changed notes when they
// rest, and everything again now and then.

import { createDelay } from '#base/page/delay.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { IndexAnswer } from '#contract/channels/semantic.ts';
import { isChatPath } from '#vault/common/chat-note.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';

const SEMANTIC_BOOT_DELAY_MS = 10_000;
const SEMANTIC_REINDEX_DEBOUNCE_MS = 3000;
const SEMANTIC_FULL_PASS_MS = 30 * 60_000;
const HOT_NOTE_BATCH_MAX = 5;
const HOT_NOTE_EXCERPT_CHARS = 240;

export interface SemanticServices {
  /** Whether the settings and the machine allow the index. */
  isAvailable(): Promise<boolean>;
  /** Tells the assistant what was just worked on. */
  recordHotNote(title: string, excerpt: string): unknown;
  /** Makes the assistant forget the day. */
  forgetHot(): unknown;
}

let stop: (() => void) | undefined;
let isFirstBuildTold = false;

/** Follows the settings: the service runs while the index is available. */
export function installSemanticIndexBoot(services: SemanticServices): void {
  if (!getOrvane()?.semantic) return;
  const follow = async () => {
    if (await services.isAvailable()) startSemanticIndexBoot(services);
    else stopSemanticIndexBoot();
  };
  const attempt = () => void follow().catch(() => {});
  getOrvane()?.settings?.onChanged?.(attempt);
  attempt();
}

export function startSemanticIndexBoot({ recordHotNote, forgetHot }: SemanticServices): void {
  if (stop || !getOrvane()?.semantic) return;
  /** Whether each is still there. */
  const pending = new Map<string, boolean>();
  const settling = createDelay(SEMANTIC_REINDEX_DEBOUNCE_MS, reindexChanged);
  const first = setTimeout(() => void indexNotes(), SEMANTIC_BOOT_DELAY_MS);
  const periodic = setInterval(() => void indexNotes(), SEMANTIC_FULL_PASS_MS);
  const unsubscribe = onVaultChange(({ paths, added, removed }) => {
    const gone = new Set(removed);
    for (const path of paths) pending.set(path, !gone.has(path));
    // Nobody knows which words of the day came from it. What only moved is added too.
    if (removed.length > added.length) void forgetHot();
    settling.start();
  });

  function reindexChanged(): void {
    const paths = [...pending.keys()];
    const left = paths.filter((path) => pending.get(path) && !isChatPath(path));
    pending.clear();
    if (paths.length === 0) return;
    void indexNotes(paths);
    // More at once is an import, not somebody's work.
    if (paths.length > HOT_NOTE_BATCH_MAX) return;
    for (const path of left.slice(-2)) {
      excerptOf(path)
        .then((excerpt) => recordHotNote(noteBaseName(path), excerpt))
        .catch(() => {});
    }
  }

  stop = () => {
    clearTimeout(first);
    settling.stop();
    clearInterval(periodic);
    unsubscribe();
  };
}

export function stopSemanticIndexBoot(): void {
  stop?.();
  stop = undefined;
}

/** All notes without `paths`. What fails is tried again with the next change. */
async function indexNotes(paths?: string[]): Promise<void> {
  const options = { confirmed: true };
  const context = buildWriteContext('system', 'semantic-boot', ['.orvane'], options);
  try {
    tellFirstBuild(await getOrvane()?.semantic?.index?.(paths, context));
  } catch {
    // the next change or pass tries again
  }
}

/** A first build of a large vault waits for the user, who hears of it once. */
function tellFirstBuild(answer: IndexAnswer | undefined): void {
  if (!answer || answer.ok || answer.reason !== 'needs-confirm' || isFirstBuildTold) return;
  const { total, estimatedMs } = answer;
  isFirstBuildTold = true;
  const minutes = Math.max(1, Math.round(estimatedMs / 60_000));
  eventBus.emit('toast:info', {
    message: translate('semantic.firstBuild.toast', { count: total }),
    sub: translate('semantic.firstBuild.toastSub', { minutes }),
  });
}

async function excerptOf(path: string): Promise<string> {
  const text = await getOrvane()
    ?.vault?.readSafe?.(path)
    .catch(() => '');
  const body = frontmatterBody(text ?? '').replace(/\s+/g, ' ');
  return body.trim().slice(0, HOT_NOTE_EXCERPT_CHARS);
}
