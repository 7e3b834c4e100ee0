// The packed graph as notes that find their links and headers when somebody asks: of a large vault few
// are ever looked at, and a start would take twice as long for all of them.

import { layerOf } from '../../common/connect.ts';
import type { NodeIconSpec } from '../../common/note-icon.ts';
import { LINES, PACKED_NOTES, type PlacedIcon, type Row, titleOf } from '../../common/packed.ts';
import type { GraphData, GraphEdge, GraphNode } from '../../common/types.ts';

const LINE_END = 10;

/** Pauses often. Throws on bytes that are not made of `packNotes`. */
export function* openGraph(packed: Uint8Array): Generator<void, GraphData> {
  const decoder = new TextDecoder();
  const read = (line: Uint8Array) => JSON.parse(decoder.decode(line));
  const rows: Row[] = [];
  const times: number[] = [];
  const icons = new Map<number, NodeIconSpec>();
  const headers: Uint8Array[] = [];
  const lines = linesOf(packed);
  if (lines.length % LINES !== 0) throw new Error('The packed graph is cut');
  for (let i = 0; i < lines.length; i += LINES) {
    const start = rows.length;
    rows.push(...read(lines[i]!));
    times.push(...read(lines[i + 1]!));
    for (const [place, icon] of read(lines[i + 2]!) as PlacedIcon[]) icons.set(start + place, icon);
    headers.push(lines[i + 3]!);
    yield;
  }
  const targets = rows.map(([, , , links]) => links);
  const links = new Links(targets);
  yield;
  const headerOf = createHeaderReader(headers, read);
  const notes: OpenedNote[] = [];
  const shared: Shared = { notes, links, headerOf };
  for (const [place, [id, title, tags]] of rows.entries()) {
    const facts = { id, title: titleOf(id, title), tags, mtime: times[place]! };
    notes.push(new OpenedNote(shared, place, facts, icons.get(place) ?? null));
    if (place % PACKED_NOTES === 0) yield;
  }
  const edges = {
    *[Symbol.iterator](): Generator<GraphEdge> {
      for (const [from, to] of links.pairs()) {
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
  links: Links;
  headerOf(place: number): GraphNode['frontmatter'];
}

class OpenedNote implements GraphNode {
  readonly id: string;
  readonly title: string;
  readonly tags: string[];
  readonly mtime: number;
  readonly icon: NodeIconSpec | null;
  readonly layer_index: number;
  readonly outgoing: number;
  readonly backlinks: number;
  readonly connections: number;
  private readonly place: number;
  private readonly shared: Shared;

  constructor(
    shared: Shared,
    place: number,
    { id, title, tags, mtime }: Pick<GraphNode, 'id' | 'title' | 'tags' | 'mtime'>,
    icon: NodeIconSpec | null,
  ) {
    this.id = id;
    this.title = title;
    this.tags = tags;
    this.mtime = mtime;
    this.icon = icon;
    this.layer_index = layerOf(id);
    this.outgoing = shared.links.to(place).length;
    this.backlinks = shared.links.from(place).length;
    this.connections = shared.links.countNeighbours(place);
    this.place = place;
    this.shared = shared;
  }

  get outgoing_links(): string[] {
    return this.shared.links.to(this.place).map((other) => this.shared.notes[other]!.id);
  }

  get incoming_links(): string[] {
    return Array.from(this.shared.links.from(this.place), (other) => this.shared.notes[other]!.id);
  }

  get frontmatter(): GraphNode['frontmatter'] {
    return this.shared.headerOf(this.place);
  }
}

/** Who links to whom, by their places among the notes. */
class Links {
  private readonly targets: readonly number[][];
  /** The notes that link to the first, then those that link to the second, and so on. */
  private readonly sources: Uint32Array;
  /** Where those of each note end. */
  private readonly ends: Uint32Array;
  /** The last note for which each was met. */
  private readonly met: Int32Array;

  constructor(targets: readonly number[][]) {
    this.targets = targets;
    this.ends = new Uint32Array(targets.length + 1);
    this.met = new Int32Array(targets.length).fill(-1);
    let count = 0;
    for (const links of targets) {
      for (const to of links) this.ends[to + 1]!++;
      count += links.length;
    }
    for (let i = 1; i < this.ends.length; i++) this.ends[i]! += this.ends[i - 1]!;
    this.sources = new Uint32Array(count);
    // Each start moves on to its end, which is the start of the next.
    for (const [from, links] of targets.entries()) {
      for (const to of links) this.sources[this.ends[to]!++] = from;
    }
  }

  to(place: number): readonly number[] {
    return this.targets[place]!;
  }

  /** In their order. */
  from(place: number): Uint32Array {
    return this.sources.subarray(place === 0 ? 0 : this.ends[place - 1], this.ends[place]);
  }

  countNeighbours(place: number): number {
    const from = this.from(place);
    for (const other of from) this.met[other] = place;
    let count = from.length;
    for (const other of this.targets[place]!) if (this.met[other] !== place) count++;
    return count;
  }

  /** Two notes that link to each other are one pair, in the direction that comes first. */
  *pairs(): Generator<[from: number, to: number]> {
    const met = new Int32Array(this.targets.length).fill(-1);
    for (const [from, links] of this.targets.entries()) {
      for (const other of this.from(from)) if (other < from) met[other] = from;
      for (const to of links) if (met[to] !== from) yield [from, to];
    }
  }
}

/** Remembers the notes that it read last: whoever asks for one often asks for its neighbour too. */
function createHeaderReader(
  chunks: readonly Uint8Array[],
  read: (line: Uint8Array) => GraphNode['frontmatter'][],
) {
  let known = -1;
  let headers: GraphNode['frontmatter'][] = [];
  return (place: number): GraphNode['frontmatter'] => {
    const chunk = Math.floor(place / PACKED_NOTES);
    if (chunk !== known) headers = read(chunks[chunk]!);
    known = chunk;
    return headers[place % PACKED_NOTES]!;
  };
}
