// Two layers over the universe that are off until asked for: links between notes that contradict each
// other, and the notes that are missing though many link to them.

import type { Object3D } from 'three';
import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { createLinkBatch, createLinkMaterial } from './edges/batch.ts';
import { STRAIGHT } from './edges/curves.ts';
import { createGhosts } from './effects/ghosts.ts';
import type { GraphScene } from './graph-scene.ts';
import { INK } from './light/inks.ts';
import type { SceneSetup } from './setup.ts';

export type OverlayKind = 'tensions' | 'lacunes';

export interface SceneOverlays {
  setTensions(on: boolean): Promise<void>;
  setLacunes(on: boolean): Promise<void>;
  isOn(kind: OverlayKind): boolean;
  /** One object for each missing note. */
  readonly ghosts: readonly Object3D[];
  ghostMeta(ghost: Object3D): { concept: string; count: number } | null;
  triggerGhostClick(ghost: Object3D): void;
  /** Makes the note that a ghost stands for; set by whoever can. */
  onCreateGhost?: (concept: string) => void;
  getStats(): { tensionCount: number; lacuneCount: number; scanned: boolean };
  update(frame: { t: number; isStill: boolean }): void;
}

interface Scan {
  contradictions: readonly { a: string; b: string }[];
  linkCounts: Readonly<Record<string, { count: number; citers: readonly string[] }>>;
}

/** A concept that is linked to this often wants a note of its own. */
const LEAST_LINKS = 3;
const MOST_GHOSTS = 120;
const NOTHING: Scan = { contradictions: [], linkCounts: {} };

export function createVaultOverlays(setup: SceneSetup, graph: GraphScene): SceneOverlays {
  const { scene, shading } = setup;
  const { meshes, nodeById, rows } = graph;
  const lines = createLinkBatch(createLinkMaterial(shading, INK.thread), 'tension-layer', 5);
  lines.uniforms.uHold!.value = 1;
  lines.mesh.visible = false;
  scene.add(lines.mesh);
  const ghosts = createGhosts(setup);
  const isOn = { tensions: false, lacunes: false };
  let scan: Promise<Scan> | null = null;
  let scanned: Scan | null = null;

  // Other notes, other numbers: what is shown is drawn anew, from a fresh look at the vault.
  graph.onChange(renew);
  eventBus.on('graph:notes-changed', renew);

  const overlays: SceneOverlays = {
    setTensions,
    setLacunes,
    isOn: (kind) => isOn[kind],
    ghosts: ghosts.ghosts,
    ghostMeta: (ghost) => ghosts.noteOf(ghost) ?? null,
    triggerGhostClick(ghost) {
      const note = ghosts.noteOf(ghost);
      if (note) overlays.onCreateGhost?.(note.concept);
    },
    getStats: () => ({
      tensionCount: scanned ? tensionPairs(scanned).length : 0,
      lacuneCount: scanned ? missingNotes(scanned).length : 0,
      scanned: scanned !== null,
    }),
    update({ t, isStill }) {
      ghosts.update(isStill ? null : t);
      if (!isStill) lines.uniforms.uStrength!.value = 0.55 + 0.35 * Math.sin(2.4 * t);
    },
  };
  return overlays;

  function renew(): void {
    scan = scanned = null;
    if (isOn.tensions) void setTensions(true);
    if (isOn.lacunes) void setLacunes(true);
  }

  async function setTensions(on: boolean): Promise<void> {
    isOn.tensions = on;
    lines.mesh.visible = on;
    if (!on) return;
    const pairs = tensionPairs(await readScan());
    lines.draw(
      pairs.map(([a, b]) => ({
        ...STRAIGHT,
        from: rows.get(a)!,
        to: rows.get(b)!,
        points: 2,
        ink: INK.tension,
        width: 1.4,
        alpha: [0.9, 0.9],
        tone: [1, 1],
      })),
    );
  }

  async function setLacunes(on: boolean): Promise<void> {
    isOn.lacunes = on;
    ghosts.group.visible = on;
    if (!on) return;
    const missing = missingNotes(await readScan());
    ghosts.show(
      missing
        .slice(0, MOST_GHOSTS)
        .map(({ citers, ...note }) => ({
          ...note,
          citers: citers.flatMap((path) => meshes.get(path) ?? meshes.get(`${path}.md`) ?? []),
        }))
        .filter(({ citers }) => citers.length > 0),
    );
  }

  /** One scan for both layers; a failed one counts as empty. */
  async function readScan(): Promise<Scan> {
    scan ??= (async () => {
      try {
        return ((await getOrvane()?.vault?.scanContradictionsAndLinks?.()) as Scan) ?? NOTHING;
      } catch (error) {
        console.warn('[overlays] scan failed', error);
        return NOTHING;
      }
    })();
    const found = await scan;
    scanned = found;
    return found;
  }

  function tensionPairs({ contradictions }: Scan): [string, string][] {
    const resolve = createResolver();
    const pairs = new Map<string, [string, string]>();
    for (const { a, b } of contradictions) {
      const [from, to] = [resolve(a), resolve(b)];
      if (from && to && from !== to) pairs.set([from, to].sort().join('::'), [from, to]);
    }
    return [...pairs.values()];
  }

  function missingNotes({ linkCounts }: Scan) {
    const resolve = createResolver();
    return Object.entries(linkCounts)
      .filter(([concept, { count }]) => count >= LEAST_LINKS && !resolve(concept))
      .map(([concept, { count, citers }]) => ({ concept, count, citers }))
      .sort((a, b) => b.count - a.count);
  }

  /** The note that a link in a text means, by its path, file name or title. */
  function createResolver(): (target: string) => string | undefined {
    const names = new Map<string, string>();
    for (const { id, title } of nodeById.values()) {
      names.set(noteBaseName(id).toLowerCase(), id);
      if (title) names.set(title.toLowerCase(), id);
    }
    return (target) => {
      if (nodeById.has(target)) return target;
      return nodeById.has(`${target}.md`) ? `${target}.md` : names.get(target.toLowerCase());
    };
  }
}
