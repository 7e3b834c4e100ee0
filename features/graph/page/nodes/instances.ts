// Draws all notes: each a point out of which the shader cuts a lit sphere, the farthest first. What
// shaders know of the notes stands in two tables; they are written anew when something changed.

import { BufferAttribute, BufferGeometry, type Camera, Points, Sphere } from 'three';
import { DEFAULT_NODE_COLOR } from '#vault/page/color-groups.ts';
import { INK, type Inks } from '../light/inks.ts';
import { createTable, type Shading } from '../light/shading.ts';
import { chosenInk } from './hues.ts';
import type { NoteNode } from './note-node.ts';
import { NOTE_FRAGMENT, NOTE_VERTEX } from './shader.ts';

/** Notes are sorted onto this many shelves by their distance. */
const SHELVES = 1024;
export function createNodeInstances(shading: Shading, inks: Inks) {
  const { uniforms } = shading;
  const material = shading.material(NOTE_VERTEX, NOTE_FRAGMENT, {
    uniforms: { uChosen: { value: -1 }, uLeast: { value: 0 } },
  });
  // Two parts, so that the core lies between the notes behind it and those in front.
  const behind = createPoints('node-instances', 1);
  const before = createPoints('node-instances-front', 6);

  let nodes: readonly NoteNode[] = [];
  let places = createTable(1);
  let looks = createTable(1);
  let order = new BufferAttribute(new Uint32Array(0), 1);
  let depths = new Uint16Array(0);
  let colors = new Int32Array(0);
  /** The ink of each note's region, and what of its light its links give. */
  let regionInks = new Float32Array(0);
  let lustre = new Float32Array(0);
  let grow = 1;
  let reach = 1;
  const shelves = new Uint32Array(SHELVES + 1);
  const stats = { uploads: 0, visible: 0 };

  return {
    parts: [behind, before],
    stats,
    /** The notes to draw, and fixed points that links may use as their ends, after them. */
    setNodes(next: readonly NoteNode[], anchors: ArrayLike<number> = []): void {
      nodes = next;
      const count = nodes.length;
      const rows = count + anchors.length / 3;
      for (const table of [places, looks]) table.dispose();
      places = createTable(rows);
      looks = createTable(rows);
      const points = places.image.data as Float32Array;
      for (let i = 0; i < anchors.length; i += 3) {
        const row = (count + i / 3) * 4;
        points.set([anchors[i]!, anchors[i + 1]!, anchors[i + 2]!, 1], row);
      }
      uniforms.uPlaces.value = places;
      uniforms.uLooks.value = looks;
      order = new BufferAttribute(new Uint32Array(count), 1);
      depths = new Uint16Array(count);
      colors = new Int32Array(count).fill(-1);
      regionInks = new Float32Array(count).fill(INK.grey);
      lustre = new Float32Array(count);
      // Few notes are large, many are small. The first ones are seen wherever they stand.
      grow = Math.max(0.68, Math.min(6, (1400 / Math.max(1, count)) ** 0.3)) * 0.74;
      material.uniforms.uLeast!.value = 0.75 * Math.max(0, 1 - count / 24);
      uniforms.uBack.value = count <= 120 ? 0.42 : 0.2;
      for (const { geometry } of [behind, before]) {
        geometry.dispose();
        geometry.setIndex(order);
        geometry.boundingSphere = new Sphere();
      }
    },
    /** The ink of a note that the user gave no colour, how much it shines, the body it lies on. */
    setLook(number: number, ink: number, shine: number, body: number): void {
      regionInks[number] = ink;
      lustre[number] = shine;
      looks.image.data![number * 4 + 3] = body;
      colors[number] = -1;
    },
    setChosen(number: number): void {
      material.uniforms.uChosen!.value = number;
    },
    /** On the heat terrain hills hide the notes behind them. */
    setDepthTest(on: boolean): void {
      material.depthTest = on;
    },
    /** Copies what changed, and sorts the notes for the camera. Call it before each frame. */
    sync(camera: Camera): void {
      copyPlaces();
      copyLooks();
      sort(camera);
    },
    dispose(): void {
      for (const thing of [places, looks, material, behind.geometry, before.geometry]) {
        thing.dispose();
      }
    },
  };

  function createPoints(name: string, renderOrder: number) {
    const points = new Points(new BufferGeometry(), material);
    const still = { frustumCulled: false, matrixAutoUpdate: false };
    return Object.assign(points, { name, renderOrder, ...still });
  }

  function copyPlaces(): void {
    const data = places.image.data as Float32Array;
    let changed = false;
    let visible = 0;
    let farthest = 1;
    for (let i = 0, row = 0; i < nodes.length; i++, row += 4) {
      const { position, scale, visible: isVisible } = nodes[i]!;
      const x = Math.fround(position.x);
      const y = Math.fround(position.y);
      const z = Math.fround(position.z);
      const radius = isVisible ? Math.fround(scale * grow) : 0;
      if (isVisible) visible++;
      farthest = Math.max(farthest, x * x + y * y + z * z);
      if (data[row] === x && data[row + 1] === y && data[row + 2] === z && data[row + 3] === radius)
        continue;
      data[row] = x;
      data[row + 1] = y;
      data[row + 2] = z;
      data[row + 3] = radius;
      changed = true;
    }
    stats.visible = visible;
    reach = Math.sqrt(farthest);
    if (!changed) return;
    places.needsUpdate = true;
    stats.uploads++;
  }

  function copyLooks(): void {
    const data = looks.image.data as Float32Array;
    let changed = false;
    for (let i = 0, row = 0; i < nodes.length; i++, row += 4) {
      const { material, userData } = nodes[i]!;
      const { color } = material;
      if (colors[i] !== color) {
        colors[i] = color;
        data[row] = color === DEFAULT_NODE_COLOR ? regionInks[i]! : inks.numberOf(chosenInk(color));
        changed = true;
      }
      const opacity = Math.fround(material.opacity);
      const light = material.emissiveIntensity;
      // What shines by its links shines with its own light; what is lit up shines besides.
      const shine = Math.fround(
        (lustre[i]! * light) / userData.baseEmissive +
          Math.max(0, light - userData.baseEmissive) * 4,
      );
      if (data[row + 1] === opacity && data[row + 2] === shine) continue;
      data[row + 1] = opacity;
      data[row + 2] = shine;
      changed = true;
    }
    if (changed) looks.needsUpdate = true;
  }

  /** By counting: no comparison, no allocation. */
  function sort({ matrixWorldInverse: { elements: e } }: Camera): void {
    const data = places.image.data as Float32Array;
    const index = order.array;
    const unit = (SHELVES / 2 - 1) / reach;
    const [ax, ay, az] = [e[2]! * unit, e[6]! * unit, e[10]! * unit];
    shelves.fill(0);
    for (let i = 0, row = 0; i < nodes.length; i++, row += 4) {
      const depth = data[row]! * ax + data[row + 1]! * ay + data[row + 2]! * az + SHELVES / 2;
      depths[i] = depth;
      shelves[depths[i]! + 1]!++;
    }
    for (let shelf = 1; shelf <= SHELVES; shelf++) shelves[shelf]! += shelves[shelf - 1]!;
    const middle = shelves[SHELVES / 2 + 1]!; // a note in the very middle shines out of the core
    for (let i = 0; i < nodes.length; i++) index[shelves[depths[i]!]!++] = i;
    order.needsUpdate = true;
    behind.geometry.setDrawRange(0, middle);
    before.geometry.setDrawRange(middle, nodes.length - middle);
  }
}
