// The links that come and go: those of the note under the pointer, of the chosen one, all of them on
// request, and the tensions between notes. The trees of the regions are always there.

import type { ShaderMaterial } from 'three';
import { isThemeColor } from '#base/common/default-visuals.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { restingPlace } from '../frame/homes.ts';
import type { GraphScene } from '../graph-scene.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { distance } from '../layout/geometry.ts';
import { INK } from '../light/inks.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState, SelectionLink } from '../view-state.ts';
import { ALL_LINKS_BATCHES, createAllLinks } from './all-links.ts';
import { lengthFade, pairKey, plainArc, spatialArc } from './arcs.ts';
import { createLinkBatch, createLinkMaterial, type LinkBatch } from './batch.ts';
import { type Curve, STRAIGHT } from './curves.ts';
import type { Link } from './links.ts';

export type EdgeSystem = ReturnType<typeof createEdgeSystem>;

const MOST_HOVERED = 60;
const MOST_SELECTED = 320;
/** Where more links than this meet each is fainter: their light adds up. */
const FEW_LINKS = 24;
/** Units between two points of an arc: a few are seen from near, thousands only from afar. */
const SMOOTH = { step: 14, most: 72, isFading: true };
const COARSE = { step: 45, most: 9, isFading: true };
/** As clear when it is long. */
const CLEAR = { ...SMOOTH, isFading: false };
/** Tensions last, while the outer belt turns with their notes. */
const BEND_SECONDS = 2;

/** From a chosen note one sees the way to the core. */
const TO_CORE: Omit<Link, 'from' | 'to'> = {
  ...STRAIGHT,
  points: 8,
  ink: INK.thread,
  width: 1.6,
  alpha: [0.75, 0.1],
  tone: [1, 1],
};

/** `spatial`: links may rise into space, as the user chose. */
export function createEdgeSystem({
  setup,
  graph,
  state,
  spatial,
}: {
  setup: SceneSetup;
  graph: GraphScene;
  state: GraphViewState;
  spatial: boolean;
}) {
  const { scene, shading, inks } = setup;
  const batches: LinkBatch[] = [];
  const batch = (name: string, order: number, material?: ShaderMaterial) => {
    const links = createLinkBatch(
      material ?? createLinkMaterial(shading, INK.thread, { uStrength: 0, uHold: 1 }),
      ...([name, order] as const),
    );
    batches.push(links);
    scene.add(links.mesh);
    return links;
  };
  const hovered = batch('edge-batch-hover', 5);
  const selected = batch('edge-batch-selection', 5);
  const tensions = batch('edge-batch-tension', 5);
  const allMaterial = createLinkMaterial(shading, INK.thread, { uStrength: 0, uSparse: 1 });
  const all = Array.from({ length: ALL_LINKS_BATCHES }, () =>
    batch('edge-batch-inter', -3, allMaterial),
  );
  const allLinks = createAllLinks({
    setup,
    graph,
    state,
    batches: all,
    arcBetween: (a, b, alpha) => arcBetween(a, b, INK.arc, 0.8, alpha, COARSE),
  });
  const tree = graph.threads.uniforms;
  let isSpatial = spatial && readStoredString('SPATIAL_EDGES') !== 'false';
  let hoveredId: string | null = null;
  let tensionPairs: readonly (readonly [string, string])[] = [];
  /** Seconds since their arcs were bent for the places of their notes. */
  let tensionAge = 0;
  /** Arcs are bent for the places of one layout. */
  let curvedFor = state.layoutMode;
  const ends = [
    graph.onChange(rebuild),
    eventBus.on('visuals:spatial-edges', ({ on }) => {
      isSpatial = spatial && on;
      allLinks.forget();
      drawHovered();
    }),
  ];

  return {
    rebuildEdges,
    removeEdges,
    rebuildTensionEdges,
    /** The note under the pointer, or the chosen one, is another now. */
    updateHover(): void {
      const id = state.hoverId === state.selectedId ? null : state.hoverId;
      if (id !== hoveredId) {
        hoveredId = id;
        drawHovered();
      }
      const region = regionNumber(state.hoverId) ?? regionNumber(state.selectedId);
      if (region === undefined) return;
      if (tree.uRegion!.value !== region) tree.uRegionLight!.value = 0;
      tree.uRegion!.value = region;
    },
    /** The colour of the threads, wherever they leave a hub. */
    setUserColor(color: string): void {
      if (!CSS.supports('color', color)) {
        console.warn('[edges] invalid color', color);
        return;
      }
      const dark = `oklch(from ${color} max(l, 0.6) c h)`;
      const light = `oklch(from ${color} min(l, 0.5) c h)`;
      inks.setNamed('thread', isThemeColor(color) ? null : { dark, light });
    },
    step,
    /** Of those that show all links at once. */
    drawnLinks: () => all.reduce((sum, { mesh }) => sum + mesh.userData.links, 0),
    /** How often links were written for the shaders. */
    uploads: () =>
      [graph.threads, ...batches].reduce((sum, { mesh }) => sum + mesh.userData.uploads, 0),
    destroy(): void {
      for (const end of ends) end();
      for (const links of batches) {
        scene.remove(links.mesh);
        links.dispose();
      }
    },
  };

  /** Once a frame: links fade in and out, tensions pulse. In seconds; `t` is null while nothing may move by itself. */
  function step(t: number | null, dt: number): void {
    const { layoutMode, layoutT, showAllLinks, selectedId, edgeOpacityMul = 1 } = state;
    if (layoutMode !== curvedFor) {
      curvedFor = layoutMode;
      allLinks.forget();
      rebuildTensionEdges();
    }
    const ease = (uniform: { value: number }, goal: number, rate: number) => {
      const way = goal - uniform.value;
      uniform.value += Math.sign(way) * Math.min(Math.abs(way), rate * dt);
    };
    tree.uStrength!.value = layoutT * edgeOpacityMul;
    const hasRegion = regionNumber(state.hoverId) ?? regionNumber(selectedId);
    ease(tree.uRegionLight as { value: number }, hasRegion === undefined ? 0 : 0.7, 5);
    ease(hovered.uniforms.uStrength as { value: number }, hoveredId === null ? 0 : 1, 6);
    ease(selected.uniforms.uStrength as { value: number }, selectedId === null ? 0 : 1, 2.2);
    const shown = showAllLinks ? Math.max(layoutT, 0.6) * edgeOpacityMul : 0;
    ease(allMaterial.uniforms.uStrength as { value: number }, shown, 3);
    if (showAllLinks) allLinks.step(dt);
    tensionAge += dt;
    if (tensionPairs.length > 0 && tensionAge > BEND_SECONDS) bendTensions();
    if (t !== null) tensions.uniforms.uStrength!.value = 0.7 + 0.3 * Math.sin(Math.PI * t);
    for (const { mesh, uniforms } of batches) {
      mesh.visible = mesh.userData.links > 0 && uniforms.uStrength!.value > 0.005;
    }
  }

  /** Notes have other numbers now. */
  function rebuild(): void {
    allLinks.forget();
    rebuildTensionEdges();
    drawHovered();
    if (state.selectedId !== null) rebuildEdges(state.selectedId);
  }

  function drawHovered(): void {
    if (hoveredId === null) return; // the links of the last one fade out
    hovered.uniforms.uStrength!.value = 0.2;
    const others = bestLinked(hoveredId, MOST_HOVERED);
    hovered.draw(others.flatMap((id) => arcBetween(hoveredId!, id, INK.arc, 1, [0.7, 0.35]) ?? []));
  }

  function rebuildEdges(id: string): void {
    removeEdges();
    const from = graph.rows.get(id);
    if (from === undefined) return;
    const neighbours = [...(graph.adjacency.get(id) ?? [])].filter((other) =>
      graph.rows.has(other),
    );
    state.edgeObjects = neighbours.map((dst): SelectionLink => ({ userData: { src: id, dst } }));
    selected.uniforms.uStrength!.value = 0;
    const others = bestLinked(id, MOST_SELECTED);
    // Where hundreds of links meet their light adds up: the note itself must be seen among them.
    const crowd = others.length / FEW_LINKS;
    const alpha = [0.35 / Math.max(1, crowd), 0.8 / Math.max(1, Math.sqrt(crowd))] as const;
    selected.draw([
      { ...TO_CORE, from, to: graph.coreRow },
      ...others.map(
        (other): Link => ({
          ...STRAIGHT,
          from,
          to: graph.rows.get(other)!,
          points: 2,
          ink: INK.link,
          width: 1.2,
          alpha,
          tone: [1, 1],
        }),
      ),
    ]);
  }

  function removeEdges(): void {
    state.edgeObjects = [];
  }

  function rebuildTensionEdges(): void {
    tensionPairs = readContradictionList().flatMap(({ a, b, resolved }) =>
      resolved ? [] : [[a, b] as const],
    );
    bendTensions();
  }

  function bendTensions(): void {
    tensionAge = 0;
    tensions.draw(
      tensionPairs.flatMap(([a, b]) => arcBetween(a, b, INK.tension, 1.6, [0.8, 0.8], CLEAR) ?? []),
    );
  }

  function arcBetween(
    a: string,
    b: string,
    ink: number,
    width: number,
    alpha: readonly [number, number],
    { step, most, isFading } = SMOOTH,
  ): Link | undefined {
    const { rows, meshes } = graph;
    const [from, to] = [rows.get(a), rows.get(b)];
    if (from === undefined || to === undefined) return undefined;
    const [start, end] = [a, b].map((id) => restingPlace(meshes.get(id)!, state).toArray());
    const length = distance(start!, end!);
    const fade = isSpatial && isFading ? lengthFade(length) : 1;
    const points = Math.max(3, Math.min(most, 2 + Math.round(length / step)));
    return {
      ...curveBetween(a, b, start!, end!),
      from,
      to,
      points,
      ink,
      width,
      alpha: [alpha[0] * fade, alpha[1] * fade],
      tone: [1, 1],
    };
  }

  function curveBetween(a: string, b: string, start: Vec3, end: Vec3): Curve {
    if (!isSpatial) return plainArc(start, end);
    const dirOf = (id: string) => graph.layout?.anchorOf.get(id)?.dir;
    return spatialArc(start, end, pairKey(a, b), [dirOf(a), dirOf(b)]);
  }

  function bestLinked(id: string, most: number): string[] {
    const links = (other: string) => graph.nodeById.get(other)?.connections ?? 0;
    const others = [...(graph.adjacency.get(id) ?? [])].filter((other) => graph.rows.has(other));
    return others.sort((a, b) => links(b) - links(a)).slice(0, most);
  }

  function regionNumber(id: string | null): number | undefined {
    const anchor = id === null ? undefined : graph.layout?.anchorOf.get(id);
    return anchor && graph.regionNumbers.get(anchor.key);
  }
}
