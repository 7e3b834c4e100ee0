// Two people, or two programs, changed the same text: what both meant, line by line.

import { minimalTextChange, type TextChange } from './text-change.ts';

export interface MergedText {
  text: string;
  /** False when both changed the same place and theirs had to be left out there. */
  isComplete: boolean;
}

/** `base` is what both started from. */
export function mergeTexts(base: string, mine: string, theirs: string): MergedText {
  if (mine === base || mine === theirs) return { text: theirs, isComplete: true };
  if (theirs === base) return { text: mine, isComplete: true };
  const lines = base.split('\n');
  const ours = changedLines(lines, mine.split('\n')).flatMap(lineByLine);
  const others = changedLines(lines, theirs.split('\n')).flatMap(lineByLine);
  const added: LineChange[] = [];
  let isComplete = true;
  for (const change of others) {
    const own = ours.find((own) => touches(own, change));
    const isNew = lines.slice(change.from, change.to).every((line) => line.trim() === '');
    if (!own) added.push(change);
    else if (ours.some(isSame(change))) continue;
    else if (isNew) added.push(before(own, change, lines.length));
    else {
      const behind = linesBehind(change, lines);
      if (behind) added.push({ from: lines.length, to: lines.length, lines: behind.lines });
      isComplete &&= behind?.isAll ?? false;
    }
  }
  const changes = [...added, ...ours].sort((a, b) => a.from - b.from || a.to - b.to);
  const merged: string[] = [];
  let done = 0;
  for (const { from, to, lines: replacement } of changes) {
    for (; done < from; done++) merged.push(lines[done]!);
    for (const line of replacement) merged.push(line);
    done = to;
  }
  return { text: [...merged, ...lines.slice(done)].join('\n'), isComplete };
}

/** Turns one text into the other without replacing the lines that stay: a cursor keeps its place. */
export function textChanges(before: string, after: string): TextChange[] {
  const lines = before.split('\n');
  const starts = [0];
  for (const line of lines) starts.push(starts.at(-1)! + line.length + 1);
  return changedLines(lines, after.split('\n')).flatMap(({ from, to, lines: replacement }) => {
    // Every line ends with its line feed, but for the last one, which has one before it.
    const isLast = to === lines.length;
    const start = starts[from]! - (isLast ? 1 : 0);
    const end = starts[to]! - (isLast ? 1 : 0);
    const feed = (line: string) => (isLast ? `\n${line}` : `${line}\n`);
    const text = replacement.map(feed).join('');
    // Nothing stands before the first line.
    const [old, inserted] =
      start < 0 ? [before.slice(0, end), text.slice(1)] : [before.slice(start, end), text];
    const change = minimalTextChange(old, inserted);
    const at = Math.max(0, start);
    return change ? [{ ...change, from: at + change.from, to: at + change.to }] : [];
  });
}

/** Lines `from` to `to` of a text become `lines`. */
interface LineChange {
  from: number;
  to: number;
  lines: string[];
}

/** As many lines as before are most likely the same lines, rewritten. */
function lineByLine(change: LineChange): LineChange[] {
  const { from, to, lines } = change;
  if (lines.length !== to - from) return [change];
  return lines.map((line, index) => ({ from: from + index, to: from + index + 1, lines: [line] }));
}

/** Neighbouring lines are different places; two texts put between the same lines are not. */
function touches(a: LineChange, b: LineChange): boolean {
  const isSamePoint = a.from === a.to && b.from === b.to && a.from === b.from;
  return isSamePoint || (a.from < b.to && b.from < a.to);
}

/**
 * What another program put behind the last line, which somebody else changed as well. Where no line feed
 * ended that line, the first one that was put there stands in it.
 */
function linesBehind(
  { from, to, lines: [first = '', ...rest] }: LineChange,
  base: readonly string[],
): { lines: string[]; isAll: boolean } | undefined {
  if (from !== base.length - 1 || to !== base.length || rest.length === 0) return undefined;
  const last = base[from]!;
  const isAll = first.startsWith(last);
  return { lines: isAll && first !== last ? [first.slice(last.length), ...rest] : rest, isAll };
}

/** Text that both put where nothing stood: theirs comes first, since it was there first. */
function before(own: LineChange, { to, lines }: LineChange, end: number): LineChange {
  const isEnd = to === end && lines.at(-1) === ''; // its last line feed, and no line of its own
  return { from: own.from, to: own.from, lines: isEnd ? lines.slice(0, -1) : lines };
}

function isSame(a: LineChange) {
  return (b: LineChange) =>
    a.from === b.from && a.to === b.to && a.lines.join('\n') === b.lines.join('\n');
}

/** More differences than this count as one: nobody wrote them line by line. */
const MOST_STEPS = 600;

/** What turns `before` into `after`, in order, with at least one kept line between two changes. */
function changedLines(before: readonly string[], after: readonly string[]): LineChange[] {
  let start = 0;
  while (start < before.length && start < after.length && before[start] === after[start]) start++;
  let to = before.length;
  let end = after.length;
  while (to > start && end > start && before[to - 1] === after[end - 1]) {
    to--;
    end--;
  }
  if (start === to && start === end) return [];
  const kept = keptLines(before.slice(start, to), after.slice(start, end));
  const changes: LineChange[] = [];
  let [x, y] = [start, start];
  for (const [keptX, keptY] of [...kept, [to - start, end - start] as const]) {
    const [nextX, nextY] = [start + keptX, start + keptY];
    if (x < nextX || y < nextY) changes.push({ from: x, to: nextX, lines: after.slice(y, nextY) });
    [x, y] = [nextX + 1, nextY + 1];
  }
  return changes;
}

/**
 * The pairs of lines that stay, by the fewest steps of taking a line out or putting one in. Each
 * round goes one step further on every diagonal, and then along equal lines.
 */
function keptLines(before: readonly string[], after: readonly string[]): [number, number][] {
  const most = Math.min(MOST_STEPS, before.length + after.length);
  const rounds: Int32Array[] = [];
  const reached = new Int32Array(2 * most + 3);
  for (let steps = 0; steps <= most; steps++) {
    rounds.push(reached.slice());
    for (let diagonal = -steps; diagonal <= steps; diagonal += 2) {
      let { x } = stepOnto(reached, diagonal, steps);
      while (x < before.length && x - diagonal < after.length) {
        if (before[x] !== after[x - diagonal]) break;
        x++;
      }
      reached[diagonal + most + 1] = x;
      if (x >= before.length && x - diagonal >= after.length) {
        return walkBack(rounds, before.length, after.length);
      }
    }
  }
  return [];
}

/** How far a diagonal is reached with one more step, and from which side. */
function stepOnto(reached: Int32Array, diagonal: number, steps: number) {
  const at = diagonal + (reached.length - 1) / 2;
  const above = reached[at + 1]!;
  const left = reached[at - 1]!;
  const isDown = diagonal === -steps || (diagonal !== steps && left < above);
  return { x: isDown ? above : left + 1, isDown };
}

function walkBack(rounds: readonly Int32Array[], x: number, y: number): [number, number][] {
  const kept: [number, number][] = [];
  for (let steps = rounds.length - 1; steps >= 0; steps--) {
    const start = stepOnto(rounds[steps]!, x - y, steps);
    while (x > start.x) kept.push([--x, --y]);
    if (start.isDown) y--;
    else x--;
  }
  return kept.reverse();
}
