// Keeps the universe in step with the vault: each change leads to a fresh graph, and the fresh graph
// to the notes that came, went or moved.

import { eventBus } from '#base/page/event-bus.ts';
import { nextTask } from '#base/page/next-task.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import type { GraphData, GraphNode } from '../../common/types.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { readFreshGraph } from './graph-source.ts';

/** After a change we wait until it is quiet for a while, but not for ever: notes save themselves. */
const QUIET_MS = 1500;
const PATIENCE_MS = 10_000;

export interface LiveGraphOptions {
  /** The graph that is shown; it changes in place. */
  data: GraphData;
  /** Of that graph; null when it is only a stand-in. */
  revision: string | null;
  /** A graph is asked for that knows the vault as it is now. */
  onBegin?(): void;
  /** The same notes and links, but titles, tags or times changed. */
  onNotes(next: GraphData): void;
  /** Notes or links came or went: `data` is to become `next`. */
  onGraph(next: GraphData, change: GraphChange): void | Promise<void>;
}

export interface GraphChange {
  added: string[];
  removed: string[];
}

/** Looks at the vault once now, and after each change. Returns what ends it. */
export function startLiveGraph(options: LiveGraphOptions): () => void {
  const { data, onBegin, onNotes, onGraph } = options;
  let { revision } = options;
  let isRunning = false;
  let isOutdated = false; // something changed during the run
  let isOver = false;

  async function refresh(): Promise<void> {
    isOutdated = true;
    if (isRunning) return;
    isRunning = true;
    try {
      while (isOutdated && !isOver) {
        isOutdated = false;
        onBegin?.();
        const fresh = await readFreshGraph(revision);
        if (!fresh || isOver) continue;
        const change = compareGraphs(data, fresh.data);
        const areRetitled = change === null && hasNewTitles(data, fresh.data);
        await nextTask();
        if (change) await onGraph(fresh.data, change);
        else onNotes(fresh.data);
        await nextTask();
        if (change) eventBus.emit('graph:changed', change);
        else eventBus.emit('graph:notes-changed', { areRetitled });
        revision = fresh.revision;
      }
    } catch (error) {
      console.warn('[orvane] graph:', error); // the shown graph stays; the next change tries again
    } finally {
      isRunning = false;
    }
  }

  const changes = createPatience(() => void refresh());
  const unsubscribe = onVaultChange(changes.note);
  void refresh();
  return () => {
    isOver = true;
    changes.forget();
    unsubscribe();
  };
}

/** Null when both have the same notes and links. */
function compareGraphs(before: GraphData, after: GraphData): GraphChange | null {
  const known = new Map(before.nodes.map((node) => [node.id, node]));
  const added: string[] = [];
  let areLinksSame = true;
  for (const { id, outgoing_links: links } of after.nodes) {
    const old = known.get(id);
    known.delete(id);
    if (!old) added.push(id);
    else areLinksSame &&= areSame(old.outgoing_links, links);
  }
  const removed = [...known.keys()];
  return areLinksSame && added.length === 0 && removed.length === 0 ? null : { added, removed };
}

/** Looks only at notes that were written: there are thousands. */
function hasNewTitles(before: GraphData, after: GraphData): boolean {
  const known = new Map(before.nodes.map((node) => [node.id, node]));
  return after.nodes.some((node) => {
    const old = known.get(node.id);
    return old !== undefined && old.mtime !== node.mtime && old.title !== node.title;
  });
}

/** Where a new note appears: in the middle of those it is linked to; null without any. */
export function placeAmongNeighbours(
  { incoming_links, outgoing_links }: GraphNode,
  positionOf: (id: string) => { x: number; y: number; z: number } | undefined,
): Vec3 | null {
  const around = [...incoming_links, ...outgoing_links].flatMap((id) =>
    isIndexInfra(id) ? [] : (positionOf(id) ?? []),
  );
  if (around.length === 0) return null;
  const mean = (axis: 'x' | 'y' | 'z') =>
    around.reduce((sum, position) => sum + position[axis], 0) / around.length;
  return [mean('x'), mean('y'), mean('z')];
}

function areSame(a: readonly string[] | undefined, b: readonly string[]): boolean {
  return a?.length === b.length && b.every((id, i) => id === a[i]);
}

/** Calls once it has been quiet, or when the first change has waited long enough. */
function createPatience(act: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let latest = 0; // when patience ends; 0 while nothing waits
  const forget = () => {
    clearTimeout(timer);
    latest = 0;
  };
  return {
    forget,
    note(): void {
      const now = performance.now();
      latest ||= now + PATIENCE_MS;
      clearTimeout(timer);
      timer = setTimeout(
        () => {
          forget();
          act();
        },
        Math.max(0, Math.min(QUIET_MS, latest - now)),
      );
    },
  };
}
