// Pillars of light over the warmest notes of the heat terrain; the ten warmest bear their names.

import { BufferAttribute, BufferGeometry, Mesh, Sphere, Vector3 } from 'three';
import type { GraphScene } from '../graph-scene.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';
import type { HeatModel } from './model.ts';
import { heatColor } from './ramp.ts';

export type Beacons = ReturnType<typeof createBeacons>;

const MOST_BEACONS = 25;
const MOST_LABELS = 10;
/** From further away than this nobody could read them. */
const MOST_DISTANCE = 1100;
const LABEL_GAP = { x: 152, y: 38 };
/** Room above the pillar for its marker, as a share of the height. */
const MARKER = 0.2;

/**
 * Update rebuilds pillars and labels after the heat or the set of notes has changed; render
 * changes only visibility, strength and label places, so it suits a call per frame.
 */
export function createBeacons(
  { scene, shading, camera, controls }: SceneSetup,
  graph: GraphScene,
  model: HeatModel,
  state: GraphViewState,
  layer: HTMLElement | null,
) {
  // This object goes into the material as the uniform uStrength and render writes only its value,
  // so it must not be swapped for another object.
  const strength = { value: 0 };
  const mesh = new Mesh(new BufferGeometry(), beamMaterial(shading, strength));
  // Culling is off because the geometry holds only the foot of each pillar; its width and height
  // arise in the shader.
  Object.assign(mesh, { name: 'heat-beacons', renderOrder: 7, frustumCulled: false });
  mesh.visible = false;
  scene.add(mesh);
  let labels: { element: HTMLElement; at: Vector3 }[] = [];
  let isHidden = true;
  // Scratch vector for placeLabels: projecting overwrites the vector, so the fixed point of a
  // label is copied here first.
  const spot = new Vector3();

  return {
    mesh,
    /** The warmest notes are others now. */
    update(): void {
      // This empties the whole layer, so nothing but these labels may live in it. With isHidden
      // true, hideLabels leaves the new labels alone until placeLabels has run.
      layer?.replaceChildren();
      labels = [];
      isHidden = true;
      const warmest = state.heatmapMode ? warmestNotes() : [];
      // Three does not free the GPU buffers of a geometry that is merely replaced.
      mesh.geometry.dispose();
      mesh.geometry = beamGeometry(warmest, model);
      // Without a layer the pillars still stand, only nameless.
      if (!layer) return;
      labels = warmest.slice(0, MOST_LABELS).map((note) => createLabel(note, layer));
    },
    render(blend: number): void {
      const isFar = camera.position.distanceTo(controls.target) > MOST_DISTANCE;
      // Pillars come before names: at a blend of 0.3 they show with strength 0.3 (intensity
      // unset), while names wait for 0.5.
      mesh.visible = state.heatmapMode && blend > 0.1 && !isFar;
      strength.value = blend * (state.beaconIntensity ?? 1);
      // Beside a chosen note it is its neighbours that have names.
      const isNamed = state.heatmapMode && state.selectedId === null && blend >= 0.5 && !isFar;
      if (isNamed) placeLabels();
      else hideLabels();
    },
    hideLabels,
  };

  // Hidden notes get no pillar. There is no least heat, so in a small graph even cold notes
  // qualify; equal heat keeps the order of graph.meshes.
  function warmestNotes(): NoteNode[] {
    return [...graph.meshes.values()]
      .filter(({ visible }) => visible)
      .map((note) => ({ note, heat: model.heatOf(note.userData.id) }))
      .sort((a, b) => b.heat - a.heat)
      .slice(0, MOST_BEACONS)
      .map(({ note }) => note);
  }

  function createLabel({ userData }: NoteNode, parent: HTMLElement) {
    const { id, node, forceHome, terrainY } = userData;
    const element = document.createElement('div');
    element.className = 'hm-beacon-lbl';
    element.textContent = node.title || id;
    parent.append(element);
    // The name belongs at the top of the marker: heat 0.5 gives a pillar of 97.5 and, with the
    // marker's share, a height of 117.
    const height = beamHeight(model.heatOf(id)) * (1 + MARKER);
    // The layout's y runs along the scene's negative z, here as in beamGeometry; both must agree
    // or names would drift off their pillars.
    return { element, at: new Vector3(forceHome.x, terrainY + height, -forceHome.y) };
  }

  function hideLabels(): void {
    // Render calls this on each frame without names; the flag spares the repeated style writes.
    if (isHidden) return;
    isHidden = true;
    for (const { element } of labels) element.style.opacity = '0';
  }

  /** The warmest first: where two would touch, the warmer one stays. */
  function placeLabels(): void {
    isHidden = false;
    const placed: [x: number, y: number][] = [];
    for (const { element, at } of labels) {
      spot.copy(at).project(camera);
      // From -1..1 to pixels, with y turned over because the page counts downwards: (0.5, 0.5) in
      // a window of 1000 by 800 becomes (750, 200).
      const [x, y] = [((spot.x + 1) / 2) * innerWidth, ((1 - spot.y) / 2) * innerHeight];
      // The margin up to 1.15 keeps a name whose point lies just past the edge.
      const isOut = spot.z > 1 || Math.abs(spot.x) > 1.15 || Math.abs(spot.y) > 1.15;
      // Both gaps must be too small for a clash: 100 px across and 30 px down is taken, 160 px
      // across is free at any height.
      const isTaken = placed.some(
        ([left, top]) => Math.abs(left - x) < LABEL_GAP.x && Math.abs(top - y) < LABEL_GAP.y,
      );
      element.style.opacity = isOut || isTaken ? '0' : '1';
      // A name that is not shown reserves no room, so a colder one may still use the spot.
      if (isOut || isTaken) continue;
      placed.push([x, y]);
      const place = `${Math.trunc(x)}px, ${Math.trunc(y)}px`;
      // The percentages refer to the label's own size: centred on the point, with its lower edge
      // 30% of its height above it.
      element.style.transform = `translate3d(${place}, 0) translate(-50%, -130%)`;
    }
  }
}

/**
 * Runs from 35 to 160 for heat 0 to 1; labels and geometry share it so that they match.
 */
function beamHeight(heat: number): number {
  return 35 + 125 * heat;
}

/** One upright square for each beacon, which the shader turns to the camera. */
function beamGeometry(notes: readonly NoteNode[], model: HeatModel): BufferGeometry {
  const positions: number[] = [];
  const corners: number[] = [];
  const colors: number[] = [];
  const index: number[] = [];
  notes.forEach(({ userData: { id, forceHome, terrainY } }, i) => {
    const heat = model.heatOf(id);
    for (const [x, y] of [
      [-1, 0],
      [1, 0],
      [-1, 1],
      [1, 1],
    ] as const) {
      // All four corners start at the foot of the pillar; the shader moves them apart using the
      // corner attribute.
      positions.push(forceHome.x, terrainY, -forceHome.y);
      corners.push(x, y * (1 + MARKER), beamHeight(heat));
      colors.push(...heatColor(heat).map((channel) => channel / 255));
    }
    // Two triangles over four vertices: the second beacon gets 4, 5, 6, 6, 5, 7.
    index.push(...[0, 1, 2, 2, 1, 3].map((corner) => i * 4 + corner));
  });
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('corner', new BufferAttribute(new Float32Array(corners), 3))
    .setAttribute('tint', new BufferAttribute(new Float32Array(colors), 3))
    .setIndex(index);
  // A sphere set by hand keeps three from computing one from the foot points, which would not
  // enclose the pillars.
  geometry.boundingSphere = new Sphere();
  return geometry;
}

/**
 * The square turns about the vertical axis only and reaches 6 units to either side. Up to height 1
 * it shows the beam, fading upwards; from 1 to 1 + MARKER it shows a marker that starts as a point
 * and widens towards the top.
 */
function beamMaterial(shading: SceneSetup['shading'], strength: { value: number }) {
  return shading.material(
    `attribute vec3 corner, tint; varying vec2 vAt; varying vec3 vTint;
    void main() {
      vec3 side = normalize(cross(vec3(0.0, 1.0, 0.0), cameraPosition - position));
      vec3 world = position + side * corner.x * 6.0 + vec3(0.0, corner.y * corner.z, 0.0);
      vAt = corner.xy;
      vTint = tint;
      gl_Position = uClip * vec4(world, 1.0);
    }`,
    `uniform float uStrength; varying vec2 vAt; varying vec3 vTint;
    void main() {
      float x = abs(vAt.x), above = (vAt.y - 1.0) / ${MARKER};
      float beam = (0.92 * smoothstep(0.18, 0.1, x) + 0.4 * smoothstep(0.5, 0.0, x) + 0.16 * smoothstep(1.0, 0.0, x))
        * (1.0 - smoothstep(0.1, 1.0, vAt.y));
      float marker = step(0.0, above) * smoothstep(0.05, 0.0, x - 0.6 * above);
      float alpha = (beam + 0.95 * marker) * uStrength;
      gl_FragColor = lay(mix(vTint, vec3(1.0), 0.35 * uGlow * smoothstep(0.18, 0.0, x)), min(alpha, 1.0 + uGlow));
    }`,
    { uniforms: { uStrength: strength } },
  );
}
