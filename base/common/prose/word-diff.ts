// What changes from one text to another, word by word, in pieces that a reader can follow.

export interface DiffSegment {
  kind: 'eq' | 'ins' | 'del';
  text: string;
}

/** Cells that are compared at most; more different texts change as a whole. */
const MAX_CELLS = 1500 * 1500;

export function wordDiff(before: string, after: string): DiffSegment[] {
  const [old, next] = [tokensOf(before), tokensOf(after)];
  const shortest = Math.min(old.length, next.length);
  let head = 0;
  while (head < shortest && old[head] === next[head]) head++;
  let tail = 0;
  while (tail < shortest - head && old.at(-1 - tail) === next.at(-1 - tail)) tail++;
  return merged([
    { kind: 'eq', text: old.slice(0, head).join('') },
    ...grouped(compare(old.slice(head, old.length - tail), next.slice(head, next.length - tail))),
    { kind: 'eq', text: old.slice(old.length - tail).join('') },
  ]);
}

/** The same for texts that may be long: those are compared paragraph by paragraph, in their order. */
export function longWordDiff(before: string, after: string): DiffSegment[] {
  const [from, to] = [tokensOf(before).length + 1, tokensOf(after).length + 1];
  // While the new text streams in, it is compared in one way from the beginning.
  if (from * Math.max(from, to) <= MAX_CELLS) return wordDiff(before, after);
  const [old, next] = [paragraphsOf(before), paragraphsOf(after)];
  const longest = old.length > next.length ? old : next;
  return merged(longest.flatMap((_text, at) => wordDiff(old[at] ?? '', next[at] ?? '')));
}

export function countDiffWords(segments: readonly DiffSegment[]): {
  removed: number;
  added: number;
} {
  const count = (kind: DiffSegment['kind']) =>
    segments
      .filter((segment) => segment.kind === kind)
      .reduce((sum, { text }) => sum + (text.match(/\S+/g)?.length ?? 0), 0);
  return { removed: count('del'), added: count('ins') };
}

/** Each with the blank lines below it. */
function paragraphsOf(text: string): string[] {
  return text.split(/(?=\S)(?<=\n\s*\n)/);
}

/** Words and the blanks between them. */
function tokensOf(text: string): string[] {
  return text.match(/\s+|\S+/g) ?? [];
}

/** Kept from one comparison to the next: a text that streams in is compared again and again. */
let cells = new Uint32Array(0);

function compare(old: readonly string[], next: readonly string[]): DiffSegment[] {
  const width = next.length + 1;
  const size = (old.length + 1) * width;
  if (size > MAX_CELLS) {
    return [
      { kind: 'del', text: old.join('') },
      { kind: 'ins', text: next.join('') },
    ];
  }
  // Each cell: the most words that what remains of both texts has in common.
  if (cells.length < size) cells = new Uint32Array(size);
  cells.fill(0, 0, size);
  for (let i = old.length - 1; i >= 0; i--) {
    for (let j = next.length - 1; j >= 0; j--) {
      cells[i * width + j] =
        old[i] === next[j]
          ? cells[(i + 1) * width + j + 1]! + 1
          : Math.max(cells[(i + 1) * width + j]!, cells[i * width + j + 1]!);
    }
  }
  const segments: DiffSegment[] = [];
  let i = 0;
  let j = 0;
  while (i < old.length || j < next.length) {
    if (i < old.length && old[i] === next[j]) {
      segments.push({ kind: 'eq', text: old[i++]! });
      j++;
    } else if (
      j === next.length ||
      (i < old.length && cells[(i + 1) * width + j]! >= cells[i * width + j + 1]!)
    ) {
      segments.push({ kind: 'del', text: old[i++]! });
    } else segments.push({ kind: 'ins', text: next[j++]! });
  }
  return segments;
}

/** Changes with only a blank between them are one change. */
function grouped(segments: readonly DiffSegment[]): DiffSegment[] {
  const isBlank = ({ kind, text }: DiffSegment) => kind === 'eq' && /^[^\S\n]+$/.test(text);
  const isChange = ({ kind }: DiffSegment) => kind !== 'eq';
  const result: DiffSegment[] = [];
  for (let from = 0; from < segments.length; ) {
    let to = from;
    while (to < segments.length && (isChange(segments[to]!) || isBlank(segments[to]!))) to++;
    const run = segments.slice(from, to);
    const first = run.findIndex(isChange);
    const last = run.findLastIndex(isChange);
    if (first === -1) result.push(...run);
    else {
      const inside = run.slice(first, last + 1);
      const without = (kind: DiffSegment['kind']) =>
        inside.map((segment) => (segment.kind === kind ? '' : segment.text)).join('');
      result.push(...run.slice(0, first));
      result.push({ kind: 'del', text: without('ins') }, { kind: 'ins', text: without('del') });
      result.push(...run.slice(last + 1));
    }
    if (to < segments.length) result.push(segments[to]!);
    from = to + 1;
  }
  return result;
}

function merged(segments: readonly DiffSegment[]): DiffSegment[] {
  const result: DiffSegment[] = [];
  for (const { kind, text } of segments) {
    const last = result.at(-1);
    if (text === '') continue;
    if (last?.kind === kind) last.text += text;
    else result.push({ kind, text });
  }
  return result;
}
