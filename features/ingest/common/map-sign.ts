// By which a map knows how Orvane left it: a hash of its words, in the map itself, so that it outlives
// restarts and goes along to other computers. A map that says anything else is somebody's own.

import { contentHash } from '#vault/common/note-index/entry.ts';
import { GENERATED_MOC_MARKER } from './moc-texts.ts';
import { wordsOf } from './words-of-note.ts';

const SIGN = /^<!-- orvane-autogen:left ([0-9a-f]{16}) -->$/m;

/** At the top, beside the other sign: at the end it would stand where people go on writing. */
export function withMapSign(map: string): string {
  const sign = `<!-- orvane-autogen:left ${hashOf(map)} -->`;
  return map.replace(GENERATED_MOC_MARKER, `${GENERATED_MOC_MARKER}\n${sign}`);
}

/** Undefined for a map without the sign, as those that earlier versions wrote. */
export function isMapAsLeft(map: string): boolean | undefined {
  const hash = SIGN.exec(map)?.[1];
  return hash === undefined ? undefined : hash === hashOf(map);
}

export function withoutMapSign(map: string): string {
  return map.replace(SIGN, '');
}

function hashOf(map: string): string {
  return contentHash(wordsOf(withoutMapSign(map)));
}
