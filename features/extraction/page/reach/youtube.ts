// Reads a video as the text of its public captions, without an account.

import { parseJson } from '#base/common/parse-json.ts';
import { oneLine } from '#base/common/prose/cuts.ts';
import { elementsOf, withoutTags } from '../../common/markup.ts';
import {
  askText,
  type FailureCode,
  type LinkChannel,
  type LinkDocument,
  LinkFailure,
  type ReadContext,
} from './outcomes.ts';
import { decodeEntitiesTwice } from './text.ts';

const PLAYER_ENDPOINT = 'https://www.youtube.com/youtubei/v1/player?prettyPrint=false';
const PLAYER_CLIENT = {
  clientName: 'ANDROID',
  clientVersion: '20.10.38',
  androidSdkVersion: 30,
} as const;

/** What is read of the site's answer; any of it may be missing. */
interface PlayerAnswer {
  playabilityStatus?: { status?: string; reason?: string };
  captions?: {
    playerCaptionsTracklistRenderer?: {
      captionTracks?: CaptionTrack[];
      defaultTranslationSourceTrackIndices?: number[];
    };
  };
  videoDetails?: { title?: string; author?: string };
  microformat?: { playerMicroformatRenderer?: { publishDate?: string } };
}

export interface CaptionTrack {
  languageCode: string;
  /** `asr`: made by a machine. */
  kind?: string;
  baseUrl: string;
}

export const YOUTUBE: LinkChannel = {
  id: 'youtube',
  matches: (url) => youtubeVideoId(url) !== undefined,
  strategies: [
    {
      id: 'youtube:player',
      async run(context) {
        const client = { ...PLAYER_CLIENT, hl: context.lang };
        const body = JSON.stringify({ context: { client }, videoId: youtubeVideoId(context.url) });
        const request = { url: PLAYER_ENDPOINT, as: 'json', method: 'POST', body } as const;
        const answer = parseJson(await askText(context, request));
        return readCaptions(context, answer as PlayerAnswer | undefined, 'not-found');
      },
    },
    {
      id: 'youtube:watch',
      async run(context) {
        const url = `https://www.youtube.com/watch?v=${youtubeVideoId(context.url)}`;
        const page = await askText(context, { url, as: 'text' });
        return readCaptions(context, extractPlayerResponse(page), 'blocked');
      },
    },
  ],
};

function youtubeVideoId({ hostname, pathname, searchParams }: URL): string | undefined {
  const [first = '', second] = pathname.split('/').filter((segment) => segment !== '');
  let id: string | null | undefined;
  if (hostname === 'youtu.be') id = first;
  else if (/^(?:(?:www|m|music)\.)?youtube\.com$/.test(hostname)) {
    if (first === 'watch') id = searchParams.get('v');
    else if (['shorts', 'live', 'embed', 'v'].includes(first)) id = second;
  }
  return id && /^[\w-]{11}$/.test(id) ? id : undefined;
}

/** The answer that a video's page carries in a script. */
export function extractPlayerResponse(page: string): PlayerAnswer | undefined {
  const marker = /ytInitialPlayerResponse\s*=\s*\{/.exec(page);
  if (!marker) return undefined;
  const start = marker.index + marker[0].length - 1;
  let depth = 0;
  let isInText = false;
  for (let at = start; at < page.length; at++) {
    const sign = page[at];
    if (isInText && sign === '\\') at++;
    else if (sign === '"') isInText = !isInText;
    else if (!isInText && sign === '{') depth++;
    else if (!isInText && sign === '}' && --depth === 0) {
      return parseJson(page.slice(start, at + 1)) as PlayerAnswer | undefined;
    }
  }
  return undefined;
}

async function readCaptions(
  context: ReadContext,
  answer: PlayerAnswer | null | undefined,
  ifEmpty: FailureCode,
): Promise<LinkDocument> {
  if (!answer) throw new LinkFailure('blocked');
  refuseUnplayable(answer.playabilityStatus);
  const { captionTracks: tracks = [], defaultTranslationSourceTrackIndices: defaults } =
    answer.captions?.playerCaptionsTracklistRenderer ?? {};
  const track = pickCaptionTrack(tracks, context.lang, tracks[defaults?.[0] ?? -1]?.languageCode);
  if (!track) throw new LinkFailure('not-found', { hint: 'local-dictation' });
  const url = new URL(track.baseUrl);
  url.searchParams.set('fmt', 'srv3');
  const text = captionXmlToText(await askText(context, { url: url.href, as: 'text' }));
  if (!text) throw new LinkFailure(ifEmpty);
  const { title = '', author } = answer.videoDetails ?? {};
  return { text, title, author, date: answer.microformat?.playerMicroformatRenderer?.publishDate };
}

function refuseUnplayable({ status = 'OK', reason = '' }: PlayerAnswer['playabilityStatus'] = {}) {
  if (status === 'OK') return;
  if (status === 'ERROR') throw new LinkFailure('not-found', { isFinal: true });
  if (status === 'LOGIN_REQUIRED' && /priv|age|âge|edad/i.test(reason)) {
    throw new LinkFailure('private', { isFinal: true });
  }
  throw new LinkFailure('blocked');
}

/** In the reader's language if there is one, else in the video's own; people's before a machine's. */
export function pickCaptionTrack(
  tracks: readonly CaptionTrack[],
  lang: string,
  defaultLang?: string,
): CaptionTrack | undefined {
  const automatic = tracks.filter(({ kind }) => kind === 'asr');
  const manual = tracks.filter(({ kind }) => kind !== 'asr');
  const own = defaultLang ?? automatic[0]?.languageCode;
  const find = (among: readonly CaptionTrack[], language: string | undefined) =>
    among.find(({ languageCode }) => language && primary(languageCode) === primary(language));
  return (
    find(manual, lang) ??
    find(automatic, lang) ??
    find(manual, own) ??
    find(automatic, own) ??
    find(manual, 'en') ??
    manual[0] ??
    automatic[0]
  );
}

function primary(language: string): string {
  return language.split('-', 1)[0]!.toLowerCase();
}

function captionXmlToText(xml: string): string {
  const lines: string[] = [];
  for (const { inner } of elementsOf(xml, ({ name }) => name === 'p' || name === 'text')) {
    const line = oneLine(decodeEntitiesTwice(withoutTags(inner)));
    if (line && line !== lines.at(-1)) lines.push(line);
  }
  return lines.join(' ');
}
