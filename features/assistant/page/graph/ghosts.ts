// What Kivo proposes, drawn in the universe until it is looked at no more: notes that are missing, around
// the one that was asked about, and links between notes. Nothing of it is in the vault.

import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Group,
  Line,
  LineDashedMaterial,
  Mesh,
  MeshBasicMaterial,
  type Scene,
  SphereGeometry,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { createFrameGate } from '#base/page/frame-gate.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { readColor } from '#features/graph/page/light/inks.ts';

const AFTER_THE_GRAPH = 10;
const SPREAD = new Vector3(160, 80, 160);
const DASH = 3;

/** Notes move, and what hangs on them follows: places are handed over as they are, not copied. */
export function createGhostOverlay(scene: Scene) {
  const group = new Group();
  group.name = 'kivo-ghosts';
  scene.add(group);
  let followers: ((clock: number) => void)[] = [];
  let clock = 0; // seconds
  let lastFrame: number | null = null;
  const frames = createFrameGate(
    (time) => {
      if (lastFrame !== null && !prefersStillness()) clock += (time - lastFrame) / 1000;
      lastFrame = time;
      for (const follow of followers) follow(clock);
    },
    {
      onWake() {
        lastFrame = null;
      },
    },
  );

  function add(part: Mesh | Line, follow: (clock: number) => void): void {
    part.renderOrder = AFTER_THE_GRAPH;
    group.add(part);
    followers.push(follow);
    follow(clock);
    if (!frames.isStarted()) frames.start();
  }

  function addLink(from: Vector3, to: Vector3, opacity = 0.6): void {
    if (from.distanceTo(to) < 1) return;
    const geometry = new BufferGeometry();
    const points = new BufferAttribute(new Float32Array(6), 3);
    const distances = new BufferAttribute(new Float32Array(2), 1);
    geometry.setAttribute('position', points).setAttribute('lineDistance', distances);
    const material = new LineDashedMaterial({
      ...lookOf('--trysk-red-soft', opacity),
      dashSize: DASH,
      gapSize: DASH,
    });
    const line = new Line(geometry, material);
    line.frustumCulled = false; // its ends move
    add(line, () => {
      points.setXYZ(0, ...from.toArray()).setXYZ(1, ...to.toArray());
      distances.setX(1, Math.max(3 * DASH, from.distanceTo(to))); // two dashes at least
      points.needsUpdate = distances.needsUpdate = true;
    });
  }

  function clear(): void {
    frames.stop();
    lastFrame = null;
    followers = [];
    for (const part of group.children as (Mesh<SphereGeometry, MeshBasicMaterial> | Line)[]) {
      part.geometry.dispose();
      (part.material as MeshBasicMaterial | LineDashedMaterial).dispose();
    }
    group.clear();
  }

  return {
    addLink,
    /** A missing note somewhere around a note. */
    addNode(anchor: Vector3): void {
      const offset = new Vector3().random().subScalar(0.5).multiply(SPREAD);
      const phase = Math.random() * 2 * Math.PI;
      const place = new Vector3().addVectors(anchor, offset);
      for (const [radius, opacity] of [
        [8, 0.35],
        [14, 0.08],
      ] as const) {
        const material = new MeshBasicMaterial(lookOf('--trysk-red', opacity));
        const sphere = new Mesh(new SphereGeometry(radius, 24, 16), material);
        add(sphere, (clock) => {
          sphere.position.copy(place.addVectors(anchor, offset));
          sphere.scale.setScalar(0.85 + 0.15 * Math.sin(2 * clock + phase));
        });
      }
      addLink(anchor, place, 0.45);
    },
    clear,
    dispose(): void {
      clear();
      frames.dispose();
      scene.remove(group);
    },
  };
}

/** The scene has no light, and its fog would swallow what is this faint. */
function lookOf(token: string, opacity: number) {
  const color = new Color().setRGB(...readColor(token), SRGBColorSpace);
  return { color, opacity, transparent: true, depthWrite: false, fog: false };
}
