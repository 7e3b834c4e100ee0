// Where each term stands: for each term its places, with how often it stands there. A vault has
// millions of them, so they lie as bytes in one memory: two or three for each.

/** A term's list is a chain of blocks, each twice as long as the one before, up to a bound. */
const FIRST_BLOCK = 8;
const MOST_DOUBLINGS = 9;
/** At the end of a block: where the next one begins. */
const LINK = 4;

/** What is known of each term: numbers side by side. */
const ROW = 5;
const [FIRST, WRITE_AT, WRITE_END, LAST_PLACE, DOUBLINGS] = [0, 1, 2, 3, 4] as const;

export interface SavedPostings {
  bytes: Uint8Array;
  rows: Uint32Array;
}

export interface Postings {
  /** Each place of a term must lie behind its last one. */
  add(term: number, place: number, count: number): void;
  /** In the order of the places. */
  visit(term: number, visitor: (place: number, count: number) => void): void;
  /** A copy, for `createPostings`. */
  save(): SavedPostings;
}

export function createPostings(saved?: SavedPostings): Postings {
  let bytes = saved?.bytes ?? new Uint8Array(1 << 16);
  let rows = saved?.rows ?? new Uint32Array(ROW << 10);
  let used = saved?.bytes.length ?? 1; // 0 means: no block yet

  function addBlock(doublings: number): number {
    const start = used;
    used += (FIRST_BLOCK << doublings) + LINK;
    if (used > bytes.length) {
      const larger = new Uint8Array(Math.ceil(1.5 * used));
      larger.set(bytes);
      bytes = larger;
    }
    return start;
  }

  function write(row: number, byte: number): void {
    if (rows[row + WRITE_AT] === rows[row + WRITE_END]) {
      const isFirst = rows[row + FIRST] === 0;
      const doublings = isFirst ? 0 : Math.min(rows[row + DOUBLINGS]! + 1, MOST_DOUBLINGS);
      const block = addBlock(doublings);
      if (isFirst) rows[row + FIRST] = block;
      else writeLink(rows[row + WRITE_END]!, block);
      rows[row + DOUBLINGS] = doublings;
      rows[row + WRITE_AT] = block;
      rows[row + WRITE_END] = block + (FIRST_BLOCK << doublings);
    }
    bytes[rows[row + WRITE_AT]!++] = byte;
  }

  /** Seven bits a byte; the eighth says that more follow. */
  function writeNumber(row: number, number: number): void {
    let rest = number;
    for (; rest > 127; rest >>>= 7) write(row, (rest & 127) | 128);
    write(row, rest);
  }

  function writeLink(at: number, target: number): void {
    for (let byte = 0; byte < LINK; byte++) bytes[at + byte] = target >>> (8 * byte);
  }

  function readLink(at: number): number {
    let target = 0;
    for (let byte = 0; byte < LINK; byte++) target += bytes[at + byte]! * 2 ** (8 * byte);
    return target;
  }

  return {
    add(term, place, count) {
      const row = ROW * term;
      if (row >= rows.length) {
        const more = new Uint32Array(ROW * Math.ceil(1.5 * (term + 1)));
        more.set(rows);
        rows = more;
      }
      writeNumber(row, place - rows[row + LAST_PLACE]!);
      writeNumber(row, count);
      rows[row + LAST_PLACE] = place;
    },
    visit(term, visitor) {
      const row = ROW * term;
      const last = rows[row + WRITE_AT];
      let at = rows[row + FIRST] ?? 0;
      if (at === 0) return;
      let end = at + FIRST_BLOCK;
      let doublings = 0;
      let place = 0;
      let isPlace = true;
      let number = 0;
      let shift = 0;
      while (at !== last) {
        if (at === end) {
          at = readLink(at);
          doublings = Math.min(doublings + 1, MOST_DOUBLINGS);
          end = at + (FIRST_BLOCK << doublings);
        }
        const byte = bytes[at++]!;
        number |= (byte & 127) << shift;
        shift += 7;
        if (byte > 127) continue;
        if (isPlace) place += number;
        else visitor(place, number);
        isPlace = !isPlace;
        number = 0;
        shift = 0;
      }
    },
    save: () => ({ bytes: bytes.slice(0, used), rows: rows.slice() }),
  };
}
