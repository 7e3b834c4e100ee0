// The packed graph as notes that look up what they know when somebody asks: of a large vault few are
// ever looked at, and a start would take twice as long for all of them.

import { layerOf } from '../../common/connect.ts';
import type { NodeIconSpec } from '../../common/note-icon.ts';
import { LINES, PACKED_NOTES, type PlacedIcon, titleOf } from '../../common/packed.ts';
import type { GraphData, GraphEdge, GraphNode } from '../../common/types.ts';

const LINE_END = 10;
/** "]" */
const LIST_END = 93;

/** Pauses often. Throws on bytes that are not made of `packNotes`. */
export function* openGraph(packed: Uint8Array): Generator<void, GraphData> {
  const decoder = new TextDecoder();
  const read = (line: Uint8Array) => JSON.parse(decoder.decode(line));
  const ids: string[] = [];
  const times: number[] = [];
  const icons = new Map<number, NodeIconSpec>();
  const links: number[][] = [];
  const titles: Uint8Array[] = [];
  const tags: Uint8Array[] = [];
  const headers: Uint8Array[] = [];
  const lines = linesOf(packed);
  const isWhole = lines.length % LINES === 0 && (packed.at(-1) ?? LIST_END) === LIST_END;
  if (!isWhole) throw new Error('The packed graph is cut');
  for (let i = 0; i < lines.length; i += LINES) {
    const start = ids.length;
    for (const id of read(lines[i]!)) ids.push(id);
    links.push(read(lines[i + 1]!));
    titles.push(lines[i + 2]!);
    tags.push(lines[i + 3]!);
    for (const time of read(lines[i + 4]!)) times.push(time);
    for (const [place, icon] of read(lines[i + 5]!) as PlacedIcon[]) icons.set(start + place, icon);
    headers.push(lines[i + 6]!);
    yield;
  }
  if (ids.length > 0 && typeof ids[0] !== 'string') throw new Error('An earlier version packed it');
  const notes: OpenedNote[] = [];
  const shared: Shared = {
    notes,
    times,
    icons,
    links: new Links(links, ids.length),
    titleOf: createTitleReader(titles, read),
    tagsOf: createReader(tags, read),
    headerOf: createReader(headers, read),
  };
  yield;
  for (const [place, id] of ids.entries()) {
    notes.push(new OpenedNote(shared, place, id));
    if (place % PACKED_NOTES === 0) yield;
  }
  const edges = {
    *[Symbol.iterator](): Generator<GraphEdge> {
      for (const [from, to] of shared.links.pairs()) {
        yield { source: notes[from]!.id, target: notes[to]!.id };
      }
    },
  };
  return { nodes: notes, edges };
}

function linesOf(bytes: Uint8Array): Uint8Array[] {
  const lines: Uint8Array[] = [];
  for (let at = 0; at < bytes.length; ) {
    const end = bytes.indexOf(LINE_END, at);
    const next = end === -1 ? bytes.length : end;
    lines.push(bytes.subarray(at, next));
    at = next + 1;
  }
  return lines;
}

interface Shared {
  notes: readonly OpenedNote[];
  times: readonly number[];
  icons: ReadonlyMap<number, NodeIconSpec>;
  links: Links;
  /** 0 when it is the file name. */
  titleOf(place: number): string | 0;
  tagsOf(place: number): string[];
  headerOf(place: number): GraphNode['frontmatter'];
}

class OpenedNote implements GraphNode {
  readonly id: string;
  private readonly place: number;
  private readonly shared: Shared;
  private newTitle: string | undefined;

  constructor(shared: Shared, place: number, id: string) {
    this.id = id;
    this.place = place;
    this.shared = shared;
    this.newTitle = undefined;
  }

  get title(): string {
    return this.newTitle ?? titleOf(this.id, this.shared.titleOf(this.place));
  }

  set title(title: string) {
    this.newTitle = title;
  }

  get tags(): string[] {
    return this.shared.tagsOf(this.place);
  }

  get mtime(): number {
    return this.shared.times[this.place]!;
  }

  get icon(): NodeIconSpec | null {
    return this.shared.icons.get(this.place) ?? null;
  }

  get layer_index(): number {
    return layerOf(this.id);
  }

  get outgoing(): number {
    return this.shared.links.countTo(this.place);
  }

  get backlinks(): number {
    return this.shared.links.countFrom(this.place);
  }

  get connections(): number {
    return this.shared.links.neighbours[this.place]!;
  }

  get outgoing_links(): string[] {
    return this.namesOf(this.shared.links.to(this.place));
  }

  get incoming_links(): string[] {
    return this.namesOf(this.shared.links.from(this.place));
  }

  get frontmatter(): GraphNode['frontmatter'] {
    return this.shared.headerOf(this.place);
  }

  private namesOf(places: Uint32Array): string[] {
    return Array.from(places, (other) => this.shared.notes[other]!.id);
  }
}

/** Who links to whom, by their places among the notes: those of the first, of the second, and so on. */
class Links {
  /** How many other notes each is joined to, whichever of the two holds the link. */
  readonly neighbours: Uint32Array;
  private readonly targets: Uint32Array;
  private readonly sources: Uint32Array;
  /** Where those of each note begin; one more for the end of the last. */
  private readonly targetsAt: Uint32Array;
  private readonly sourcesAt: Uint32Array;

  /** See `LINES`. */
  constructor(packed: readonly (readonly number[])[], notes: number) {
    const count = packed.reduce((sum, { length }) => sum + length, -notes);
    const targets = new Uint32Array(count);
    const targetsAt = new Uint32Array(notes + 1);
    const sources = new Uint32Array(count);
    const sourcesAt = new Uint32Array(notes + 1);
    let place = 0;
    let next = 0;
    for (const numbers of packed) {
      for (let at = 0; at < numbers.length; ) {
        for (const end = at + 1 + numbers[at++]!; at < end; at++) {
          targets[next++] = numbers[at]!;
          sourcesAt[numbers[at]! + 1]!++;
        }
        targetsAt[++place] = next;
      }
    }
    for (let i = 1; i <= notes; i++) sourcesAt[i]! += sourcesAt[i - 1]!;
    const free = sourcesAt.slice();
    for (let from = 0; from < notes; from++) {
      for (let i = targetsAt[from]!; i < targetsAt[from + 1]!; i++) {
        sources[free[targets[i]!]!++] = from;
      }
    }
    this.targets = targets;
    this.targetsAt = targetsAt;
    this.sources = sources;
    this.sourcesAt = sourcesAt;
    this.neighbours = this.countNeighbours();
  }

  to(place: number): Uint32Array {
    return this.targets.subarray(this.targetsAt[place], this.targetsAt[place + 1]);
  }

  /** In their order. */
  from(place: number): Uint32Array {
    return this.sources.subarray(this.sourcesAt[place], this.sourcesAt[place + 1]);
  }

  countTo(place: number): number {
    return this.targetsAt[place + 1]! - this.targetsAt[place]!;
  }

  countFrom(place: number): number {
    return this.sourcesAt[place + 1]! - this.sourcesAt[place]!;
  }

  /** Two notes that link to each other are one pair, in the direction that comes first. */
  *pairs(): Generator<[from: number, to: number]> {
    const notes = this.neighbours.length;
    const met = new Int32Array(notes).fill(-1);
    for (let from = 0; from < notes; from++) {
      for (const other of this.from(from)) if (other < from) met[other] = from;
      for (const to of this.to(from)) if (met[to] !== from) yield [from, to];
    }
  }

  private countNeighbours(): Uint32Array {
    const { targets, targetsAt, sources, sourcesAt } = this;
    const notes = targetsAt.length - 1;
    const counts = new Uint32Array(notes);
    /** The last note for which each was met. */
    const met = new Int32Array(notes).fill(-1);
    for (let place = 0; place < notes; place++) {
      const [start, end] = [sourcesAt[place]!, sourcesAt[place + 1]!];
      for (let i = start; i < end; i++) met[sources[i]!] = place;
      let count = end - start;
      for (let i = targetsAt[place]!; i < targetsAt[place + 1]!; i++) {
        if (met[targets[i]!] !== place) count++;
      }
      counts[place] = count;
    }
    return counts;
  }
}

/** Remembers the last chunk: whoever asks for one note often asks for its neighbour too. */
function createReader<Fact>(chunks: readonly Uint8Array[], read: (line: Uint8Array) => Fact[]) {
  let known = -1;
  let facts: Fact[] = [];
  return (place: number): Fact => {
    const chunk = Math.floor(place / PACKED_NOTES);
    if (chunk !== known) facts = read(chunks[chunk]!);
    known = chunk;
    return facts[place % PACKED_NOTES]!;
  };
}

/** Remembers all that it read: lists are sorted by titles. */
function createTitleReader(
  chunks: readonly Uint8Array[],
  read: (line: Uint8Array) => (string | 0)[],
) {
  const known: (string | 0)[][] = [];
  return (place: number): string | 0 => {
    const chunk = Math.floor(place / PACKED_NOTES);
    known[chunk] ??= read(chunks[chunk]!);
    return known[chunk][place % PACKED_NOTES]!;
  };
}
