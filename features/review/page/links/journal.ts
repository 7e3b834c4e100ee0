// What becomes of proposed links, for the journals: one proposal a note, and one guess a link.

import { logDecision, settleDecision } from '#base/page/decision-journal.ts';
import { currentLanguage } from '#base/page/i18n.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { type ProposalHandle, proposalTracker } from '#vault/page/proposal-tracker.ts';
import { linkAcceptRecord } from '../../common/links/acceptance.ts';
import type { RankedNote } from './ranking.ts';

/** By the link's place among those of its note; undecided ones are missing. */
export type LinkVerdicts = ReadonlyMap<string, ReadonlyMap<string, boolean>>;

const SCOPE = 'weave';

export function journalLinks(notes: readonly RankedNote[]) {
  proposalTracker.closeScope(SCOPE);
  const open = new Map<string, { handle: ProposalHandle; guesses: Map<string, string> }>();
  for (const { path, degree, targets } of notes) {
    const handle = proposalTracker.shown(
      {
        kind: 'links',
        tool: 'weave',
        route: 'weave',
        model: 'llm:quick',
        lang: currentLanguage(),
        targets: [
          { role: 'src', value: path },
          ...targets.map(({ title }) => ({ role: 'dst' as const, value: title.toLowerCase() })),
        ],
      },
      { scope: SCOPE },
    );
    const guesses = targets.map((target, rank): [string, string] => {
      const facts = {
        score: target.score,
        hasReason: target.reason !== '',
        resolved: target.path !== null,
        sameFolder: target.path !== null && parentPath(target.path) === parentPath(path),
        rank,
        groupSize: targets.length,
        srcDegree: degree,
      };
      const record = linkAcceptRecord(facts, Date.now());
      logDecision(record);
      return [target.title, record.id];
    });
    open.set(path, { handle, guesses: new Map(guesses) });
  }

  function settle(path: string, verdictOf: (title: string) => string): void {
    for (const [title, id] of open.get(path)?.guesses ?? []) settleDecision(id, verdictOf(title));
    open.delete(path);
  }

  return {
    /** Links of these notes were accepted. Answers their proposals, by note. */
    applied(verdicts: LinkVerdicts): Map<string, ProposalHandle> {
      const accepted = new Map<string, ProposalHandle>();
      for (const [path, { handle, guesses }] of [...open]) {
        const decided = verdicts.get(path) ?? new Map<string, boolean>();
        if (![...decided.values()].includes(true)) continue;
        const kept = [...guesses.keys()].filter((title) => decided.get(title) !== false);
        if (kept.length < guesses.size) {
          handle.modified({
            editDistance: guesses.size - kept.length,
            targets: [
              { role: 'src', value: path },
              ...kept.map((title) => ({ role: 'dst' as const, value: title.toLowerCase() })),
            ],
          });
        }
        handle.accepted();
        accepted.set(path, handle);
        settle(path, (title) => (decided.get(title) === false ? 'rejected' : 'accepted'));
      }
      return accepted;
    },
    close(verdicts: LinkVerdicts): void {
      for (const [path, { handle, guesses }] of [...open]) {
        const decided = verdicts.get(path);
        const isRefused = [...guesses.keys()].every((title) => decided?.get(title) === false);
        if (isRefused) handle.rejected();
        else handle.ignored();
        settle(path, () => (isRefused ? 'rejected' : 'ignored'));
      }
    },
  };
}
