// What was accepted and can be taken back: just now, or before the window was opened.

import { translate, translatePlural } from '#base/page/i18n.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import type { MergeUndoRecord } from '../../common/merge/undo-record.ts';
import type { TellWritten } from '../../common/sources.ts';
import { latestMerge, mergeVault, undoMerge } from '../merge/vault-merge.ts';
import { driftHtml } from '../merge/workbench.ts';
import { reasonText } from './reasons.ts';
import type { ReviewSources } from './review-sources.ts';
import { type DoneBanner, text } from './rows.ts';

export interface Done extends DoneBanner {
  /** When it began, in milliseconds since the epoch. */
  at: number;
  /** Answers reasons for what has to stay. */
  undo?: (() => Promise<string[]>) | undefined;
  merge?: MergeUndoRecord;
}

interface WayBackOptions {
  arrangements: Pick<ReviewSources['ranger'], 'latest'>;
  tell: TellWritten;
  /** More can be taken back, or less. */
  onFound(): void;
}

export function createWayBack({ arrangements, tell, onFound }: WayBackOptions) {
  let latest: Done | null = null;
  /** Of earlier openings, the last first. */
  let earlier: Done[] = [];
  let turn = 0;

  return {
    /** What was just done stands first; it may be one of the earlier ones itself. */
    all(): readonly Done[] {
      const own = latest;
      return own ? [own, ...earlier.filter(({ at }) => at < own.at)] : earlier;
    },
    add(done: Done): void {
      latest = done;
    },
    clear(): void {
      latest = null;
      earlier = [];
    },
    async findEarlier(): Promise<void> {
      const own = ++turn;
      const vault = mergeVault();
      const [tidied, merge] = await Promise.all([
        arrangements.latest(),
        vault ? latestMerge(vault) : undefined,
      ]).catch((error) => {
        console.warn('[review] nothing to take back', error);
        return [];
      });
      if (own !== turn) return;
      earlier = [];
      if (merge) earlier.push(mergeDone(merge));
      if (tidied) {
        const { at, notes, undo } = tidied;
        earlier.push({
          at,
          prefix: 'review.done.tidied',
          text: translatePlural('reorg.count', notes),
          canUndo: true,
          undo: async () => [await undo(tell)].filter((reason) => reason !== undefined),
        });
      }
      earlier.sort((one, other) => other.at - one.at);
      onFound();
    },
    /**
     * Answers what there is to say of it. Where notes of a merge were changed since, that is nothing:
     * `done.drift` tells which, and only `force` takes it back.
     */
    async take(done: Done, force: boolean): Promise<string> {
      const said = done.merge
        ? await takeMerge(done, done.merge, force)
        : saidOf((await done.undo?.()) ?? []);
      if (latest === done && done.drift === undefined) latest = null;
      return said;
    },
  };
}

export function mergeDone(record: MergeUndoRecord): Done {
  const { createdAt, merged } = record;
  return {
    at: createdAt,
    prefix: 'review.done.merged',
    text: noteBaseName(merged.path),
    open: merged.path,
    canUndo: true,
    merge: record,
  };
}

async function takeMerge(done: Done, { id }: MergeUndoRecord, force: boolean): Promise<string> {
  const vault = mergeVault();
  if (!vault) throw new Error(translate('merge.unavailable'));
  done.drift = undefined; // it says that nothing was touched
  const answer = await undoMerge(vault, id, force);
  if (answer.ok) return translate('merge.undone');
  if (answer.drift.length === 0) throw new Error(translate('merge.error.undo'));
  const button = `<button type="button" class="btn-secondary btn-sm" data-rv="undo-force">${text('merge.drift.force')}</button>`;
  done.drift = driftHtml(answer.drift, button);
  return '';
}

function saidOf(staying: readonly string[]): string {
  if (staying.length === 0) return translate('review.done.undone');
  return translate('review.done.undonePartly', { reason: staying.map(reasonText).join(' · ') });
}
