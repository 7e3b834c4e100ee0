// The log of thinking work: notes connected, tensions settled, cards memorised.

import { isNumber, listOf, recordOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { type CognitiveXpState, EMPTY_COGNITIVE_XP } from '../common/progress.ts';

export { addCognitiveXp, addResurfaceBonusXp } from '../common/progress.ts';

export function readCognitiveXp(): CognitiveXpState {
  const stored = recordOf(readStoredJson<unknown>('COGNITIVE_XP_STATE', null));
  if (!Array.isArray(stored.events) || !isNumber(stored.totalXp)) return EMPTY_COGNITIVE_XP;
  const events = listOf(stored.events).filter((event) => isNumber(recordOf(event).at));
  return { events: events as CognitiveXpState['events'][number][], totalXp: stored.totalXp };
}

/** Read, add and write without a wait in between. */
export function writeCognitiveXp(state: CognitiveXpState): void {
  writeStoredJson('COGNITIVE_XP_STATE', state);
}
