// A rule that the user's corrections suggest, and old memories condensed into a few lines.

import { localDateIso } from '#base/common/local-date.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import {
  EPISODE_MAX_PER_STORE,
  EPISODE_STORES,
  type EpisodeEvent,
  type EpisodeStore,
  MEMORY_DIR,
} from '#features/memory/common/episodes.ts';
import { RULES_MAX } from '#features/memory/common/learned-rules.ts';
import { diffProfileLines, dropRejectedLines } from '#features/memory/common/profile-lines.ts';
import {
  readLearnedRules,
  readMemoryEpisodes,
  writeLearnedRules,
} from '#features/memory/page/client.ts';
import { condenseProfileText } from '#features/memory/page/identity/pass.ts';
import { collectNegativeSignals, proposeLearnedRule } from '#features/memory/page/rule-proposal.ts';
import { resetUserRulesCache } from '#features/memory/page/rules.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import type { IdentityCard, MemoryRuleCard } from '../../../common/resurface/ritual-cards.ts';
import { DAY_MS } from '../../../common/rules.ts';
import { identityCard, storedTime } from './identity.ts';

const READ_LIMIT = 100;
const DISTILL_GAP_MS = 7 * DAY_MS;
const DISTILL_AGE_MS = 14 * DAY_MS;
const DISTILL_MIN_EPISODES = 30;
const DISTILL_CHARS = 600;

/** Null when nothing repeats itself. Never rejects. */
export async function memoryRuleCard(): Promise<MemoryRuleCard | null> {
  const today = localDateIso(new Date());
  if (readStoredString('MEMORY_RULE_CARD_DAY') === today) return null;
  try {
    const read = (store: EpisodeStore) => readMemoryEpisodes(store, READ_LIMIT);
    const [corrections, refusals, outcomes, decisions, known] = await Promise.all([
      ...([read('corrections'), read('refusals'), read('outcomes'), read('decisions')] as const),
      readLearnedRules(),
    ]);
    const signals = collectNegativeSignals({ corrections, refusals, outcomes, decisions });
    if (signals.length === 0 || known.failed) return null;
    writeStoredString('MEMORY_RULE_CARD_DAY', today);
    const proposal = proposeLearnedRule(signals, known.rules, known.rejected);
    if (!proposal) return null;
    const { text: rule, count: fromCorrections } = proposal;
    return { kind: 'memory-rule', empty: false, rule, fromCorrections };
  } catch (error) {
    console.warn('[rule-card] dérivation abandonnée :', error);
    return null;
  }
}

/** False when nothing was written: the rules are as they were. */
export async function decideMemoryRule(
  { rule }: MemoryRuleCard,
  accept: boolean,
): Promise<boolean> {
  const { rules, rejected, failed } = await readLearnedRules();
  // Rules that could not be read would be lost by a write.
  if (failed || (accept && rules.length >= RULES_MAX)) return false;
  const { ok } = await writeLearnedRules({
    rules: accept ? [...rules, rule] : rules,
    rejected: accept ? rejected : [...rejected, rule],
  });
  if (!ok) return false;
  resetUserRulesCache();
  if (accept) eventBus.emit('memory:rule-accepted', {});
  return true;
}

const LABELS: Record<EpisodeStore, string> = {
  decisions: 'Décision',
  corrections: 'Correction',
  outcomes: 'Acté',
  preferences: 'Préférence',
  refusals: 'Refusé',
};

/** At most once a week. Null when there is nothing to keep. Never rejects. */
export async function memoryDistillPass(): Promise<IdentityCard | null> {
  const { memory, identity } = getOrvane() ?? {};
  const now = Date.now();
  if (!memory?.distillRead || !identity?.read) return null;
  if (now - storedTime('MEMORY_DISTILL_LAST_AT') < DISTILL_GAP_MS) return null;
  try {
    const { distilledUpTo } = await memory.distillRead();
    const isRipe = ({ ts }: EpisodeEvent) => ts > distilledUpTo && ts <= now - DISTILL_AGE_MS;
    const stores = await Promise.all(
      EPISODE_STORES.map(async (store) => {
        const events = await readMemoryEpisodes(store, EPISODE_MAX_PER_STORE);
        return events.filter(isRipe).map((event) => ({ store, event }));
      }),
    );
    const episodes = stores.flat();
    if (episodes.length < DISTILL_MIN_EPISODES) return null;
    writeStoredString('MEMORY_DISTILL_LAST_AT', String(now));
    const stored = await identity.read();
    if (stored.exists && !stored.file) return null;
    const lines = episodes.map(({ store, event: { text, reason } }) => {
      return `- ${LABELS[store]} : ${text}${reason ? ` (raison : ${reason})` : ''}`;
    });
    const condensed = await condenseProfileText(lines.join('\n'), DISTILL_CHARS, currentLanguage());
    const kept = (condensed ?? '')
      .split('\n')
      .map((line) => line.trim())
      .filter((line) => /^- \S/.test(line));
    const { added } = diffProfileLines(stored.file?.memory ?? '', kept);
    const fresh = dropRejectedLines(added, stored.file?.meta.rejected ?? []);
    if (fresh.length === 0) return null;
    return identityCard({
      corpusNoteCount: episodes.length,
      coldStart: false,
      origin: 'episodes',
      distillUpTo: Math.max(...episodes.map(({ event }) => event.ts)),
      added: { user: [], memory: fresh },
    });
  } catch (error) {
    console.warn('[distill] passe abandonnée :', error);
    return null;
  }
}

/** These events are not condensed again. */
export async function markEpisodesDistilled(distilledUpTo: number): Promise<void> {
  const context = buildWriteContext('system', 'distill', [MEMORY_DIR], { confirmed: true });
  await getOrvane()
    ?.memory?.distillWrite?.({ distilledUpTo }, context)
    .catch(() => {});
}
