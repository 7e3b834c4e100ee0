// Puts the morning page together from what the vault says now. Whatever cannot be read is left out.

import { localDateIso } from '#base/common/local-date.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { recordLlmUsage } from '#features/models/page/token-budget.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isUserNotePath } from '#vault/common/young-vault.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { defaultDigestConfig } from '../../common/digest-config.ts';
import { type BriefingPrompt, runOnlineBriefing } from './briefing.ts';
import { type DigestLabels, renderDigestPage } from './page.ts';
import {
  connectionsAmong,
  type DigestTension,
  flashcardsAmong,
  type ResurfaceCard,
  selectDigestItems,
} from './select.ts';

const RECENT_NOTES = 100;
const ACTIVITY_DAYS = 60;

/** What could come back into view is chosen among these. Times are milliseconds since the epoch. */
export interface ResurfaceSignals {
  notes: { path: string; title: string; changedAt: number }[];
  tensions: DigestTension[];
  /** As the main process counts them. */
  domains: readonly unknown[];
  now: number;
}

export interface DigestOptions {
  pickCards(signals: ResurfaceSignals): readonly ResurfaceCard[];
}

export type MorningDigest =
  | {
      ok: true;
      html: string;
      /** One for each day. */
      slug: string;
    }
  | { ok: false; error: 'no_bridge' };

export async function buildMorningDigest({ pickCards }: DigestOptions): Promise<MorningDigest> {
  const orvane = getOrvane();
  if (!orvane) return { ok: false, error: 'no_bridge' };
  const now = Date.now();
  const { digest, vault, card } = orvane;
  const config = (await orElse(digest?.readConfig?.())) ?? defaultDigestConfig();
  const recent = (await orElse(vault?.recentMtimes?.(0, RECENT_NOTES))) ?? [];
  const notes = recent
    .filter(({ path }) => isUserNotePath(path))
    .map(({ path, mtime }) => ({ path, title: noteBaseName(path), changedAt: mtime }));
  const tensions = readOpenTensions();
  const activity = await orElse(vault?.domainActivity?.(ACTIVITY_DAYS));
  const resurface = pickCards({ notes, tensions, domains: activity?.domains ?? [], now });
  const routines = (await orElse(card?.read?.()))?.cards ?? [];
  const offline = selectDigestItems({
    resurface,
    tensions,
    now,
    flashcards: flashcardsAmong(resurface, now),
    links: connectionsAmong(resurface),
    ingested: notes.map(({ changedAt, ...note }) => ({ ...note, ingestedAt: changedAt })),
    cards: routines
      .filter(({ steps }) => steps.length > 0)
      .map(({ card: slug, title, trigger }) => ({ slug, title, trigger })),
  });
  const online = await runOnlineBriefing({
    config,
    runSearches: async (searches) => (await digest?.search?.(searches)) ?? [],
    complete: (prompt) => complete(orvane, prompt),
  });
  const labels = digestLabels(new Date());
  const html = renderDigestPage({ offline, online, labels });
  return { ok: true, html, slug: `digest-${labels.dateLabel}` };
}

async function orElse<Answer>(asked: Promise<Answer> | undefined): Promise<Answer | undefined> {
  try {
    return await asked;
  } catch (error) {
    console.warn('[digest]', error);
    return undefined;
  }
}

function readOpenTensions(): DigestTension[] {
  return readContradictionList().flatMap(({ a, b, reason, resolved }) =>
    resolved ? [] : { aPath: a, bPath: b, reason },
  );
}

async function complete({ llm }: PageBridge, { system, user }: BriefingPrompt) {
  const answer = await llm?.complete?.({
    origin: 'user',
    tier: 'synthesis',
    messages: [
      { role: 'system', content: system },
      { role: 'user', content: user },
    ],
  });
  if (!answer) return { ok: false };
  recordLlmUsage(answer, 'synthesis');
  return answer;
}

function digestLabels(today: Date): DigestLabels {
  const section = (name: string) => translate(`digest.section.${name}`);
  return {
    title: translate('digest.title'),
    dateLabel: localDateIso(today),
    resurface: section('resurface'),
    tensions: section('tensions'),
    flashcards: section('flashcards'),
    connections: section('connections'),
    ingested: section('ingested'),
    cards: section('cards'),
    online: section('online'),
    empty: translate('digest.empty'),
    lang: currentLanguage(),
    overdue: (days) => translate('digest.overdue', { days }),
    untouched: (days) => translate('digest.untouched', { days }),
  };
}
