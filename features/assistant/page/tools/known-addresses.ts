// The addresses that a model may open. One that it makes up could carry the notes to a stranger: so it
// opens only what the user wrote, or what stands word for word in a text that it was shown.

export interface KnownAddresses {
  /** Takes in every address of a text. */
  add(text: string): void;
  has(address: string): boolean;
}

const HOST = String.raw`(?:[\p{L}\p{N}-]{1,63}\.){1,10}[\p{L}\p{N}-]{2,63}(?::\d+)?`;
const ADDRESS = new RegExp(
  String.raw`(?:https?://)?${HOST}(?:[/?#][^\s<>"\x60|\\^{}[\]]*)?`,
  'giu',
);
/** Signs that may belong to an address, or end it. */
const CLOSING = /[)'*_,;«»“”‘’…]/g;
const MOST_ENDS = 20;

export function createKnownAddresses(): KnownAddresses {
  const known = new Set<string>();
  return {
    add(text) {
      for (const [written] of text.matchAll(ADDRESS)) {
        const ends = Array.from(written.matchAll(CLOSING), ({ index }) => index);
        for (const end of [written.length, ...ends.slice(0, MOST_ENDS)]) {
          const address = written.slice(0, end);
          known.add(keyOf(address));
          known.add(keyOf(address.replace(/[.:!?]+$/, '')));
        }
      }
    },
    has: (address) => known.has(keyOf(address)),
  };
}

/** The same for all spellings of one address: what is left out tells a server nothing. */
function keyOf(address: string): string {
  const url = URL.parse(/^https?:\/\//i.test(address) ? address : `https://${address}`);
  if (!url) return address;
  url.hash = '';
  return url.href.replace(/^https?:\/\//, '').replace(/\/$/, '');
}
