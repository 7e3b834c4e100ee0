// What the word of the local router is worth, and what the journal keeps of it.

import { buildDecisionRecord, type DecisionRecord } from '#base/common/decisions.ts';
import type { ChatRoute, Decision } from '../request/chat-route.ts';
import type { LocalRouteResult } from './local-router.ts';

/** From here on the router is believed without another look. */
const SURE = 0.9;
const ADMISSIBLE = ['chat', 'vault'] as const;
const WRITING = ['create', 'page', 'code'];
const JOURNAL_TEXT_CHARS = 160;

/** Null when the router is not clear. It never decides that something is to be written. */
export function decideByPrediction(predicted: LocalRouteResult): Decision | null {
  const { route, p, probs, caps } = predicted;
  const sure = ADMISSIBLE.find((label) => label === route);
  if (sure && p >= SURE) {
    const vaultBridge = sure === 'chat' && caps.includes('vault');
    return { route: sure, why: 'local-router', ...(vaultBridge && { vaultBridge }) };
  }
  if (routerAmbiguity(predicted) !== null) return null;
  return (probs.vault ?? 0) >= (probs.chat ?? 0)
    ? { route: 'vault', why: 'one-read' }
    : { route: 'chat', why: 'one-read', vaultBridge: true };
}

/** Why the router cannot even tell that the message only asks something. */
function routerAmbiguity({
  probs,
  capProbs,
}: Pick<LocalRouteResult, 'probs' | 'capProbs'>): 'write-capability' | 'low-read-mass' | null {
  if (WRITING.some((label) => (capProbs[label] ?? 0) >= 0.5)) return 'write-capability';
  return (probs.chat ?? 0) + (probs.vault ?? 0) < SURE ? 'low-read-mass' : null;
}

/** In `shadow` something else had decided before the router was asked. `text` is the whole message. */
export function routeRecord(
  text: string,
  predicted: LocalRouteResult,
  { route, why, artifact }: ChatRoute,
  mode: 'auto' | 'shadow',
  now: number,
): DecisionRecord {
  const verdictSource = sourceOf(why);
  const ambiguous = verdictSource === 'llm' ? routerAmbiguity(predicted) : null;
  const record = buildDecisionRecord(
    {
      task: 'kivo-router',
      engine: 'tfidf-v3',
      mode,
      choice: predicted.route,
      p: predicted.p,
      threshold: SURE,
      admissible: ADMISSIBLE,
      meta: {
        caps: predicted.caps,
        text: text.slice(0, JOURNAL_TEXT_CHARS),
        verdictSource,
        ...(ambiguous && { ambiguous }),
      },
    },
    now,
  );
  const verdict = artifact ?? route;
  return { ...record, outcome: artifact ?? `${route}:${why}`, verdict, verdictTs: now };
}

function sourceOf(why: string): 'forced' | 'engine' | 'llm' | 'fallback' | 'rules' {
  if (why.startsWith('slash:')) return 'forced';
  if (why === 'local-router' || why === 'one-read') return 'engine';
  if (why === 'llm-classifier') return 'llm';
  return why === 'fallback' ? 'fallback' : 'rules';
}
