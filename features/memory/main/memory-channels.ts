// The assistant's memory, for the pages that add to it and recall it.

import { recordOf } from '#base/common/records.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { clampEpisodeEvent, isEpisodeStore, normalizeEpisodeText } from '../common/episodes.ts';
import { RULE_MAX_CHARS, RULES_MAX, RULES_REJECTED_MAX } from '../common/learned-rules.ts';
import { countOf, textsOf } from '../common/stored-values.ts';
import {
  appendEpisode,
  readDistilledUpTo,
  readEpisodeStore,
  readRejectedCandidates,
  readRules,
  rejectCandidates,
  writeDistilledUpTo,
  writeRules,
} from './memory.ts';

export function registerMemoryHandlers(): void {
  handleRegisteredWrite('memory:append', async (_event, payload) => {
    const { store, event } = recordOf(payload);
    if (!isEpisodeStore(store)) return refusal('unknown_store');
    const sound = clampEpisodeEvent(event);
    return sound ? appendEpisode(store, sound) : refusal('invalid_event');
  });
  handleTyped('memory:read', async (_event, payload) => {
    const { store, limit } = recordOf(payload);
    if (!isEpisodeStore(store)) return { ok: false, events: [] };
    const count = Math.floor(countOf(limit));
    return { ok: true, events: (await readEpisodeStore(store)).slice(-count) }; // all without a count
  });
  handleTyped('memory:rejectedRead', readRejectedCandidates);
  handleRegisteredWrite('memory:rejectedAdd', (_event, lines) => rejectCandidates(textsOf(lines)));
  handleTyped('memory:rulesRead', readRules);
  handleRegisteredWrite('memory:rulesWrite', async (_event, payload) => {
    const { rules, rejected } = recordOf(payload);
    if (!Array.isArray(rules)) return refusal('invalid_payload');
    const kept = textsOf(rules).filter((rule) => rule.trim() !== '');
    if (kept.length > RULES_MAX) return refusal('rules_over_cap');
    if (kept.some((rule) => rule.length > RULE_MAX_CHARS)) return refusal('rule_over_cap');
    const refused = textsOf(rejected).map(normalizeEpisodeText).filter(Boolean);
    return writeRules(kept, refused.slice(-RULES_REJECTED_MAX));
  });
  handleTyped('memory:distillRead', async () => ({ distilledUpTo: await readDistilledUpTo() }));
  handleRegisteredWrite('memory:distillWrite', async (_event, payload) => {
    const time = countOf(recordOf(payload).distilledUpTo);
    return time > 0 ? writeDistilledUpTo(time) : refusal('invalid_payload');
  });
}
