// The words by which one remembered thing is recognised in another.

import { foldLetters } from '#base/common/prose/letters.ts';
import { type EpisodeEvent, normalizeEpisodeText } from '../common/episodes.ts';

const SHORTEST_WORD = 4;
/** Of the smaller of two sets of keywords, for both to be about the same. */
const SHARE_MIN = 0.5;

const MEMORY_STOP_WORDS = new Set(
  `dans avec pour sans mais donc cette celui celle comme plus moins tres vous nous elle elles sont
  etre avoir quand alors aussi plait merci with from that this they them than then when what which
  your into also please thanks about have been para como pero esto esta este sobre tambien gracias
  favor`.split(/\s+/),
);

/** Every word of some length, in any script. */
export function longWordSet(text: string): Set<string> {
  const words = foldLetters(text).split(/[^\p{L}\p{N}]+/u);
  return new Set(words.filter((word) => word.length >= SHORTEST_WORD));
}

export function mentionsAnyKeyword(words: ReadonlySet<string>, text: string): boolean {
  return words.size > 0 && !longWordSet(text).isDisjointFrom(words);
}

/** What a text is about: no function words, and no plural. */
export function memoryKeywords(text: string): Set<string> {
  const words = normalizeEpisodeText(text)
    .split(/[^a-z0-9]+/)
    .filter((word) => word.length >= SHORTEST_WORD && !MEMORY_STOP_WORDS.has(word));
  return new Set(words.map((word) => (word.length > 4 ? word.replace(/[sx]$/, '') : word)));
}

function keywordsMostlyShared(a: ReadonlySet<string>, b: ReadonlySet<string>): boolean {
  const smaller = Math.min(a.size, b.size);
  return smaller > 0 && a.intersection(b).size / smaller >= SHARE_MIN;
}

/** The last event that is about the same as the keywords. */
export function newestMatchingEpisode(
  keywords: ReadonlySet<string>,
  episodes: readonly EpisodeEvent[],
  isEligible: (episode: EpisodeEvent) => boolean = () => true,
): EpisodeEvent | undefined {
  return episodes
    .filter(isEligible)
    .filter(({ text }) => keywordsMostlyShared(keywords, memoryKeywords(text)))
    .reduce<EpisodeEvent | undefined>(
      (newest, episode) => (newest && newest.ts >= episode.ts ? newest : episode),
      undefined,
    );
}
