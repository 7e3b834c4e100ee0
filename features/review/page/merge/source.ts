// Pairs of notes that may be one. Each is looked at on its own: they are never accepted together.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { notePairKey, similarityPercent } from '#vault/common/similarity.ts';
import type { ReviewItem, ReviewSource } from '../../common/sources.ts';
import { nearReasonsText } from '../similarity/reason-text.ts';
import { similarityIndex } from '../similarity/similarity.ts';
import type { NotePair } from '../similarity/worker.ts';
import { dismissMergePair, readDismissedPairs } from './dismissed-pairs.ts';
import { decideMergeProposal, trackMergeProposals } from './proposals.ts';
import { mergeVault } from './vault-merge.ts';

/** Nobody reads further down, and each reason takes a moment to find. */
const MOST_PAIRS = 300;

export function createMergeSource(): ReviewSource {
  let endProposals = () => {};
  const close = () => {
    endProposals();
    endProposals = () => {};
  };
  return {
    kind: 'fusionner',
    async load({ signal } = {}) {
      close();
      const index = similarityIndex();
      if (!index || !mergeVault())
        return { ok: false, error: 'similarity-unavailable', retry: false };
      try {
        const refused = new Set(readDismissedPairs());
        const pairs = (await index.duplicates())
          .filter(({ a, b }) => !refused.has(notePairKey(a, b)))
          .slice(0, MOST_PAIRS);
        const results = await index.similarities(pairs.map(({ a, b }) => [a, b]));
        if (signal?.aborted) return { ok: false, error: 'aborted', retry: true };
        endProposals = trackMergeProposals(pairs, { route: 'reorg', scope: 'merge-duplicates' });
        const items = pairs.map((pair, at) => itemOf(pair, nearReasonsText(results[at])));
        return { ok: true, items };
      } catch (error) {
        return { ok: false, error: ipcErrorMessage(error), retry: true };
      }
    },
    async accept(items) {
      return { done: [], failed: items.map(({ id }) => ({ id, reason: 'fusion-hors-lot' })) };
    },
    dismiss(items) {
      for (const { paths } of items) {
        const [a = '', b = ''] = paths;
        decideMergeProposal(a, b, 'rejected', { route: 'reorg' });
        dismissMergePair(a, b);
      }
    },
    close,
  };
}

function itemOf({ a, b, score }: NotePair, reason: string): ReviewItem<NotePair> {
  return {
    id: notePairKey(a, b),
    kind: 'fusionner',
    title: `${noteBaseName(a)} ↔ ${noteBaseName(b)}`,
    reason,
    paths: [a, b],
    confidence: similarityPercent(score) / 100,
    batchable: false,
    ref: { a, b, score },
  };
}
