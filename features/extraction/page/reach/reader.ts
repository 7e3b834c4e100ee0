// Turns a link into text, in the ways that its site allows.

import { currentLanguage, currentLocale, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { FetchLinkResult, ReachRequest } from '#contract/channels/web.ts';
import { GITHUB } from './github.ts';
import {
  FAILURE_CODES,
  type FailureCode,
  type FailureDetails,
  type LinkChannel,
  LinkFailure,
  pageStrategy,
  type ReadContext,
} from './outcomes.ts';
import { REDDIT } from './reddit.ts';
import { READER_LIMITS as LIMITS, truncateAtParagraph } from './text.ts';
import { YOUTUBE } from './youtube.ts';

const WEB: LinkChannel = {
  id: 'web',
  matches: () => true,
  strategies: [pageStrategy('web:page')],
};

const LINK_CHANNELS = [YOUTUBE, GITHUB, REDDIT, WEB];

export interface ReadOptions extends Omit<ReadContext, 'url'> {
  maxChars: number;
}

export type LinkReadResult = LinkReadSuccess | LinkReadFailure;

export interface LinkReadSuccess {
  ok: true;
  text: string;
  title: string;
  author?: string;
  /** As the site gives it. */
  date?: string;
  /** As linked, not as redirected. */
  url: string;
  /** The kind of site. */
  source: string;
  strategyUsed: string;
  truncated: boolean;
}

export interface LinkReadFailure extends Pick<FailureDetails, 'hint' | 'retryAt'> {
  ok: false;
  code: FailureCode;
  /** Null for what is no link. */
  channel: string | null;
  /** In this order. */
  tried: string[];
}

/** Never rejects. */
export async function readLink(
  link: string,
  { maxChars, ...means }: ReadOptions,
): Promise<LinkReadResult> {
  const url = normalizeLinkUrl(link);
  if (!url) return { ok: false, code: 'not-found', channel: null, tried: [] };
  const { id: source, strategies } = LINK_CHANNELS.find(({ matches }) => matches(url))!;
  const tried: string[] = [];
  const failures: LinkFailure[] = [];
  for (const { id, run } of strategies) {
    tried.push(id);
    try {
      const { text, title, author, date } = await run({ ...means, url });
      if (text.trim().length < LIMITS.minTextChars) throw new LinkFailure('blocked');
      return {
        ok: true,
        ...truncateAtParagraph(text.trim(), maxChars),
        title: (title.trim() || url.hostname).slice(0, LIMITS.titleChars),
        ...(author && { author }),
        ...(date && { date }),
        url: url.href,
        source,
        strategyUsed: id,
      };
    } catch (error) {
      const failure = error instanceof LinkFailure ? error : new LinkFailure('network');
      failures.push(failure);
      if (failure.details.isFinal) break;
    }
  }
  const { code, hint } = mostTelling(failures);
  const retryAt = failures.find(({ details }) => details.retryAt !== undefined)?.details.retryAt;
  return {
    ok: false,
    code,
    ...(hint && { hint }),
    ...(retryAt !== undefined && { retryAt }),
    channel: source,
    tried,
  };
}

/** With the means of the application. `maxChars` has a usual value for each purpose. */
export function readLinkFor(
  link: string,
  purpose: ReachRequest['purpose'],
  maxChars: number = purpose === 'kivo' ? LIMITS.toolMaxChars : LIMITS.dumpMaxChars,
): Promise<LinkReadResult> {
  return readLink(link, {
    async transport(request) {
      const answer = getOrvane()?.reach?.request?.(request);
      return (await answer) ?? { ok: false, error: 'network' };
    },
    lang: currentLanguage(),
    purpose,
    maxChars,
  });
}

/** For links that people paste to make notes of them. */
export async function readLinkForIngest(link: string): Promise<FetchLinkResult> {
  const result = await readLinkFor(link, 'user');
  if (!result.ok) return { ok: false, kind: 'unknown', reason: linkReadErrorMessage(result) };
  const { source, text, title, author } = result;
  const kind = source === 'youtube' ? 'video' : 'article';
  return { ok: true, kind, text, title, ...(author && { author }) };
}

export function linkReadErrorMessage({ code, hint, retryAt = 0 }: LinkReadFailure): string {
  if (hint === 'local-dictation') return translate('reach.error.dictation');
  const reason = translate(`reach.error.${code}`);
  if (code !== 'blocked' || retryAt <= Date.now()) return reason;
  const time = new Date(retryAt).toLocaleTimeString(currentLocale(), {
    hour: '2-digit',
    minute: '2-digit',
  });
  return `${reason} — ${translate('reach.error.retryAt', { time })}`;
}

function normalizeLinkUrl(link: string): URL | undefined {
  const text = link.trim();
  if (/\s/.test(text)) return undefined;
  const url = URL.parse(/^www\./i.test(text) ? `https://${text}` : text);
  const isLink =
    url &&
    /^https?:$/.test(url.protocol) &&
    url.hostname.includes('.') &&
    !url.username &&
    !url.password;
  return isLink ? url : undefined;
}

/** The earliest among equals. */
function mostTelling(failures: readonly LinkFailure[]) {
  const order = ({ code }: LinkFailure) => FAILURE_CODES.indexOf(code);
  const { code, details } = failures.toSorted((a, b) => order(a) - order(b))[0]!;
  return { code, hint: details.hint };
}
