// A decision as a model is reminded of it: with its reasons and what came of it, as far as they fit.

import { localDateIso } from '#base/common/local-date.ts';
import type { EpisodeEvent } from '../../common/episodes.ts';

const MAX_CHARS = 420;

const OUTCOME_VERDICT_LABELS = {
  worked: 'ça a marché',
  failed: "ça n'a pas marché",
  mixed: 'mitigé',
} as const;

/** The fullest first; what counts most is what goes last. */
const FORMS = [
  { hasOptions: true, hasReason: true, hasReplaced: true },
  { hasOptions: false, hasReason: true, hasReplaced: true },
  { hasOptions: false, hasReason: false, hasReplaced: true },
  { hasOptions: false, hasReason: false, hasReplaced: false },
];

/** `replaced` is the decision that this one took the place of. */
export function formatDecisionLine(
  decision: EpisodeEvent,
  replaced?: string,
  outcome?: EpisodeEvent,
): string {
  const { text, ts, reason, alternatives = [], confidence } = decision;
  const verb = confidence === 'tentative' ? 'Tu penchais pour' : 'Tu avais décidé';
  const bare = `- ${verb} : ${text}`;
  const lines = FORMS.map(({ hasOptions, hasReason, hasReplaced }) => {
    const details = [
      ...(hasReason && reason ? [`raison : ${reason}`] : []),
      ...(hasOptions && alternatives.length > 0 ? [`écarté : ${alternatives.join(', ')}`] : []),
    ];
    return [
      bare,
      details.length > 0 ? ` (${details.join(' ; ')})` : '',
      hasReplaced && replaced ? ` — le ${dayOf(ts)}, en remplacement de : ${replaced}` : '',
      outcome ? outcomePart(outcome) : '',
    ].join('');
  });
  return lines.find((line) => line.length <= MAX_CHARS) ?? bare;
}

function outcomePart({ ts, verdict, text }: EpisodeEvent): string {
  const label = verdict ? `${OUTCOME_VERDICT_LABELS[verdict]} — ` : '';
  return ` — constaté le ${dayOf(ts)} : ${label}${text}`;
}

/** "05/03/2026". */
function dayOf(ts: number): string {
  return localDateIso(new Date(ts)).split('-').reverse().join('/');
}
