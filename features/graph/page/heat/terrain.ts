// The ground of the heat terrain: the relief, its grid, the links over it and the rings above.

import {
  BufferAttribute,
  BufferGeometry,
  DataTexture,
  DataUtils,
  Group,
  HalfFloatType,
  LinearFilter,
  LineSegments,
  Mesh,
  RGBAFormat,
  Sphere,
  Vector3,
} from 'three';
import { nextTask } from '#base/page/next-task.ts';
import { strongestLinks } from '../edges/strongest.ts';
import type { GraphScene } from '../graph-scene.ts';
import { INK } from '../light/inks.ts';
import {
  circlePoints,
  createRibbonMaterial,
  createRibbons,
  type Stroke,
} from '../light/ribbons.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import type { SceneSetup } from '../setup.ts';
import { type HeatModel, RELIEF_SIZE, TERRAIN_ELEVATION, TERRAIN_SIZE } from './model.ts';
import { TERRAIN_FRAGMENT, TERRAIN_VERTEX } from './terrain-shader.ts';

export type HeatTerrain = ReturnType<typeof createHeatTerrain>;

/** Radius, dashes, share of a dash, height above the peaks, turn in radians a second. */
const RINGS = [
  [182, 32, 0.55, 45, 0.18],
  [281, 1, 0.999, 25, -0.08],
  [362, 8, 0.85, 60, 0.06],
  [461, 48, 0.5, 12, -0.04],
  [131, 16, 0.45, 85, 0.25],
  [542, 6, 0.7, 6, 0.025],
] as const;

const SEGMENTS = 128;
/** They cross the whole plain: each costs as much as a hundred notes. */
const MOST_LINKS = 2500;

export function createHeatTerrain(setup: SceneSetup, graph: GraphScene, model: HeatModel) {
  const group = new Group();
  group.name = 'heat-terrain';
  group.visible = false;
  setup.scene.add(group);
  const selected = new Vector3();
  const hovered = new Vector3();
  let chosen: NoteNode | null = null;
  let ground: ReturnType<typeof createGround> | undefined; // most people never come here
  let refreshedAt = 0;
  let isRaised = false; // but not drawn so yet
  let changes = 0;

  return {
    group,
    /** Notes were hidden, shown or moved: the relief follows. */
    refreshVisibility(): void {
      changes++;
      if (group.visible) refreshNow();
    },
    /** Raises the notes, and shows the terrain as soon as it is drawn. */
    async show(): Promise<void> {
      refreshNow();
      await nextTask();
      ground ??= createGround(setup, group, { uSelected: selected, uHovered: hovered });
      await nextTask();
      ground.drawLinks(graph);
      refreshNow();
      await setup.prepare();
      group.visible = true;
    },
    hide(): void {
      group.visible = false;
    },
    /** How a note looks here while none is chosen. */
    aim({ userData }: NoteNode): void {
      const heat = model.heatOf(userData.id);
      userData.targetEmissive = 0.2 + 0.55 * heat;
      userData.targetOpacity = 0.55 + 0.35 * heat;
      userData.targetScale = userData.baseSize * (0.32 + 0.45 * heat);
    },
    hover: (note: NoteNode | null) => mark(hovered, note),
    select(note: NoteNode | null): void {
      chosen = note;
    },
    /** `t` is null while nothing may move by itself. */
    update(blend: number, t: number | null): void {
      refresh();
      mark(selected, chosen?.visible ? chosen : null); // it may be hidden, or move
      ground?.update(blend, t);
    },
  };

  /** At most eight times a second. */
  function refresh(): void {
    if (performance.now() - refreshedAt >= 120) refreshNow();
  }

  function refreshNow(): void {
    refreshedAt = performance.now();
    isRaised = model.updateRelief(changes) || isRaised;
    if (!isRaised || !ground) return;
    ground.raise(model.relief);
    isRaised = false;
  }
}

function createGround(
  { shading }: SceneSetup,
  group: Group,
  marks: { uSelected: Vector3; uHovered: Vector3 },
) {
  /** Of each square its height, and how much it rises across and along. */
  const ground = new Uint16Array(RELIEF_SIZE * RELIEF_SIZE * 4);
  const texture = new DataTexture(ground, RELIEF_SIZE, RELIEF_SIZE, RGBAFormat, HalfFloatType);
  texture.minFilter = texture.magFilter = LinearFilter;
  const uniforms = {
    uHeat: { value: texture },
    uElevation: { value: TERRAIN_ELEVATION },
    uOpacity: { value: 0 },
    uTime: { value: 0 },
    /** Place on the ground, and whether there is one. */
    uSelected: { value: marks.uSelected },
    uHovered: { value: marks.uHovered },
  };
  const relief = new Mesh(
    createRoundPlain(),
    shading.material(TERRAIN_VERTEX, TERRAIN_FRAGMENT, { uniforms, depthTest: true }),
  );
  relief.rotation.x = -Math.PI / 2;
  Object.assign(relief, { renderOrder: -5, frustumCulled: false });
  relief.material.depthWrite = true;
  const links = createGroundLinks(shading);
  const lines = createRibbonMaterial(shading, 'terrain');
  const rings = RINGS.map(([radius, dashes, fill, height]) => {
    const { mesh } = createRibbons(lines, ringStrokes(radius, dashes, fill));
    mesh.position.y = TERRAIN_ELEVATION + height;
    mesh.renderOrder = 2;
    return mesh;
  });
  let linkOpacity = 0;
  group.add(relief, links, ...rings);

  return {
    raise(relief: Float32Array): void {
      for (let i = 0; i < relief.length; i++) {
        const rise = (step: number) => (relief[i + step] ?? 0) - (relief[i - step] ?? 0);
        ground[i * 4] = DataUtils.toHalfFloat(relief[i]!);
        ground[i * 4 + 1] = DataUtils.toHalfFloat(rise(1));
        ground[i * 4 + 2] = DataUtils.toHalfFloat(rise(RELIEF_SIZE));
      }
      texture.needsUpdate = true;
    },
    drawLinks(graph: GraphScene): void {
      const { rows } = graph;
      const edges = strongestLinks(graph, MOST_LINKS);
      const ends = edges.flatMap(({ source, target }) => {
        const [from, to] = [rows.get(source), rows.get(target)];
        return from === undefined || to === undefined ? [] : [from, to];
      });
      links.geometry.dispose();
      links.geometry = new BufferGeometry();
      links.geometry.setAttribute('end', new BufferAttribute(new Float32Array(ends), 1));
      links.geometry.setDrawRange(0, ends.length);
      links.geometry.boundingSphere = new Sphere();
      linkOpacity = Math.min(0.22, 4 / Math.sqrt(edges.length)); // together they make a haze
    },
    /** `t` is null while nothing moves by itself. */
    update(blend: number, t: number | null): void {
      uniforms.uOpacity.value = blend;
      links.material.uniforms.uOpacity!.value = linkOpacity * blend;
      if (t === null) return;
      uniforms.uTime.value = t;
      uniforms.uElevation.value = TERRAIN_ELEVATION * (1 + Math.sin(0.45 * t) * 0.03);
      for (const [i, ring] of rings.entries()) ring.rotation.y = t * RINGS[i]![4];
    },
  };
}

/** A grid of squares, without the corners of the whole, where nothing is drawn. */
function createRoundPlain(): BufferGeometry {
  const side = SEGMENTS + 1;
  const position = new Float32Array(side * side * 3);
  const uv = new Float32Array(side * side * 2);
  const corners: number[] = [];
  for (let corner = 0; corner < side * side; corner++) {
    const [column, row] = [corner % side, Math.floor(corner / side)];
    const [x, y] = [column / SEGMENTS - 0.5, row / SEGMENTS - 0.5];
    position[corner * 3] = x * TERRAIN_SIZE;
    position[corner * 3 + 1] = y * TERRAIN_SIZE;
    uv[corner * 2] = x + 0.5;
    uv[corner * 2 + 1] = y + 0.5;
    if (column === 0 || row === 0 || Math.hypot(x, y) > 0.56) continue;
    const [left, below] = [corner - 1, corner - side];
    corners.push(below - 1, below, left, left, below, corner);
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setIndex(corners);
}

/** Every link as a thin straight line between its notes, wherever they are. */
function createGroundLinks(shading: SceneSetup['shading']) {
  const material = shading.material(
    `attribute float end; uniform float uOpacity; varying float vSeen; flat varying vec4 vInk;
    void main() {
      vec4 place = row(uPlaces, end);
      vSeen = place.w > 0.0 ? 1.0 : 0.0;
      vInk = vec4(ink(${INK.grey}.0), 1.0) * uOpacity;
      gl_Position = uClip * vec4(place.xyz, 1.0);
    }`,
    `varying float vSeen; flat varying vec4 vInk;
    void main() { gl_FragColor = vSeen < 1.0 ? vec4(0.0) : vInk; }`,
    { uniforms: { uOpacity: { value: 0 } }, depthTest: true },
  );
  const mesh = new LineSegments(new BufferGeometry(), material);
  return Object.assign(mesh, { renderOrder: -3, frustumCulled: false });
}

function mark(place: Vector3, note: NoteNode | null): void {
  if (!note) place.z = 0;
  else place.set(note.userData.forceHome.x, -note.userData.forceHome.y, 1);
}

function ringStrokes(radius: number, dashes: number, fill: number): Stroke[] {
  const step = (2 * Math.PI) / dashes;
  return Array.from({ length: dashes }, (_, i) => ({
    points: circlePoints([0, 0, 0], [1, 0, 0], [0, 0, 1], radius, Math.ceil(150 / dashes) + 2, [
      i * step,
      (i + fill) * step,
    ]),
    ink: INK.grey,
    width: 1.4,
    alpha: 0.2,
  }));
}
