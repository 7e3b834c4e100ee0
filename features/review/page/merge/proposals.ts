// Merges that are offered, as the journal of proposals hears of them, wherever they are shown.

import { currentLanguage } from '#base/page/i18n.ts';
import type { JournalRoute } from '#vault/common/registry/proposal-events.ts';
import { notePairKey } from '#vault/common/similarity.ts';
import { type ProposalHandle, proposalTracker } from '#vault/page/proposal-tracker.ts';

/** In a vault of ten thousand notes there may be thousands; nobody reads so far. */
const MOST_TRACKED = 200;

/** The latest proposal for each pair, whoever shows it. */
const open = new Map<string, ProposalHandle>();

export interface MergeEdit {
  /** How many characters the user changed. */
  distance: number;
  /** Where the merged note lies. */
  into: string;
}

/** Shows them to the journal. Answers what ends them: those still open then were ignored. */
export function trackMergeProposals(
  pairs: readonly { a: string; b: string }[],
  { route, scope }: { route: JournalRoute; scope: string },
): () => void {
  const own = new Map<string, ProposalHandle>();
  for (const { a, b } of pairs.slice(0, MOST_TRACKED)) {
    const pair = notePairKey(a, b);
    if (own.has(pair)) continue;
    const handle = proposalTracker.shown(
      {
        kind: 'merge',
        tool: 'merge_notes',
        route,
        lang: currentLanguage(),
        model: 'rule:note-similarity',
        targets: [
          { role: 'a', value: a },
          { role: 'b', value: b },
        ],
      },
      { scope, key: `merge:${scope}:${pair}` },
    );
    own.set(pair, handle);
    open.set(pair, handle);
  }
  return () => {
    for (const [pair, handle] of own) {
      handle.ignored();
      if (open.get(pair) === handle) open.delete(pair);
    }
  };
}

/** The ticket of an accepted merge lets its undo be told later. */
export function decideMergeProposal(
  a: string,
  b: string,
  verdict: 'accepted' | 'rejected',
  { route, edit }: { route: JournalRoute; edit?: MergeEdit | undefined },
) {
  const pair = notePairKey(a, b);
  if (open.get(pair)?.state() !== 'open') {
    trackMergeProposals([{ a, b }], { route, scope: 'merge-preview' });
  }
  const handle = open.get(pair)!;
  open.delete(pair);
  if (verdict === 'rejected') {
    handle.rejected();
    return null;
  }
  if (edit && edit.distance > 0) {
    handle.modified({
      editDistance: edit.distance,
      targets: [
        { role: 'a', value: a },
        { role: 'b', value: b },
        { role: 'into', value: edit.into },
      ],
    });
  }
  handle.accepted();
  return handle.ticket();
}
