// The heart of the universe: crystal boxes turned against each other, orbits with travelling sparks,
// and the light around them.

import {
  BoxGeometry,
  BufferAttribute,
  CircleGeometry,
  Group,
  Mesh,
  type Object3D,
  type Scene,
  type ShaderMaterial,
} from 'three';
import { isThemeColor } from '#base/common/default-visuals.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { onThemeChange, type Theme } from '#base/page/theme.ts';
import { type Inks, type Rgb, readColor } from '../light/inks.ts';
import {
  circlePoints,
  createRibbonMaterial,
  createRibbons,
  type Stroke,
} from '../light/ribbons.ts';
import type { Shading } from '../light/shading.ts';

/**
 * The group takes this scale at room 1, so the outermost box of edge 66 spans 115.5 units.
 */
const SCALE = 1.75;
/** In the free layout notes stand around the heart, where shells and orbits would hide them. */
const LEAST_SCALE = 0.7;

/** Edge, turn about y, x and z, alpha of the faces. The heart comes first. */
const SHELLS = [
  [22, 0.2, 0.3, 0.12, 0.62],
  [30, 0.45, 0.35, 0, 0.09],
  [34, -0.52, 0.28, 0.22, 0.08],
  [40, 0.63, -0.39, 0, 0.08],
  [46, 0.26, 0.45, 0.31, 0.06],
  [52, -0.35, 0, 0.39, 0.05],
  [58, 0.52, -0.26, 0, 0.04],
  [66, 0.39, 0.52, -0.29, 0.03],
] as const;

/** Radius, height and tilt. */
const ORBITS = [
  [62, -22, 0],
  [70, -14, 0.08],
  [78, -6, -0.05],
  [86, 2, 0],
  [94, 10, 0.1],
  [102, 18, -0.08],
] as const;

/** Seconds in which the shells come together when the page starts. */
const INTRO = 1.6;
/**
 * Seconds of one flare, a half sine that peaks after 0.3.
 */
const FLARE = 0.6;

type Part = 'heart' | 'glass' | 'edge' | 'orbit' | 'spark';

/** A token for each part, and how much brighter than the token it is. */
type Palette = Record<Part, readonly [token: string, brightness: number]>;

const PALETTES = {
  dark: {
    heart: ['--trysk-red', 1],
    glass: ['--trysk-raspberry', 1],
    edge: ['--trysk-red-soft', 1.25],
    orbit: ['--trysk-red', 1],
    spark: ['--trysk-red-soft', 1],
  },
  light: {
    heart: ['--trysk-violet', 1],
    glass: ['--trysk-violet', 1],
    edge: ['--trysk-violet', 0.5],
    orbit: ['--trysk-raspberry', 1],
    spark: ['--trysk-blue', 1],
  },
  terrain: {
    heart: ['--trysk-blue', 1],
    glass: ['--trysk-blue', 0.9],
    edge: ['--info', 1.2],
    orbit: ['--trysk-blue', 1],
    spark: ['--info', 1],
  },
} satisfies Record<string, Palette>;

/**
 * `dark` stands for all palettes here, because `Palette` demands the same five keys of each.
 */
const PARTS = Object.keys(PALETTES.dark) as Part[];

export function createTryskCore({
  scene,
  shading,
  inks,
}: {
  scene: Scene;
  shading: Shading;
  inks: Inks;
}) {
  const group = new Group();
  group.name = 'trysk-core';
  group.scale.setScalar(SCALE);
  // Each part keeps its number for good. The shaders of glass and halo have it written into their
  // text, so a new colour goes to the old number and no material is rebuilt.
  const numbers = Object.fromEntries(PARTS.map((part) => [part, inks.reserve()])) as Record<
    Part,
    number
  >;
  // Glass and halo both take this very object as their uniform. Change its `value`, never replace
  // it, or they stop following `update`.
  const pulse = { value: 1 };
  const lines = createRibbonMaterial(shading, 'both');
  const glass = glassMaterial(shading, numbers, pulse);
  const shells = SHELLS.map((_, i) => createShell(i, numbers.edge, glass, lines));
  const orbits = ORBITS.map((_, i) => createOrbit(i, numbers, lines));
  const halo = createHalo(shading, numbers, pulse);
  for (const object of [halo, ...orbits, ...shells]) group.add(object);
  scene.add(group);

  let theme: Theme = 'dark';
  let view = 'force';
  let userColor: string | null = null;
  // `blendColors` expects an entry for every part, so `mixColors` must have run before the first
  // `update`.
  const colors = new Map<Part, { now: number[]; target: Rgb }>();
  // A new theme shows at once, without a blend. The colours are put here because `blendColors`
  // sends only those that still differ from their target. `now` gets a copy, as blending writes
  // into it.
  const unsubscribe = onThemeChange((next) => {
    theme = next;
    mixColors();
    for (const [part, color] of colors) {
      color.now = [...color.target];
      inks.put(numbers[part], color.target);
    }
  });

  let last = 0;
  let age = 0;
  let nextFlare = 8;

  return {
    group,
    setVisible(visible: boolean): void {
      group.visible = visible;
    },
    /** 1 in the planetary layout, 0 in the free one. */
    setRoom(room: number): void {
      // Linear between the two scales: room 0.5 gives 0.7 + 1.05 * 0.5 = 1.225.
      group.scale.setScalar(LEAST_SCALE + (SCALE - LEAST_SCALE) * room);
    },
    /** The heat terrain has a core of its own colours; in the light theme all views share one. */
    setMode(name: string): void {
      // Every name but `terrain` counts as `force`, so a change among the others mixes nothing
      // anew.
      const next = name === 'terrain' ? name : 'force';
      if (next === view) return;
      view = next;
      mixColors();
    },
    /** The heart in a colour of the user's. */
    setUserColor(color: string): void {
      // The text ends up inside an `oklch(from …)` expression, so it has to be a colour by itself.
      // A refused one leaves the last choice in place.
      if (!CSS.supports('color', color)) {
        console.warn('[trysk-core] invalid color', color);
        return;
      }
      // With null the tokens of the palette apply again.
      userColor = isThemeColor(color) ? null : color;
      mixColors();
    },
    /** `t` in seconds; it may start over. */
    update(t: number): void {
      // When `t` starts over the difference is negative and counts as 0; after a pause of 3
      // seconds it counts as 0.05. So `age` is the sum of the steps shown, not the time of the
      // clock.
      const step = Math.min(0.05, Math.max(0, t - last));
      last = t;
      // Comes before the test for stillness, so that colours still reach their targets when
      // nothing turns.
      blendColors(step);
      if (prefersStillness()) {
        // The moving core starts its turn at 4 too, so stillness shows that first pose, with the
        // shells already together.
        turn(4, 1);
        return;
      }
      age += step;
      turn(age + 4, Math.min(1, age / INTRO));
      // Once a flare is over the next is set 9 to 15 seconds ahead. Until then the clamp below
      // holds the sine at 0. The first runs from age 8 to 8.6.
      if (age > nextFlare + FLARE) nextFlare = age + 9 + 6 * Math.random();
      const flare = Math.sin(Math.PI * Math.max(0, Math.min(1, (age - nextFlare) / FLARE)));
      // A slow breath of a tenth either way, and up to 0.45 more in a flare: between 0.9 and 1.55.
      pulse.value = 1 + 0.1 * Math.sin(1.3 * age) + 0.45 * flare;
    },
    dispose(): void {
      // First of all, so that no later theme change writes colours for a core that is gone.
      unsubscribe();
      scene.remove(group);
      group.traverse((object) => {
        if (object instanceof Mesh) object.geometry.dispose();
      });
      // The shells share `glass`, and shells and orbits share `lines`, so materials are freed once
      // here and not for each mesh.
      for (const material of [lines, glass, halo.material]) material.dispose();
    },
  };

  function mixColors(): void {
    const palette = PALETTES[theme === 'dark' && view === 'terrain' ? view : theme];
    for (const part of PARTS) {
      const [token, brightness] = palette[part];
      const own = userColor && ownColor(userColor, part);
      const [r, g, b] = readColor(own ?? token);
      const target: Rgb = [r * brightness, g * brightness, b * brightness];
      const color = colors.get(part);
      // A known part keeps the colour it shows and glides to the new target. A new one starts at
      // its target, in a copy, so that blending never alters the target itself.
      if (color) color.target = target;
      else colors.set(part, { now: [...target], target });
    }
  }

  /** As bright as the theme needs it, whatever the user took; edges stand out from the heart. */
  function ownColor(color: string, part: Part): string | null {
    if (part !== 'heart' && part !== 'edge') return null;
    // Lightness has a floor in the dark and a ceiling otherwise. For the heart, 0.3 rises to 0.62
    // in the dark while 0.8 stays; in the light 0.8 falls to 0.45. The brightness of the palette
    // is multiplied in afterwards.
    const [least, most] = part === 'heart' ? [0.62, 0.45] : [0.86, 0.3];
    return `oklch(from ${color} ${theme === 'dark' ? `max(l, ${least})` : `min(l, ${most})`} c h)`;
  }

  function blendColors(step: number): void {
    // After one second 5 % of the way is left, however many frames it took: two steps of 0.05 do
    // the same as one of 0.1.
    const share = 1 - 0.05 ** step;
    for (const part of PARTS) {
      const { now, target } = colors.get(part)!;
      let moved = 0;
      for (let i = 0; i < 3; i++) {
        const way = target[i]! - now[i]!;
        moved = Math.max(moved, Math.abs(way));
        // Very near the target it jumps there. Otherwise it would creep on for ever, and
        // `inks.put` would be called on every frame.
        now[i] = now[i]! + way * (Math.abs(way) < 0.004 ? 1 : share);
      }
      // `moved` was measured before the step, so the last jump is sent as well.
      if (moved > 0) inks.put(numbers[part], now as unknown as Rgb);
    }
  }

  function turn(t: number, arrived: number): void {
    // Falls from 1 to 0, fast at first: halfway through the intro only 0.03 is left, and the heart
    // is 7 units from its place instead of 220.
    const away = (1 - arrived) ** 5;
    for (let i = 0; i < shells.length; i++) {
      // The table holds the turn about y before that about x, while `rotation.set` wants x first.
      const [, y, x, z] = SHELLS[i]!;
      // Neighbours turn in opposite ways. About y they go round and round, about x and z they only
      // sway.
      const way = i % 2 ? -t : t;
      const shell = shells[i]!;
      shell.rotation.set(
        x + Math.sin(t * (0.06 + 0.008 * i)) * 0.18,
        y + way * (0.08 + 0.012 * i),
        z + Math.cos(t * (0.05 + 0.007 * i)) * 0.12,
      );
      const distance = away * (220 + 30 * i);
      // An eighth of a circle between shells, so the eight of them come in from all sides.
      const angle = (i * Math.PI) / 4 + 0.4;
      shell.position.set(
        Math.cos(angle) * distance,
        Math.sin(3 * angle) * distance * 0.3,
        Math.sin(angle) * distance,
      );
      // There are fewer orbits than shells, so the last two find none. In three's default order
      // the turn about y acts before the tilt about x: the ring stays in its tilted plane and the
      // sparks run along it.
      const orbit = orbits[i];
      if (orbit) orbit.rotation.y = way * (0.05 + 0.025 * i);
    }
  }
}

/**
 * Fixes the order of the layers: halo 2, orbits 3, glass 4, edges 5. Culling is off since the
 * halo's shader draws far outside the bounds of its geometry.
 */
function show<Kind extends Object3D>(object: Kind, order: number): Kind {
  object.renderOrder = order;
  object.frustumCulled = false;
  return object;
}

/** A box of glass with its edges. */
function createShell(i: number, ink: number, glass: ShaderMaterial, lines: ShaderMaterial): Group {
  const [edge, , , , alpha] = SHELLS[i]!;
  const box = new BoxGeometry(edge, edge, edge);
  // A box has 24 vertices, four for each face. Each carries whether it is the heart, and its
  // alpha, which lets all shells share one material.
  const skin = Array.from({ length: 24 }, () => [i === 0 ? 1 : 0, alpha]).flat();
  box.setAttribute('skin', new BufferAttribute(new Float32Array(skin), 2));
  const strokes: Stroke[] = [];
  const width = i === 0 ? 1.5 : 0.9;
  const strength = i === 0 ? 1 : 0.34 - 0.025 * i;
  // Bits 1, 2 and 4 choose the positive side in x, y and z: corner 5 is (+, -, +).
  const corner = (bits: number) => [1, 2, 4].map((bit) => (bits & bit ? edge / 2 : -edge / 2));
  for (let from = 0; from < 8; from++) {
    for (const bit of [1, 2, 4]) {
      // Going only from an unset bit to a set one yields each of the 12 edges once.
      if (from & bit) continue;
      const points = [...corner(from), ...corner(from | bit)];
      strokes.push({ points, ink, width, alpha: strength });
    }
  }
  return new Group().add(
    show(new Mesh(box, glass), 4),
    show(createRibbons(lines, strokes).mesh, 5),
  );
}

function createOrbit(i: number, { orbit, spark }: Record<Part, number>, lines: ShaderMaterial) {
  const [radius, y, tilt] = ORBITS[i]!;
  const arc = (segments: number, part?: readonly [number, number]) =>
    circlePoints([0, 0, 0], [1, 0, 0], [0, 0, 1], radius, segments, part);
  const strokes: Stroke[] = [{ points: arc(100), ink: orbit, width: 0.9, alpha: 0.62 - 0.07 * i }];
  // Two sparks, each half a radian long and fading in from nothing. They are fixed to the ring and
  // travel because `turn` rotates the whole mesh.
  for (const from of [i * 1.3, i * 1.3 + 2.6]) {
    const points = arc(12, [from, from + 0.5]);
    strokes.push({ points, ink: spark, width: 1.7, alpha: 0, alphaEnd: 1 });
  }
  const { mesh } = createRibbons(lines, strokes);
  mesh.position.y = y;
  mesh.rotation.x = tilt;
  return show(mesh, 3);
}

function glassMaterial(
  shading: Shading,
  { heart, glass }: Record<Part, number>,
  pulse: { value: number },
): ShaderMaterial {
  // Ink numbers must be whole: the `.0` after them makes a float literal of each. Faces brighten
  // toward their frame and where they are seen edge-on, from 0.4 in the middle of a face seen
  // straight on up to 1.5. The pulse reaches the heart alone, and only as far as `uGlow` lets it.
  return shading.material(
    `attribute vec2 skin; uniform float uPulse;
    flat varying vec3 vInk, vNormal; flat varying vec2 vSkin; varying vec3 vEye; varying vec2 vFace;
    void main() {
      vec4 eye = modelViewMatrix * vec4(position, 1.0);
      vec3 colour = mix(ink(${glass}.0), ink(${heart}.0) * mix(1.0, uPulse, uGlow), skin.x);
      vInk = mix(colour, colour * colour * 1.5, uGlow);
      vSkin = skin.y * (1.0 - 0.6 * uRecede) * vec2(1.0, 1.0 - 0.8 * uGlow);
      vNormal = normalize(normalMatrix * normal); vEye = eye.xyz; vFace = 2.0 * uv - 1.0;
      gl_Position = projectionMatrix * eye;
    }`,
    `flat varying vec3 vInk, vNormal; flat varying vec2 vSkin; varying vec3 vEye; varying vec2 vFace;
    void main() {
      float rim = 1.0 - abs(dot(vNormal, vEye)) * inversesqrt(dot(vEye, vEye));
      float frame = max(abs(vFace.x), abs(vFace.y)), square = frame * frame;
      float light = 0.4 + 0.6 * rim + 0.5 * square * square * frame;
      gl_FragColor = vec4(vInk * vSkin.x, vSkin.y) * light;
    }`,
    { uniforms: { uPulse: pulse } },
  );
}

function createHalo(
  shading: Shading,
  { heart, orbit }: Record<Part, number>,
  pulse: { value: number },
) {
  // Only the centre goes through the model matrix; the disc is added in eye space. So it always
  // faces the camera and keeps its 380 units whatever `setRoom` does. The four weights belong to
  // powers 2, 3, 9 and 14 of the nearness to the centre.
  const material = shading.material(
    `uniform float uPulse; varying vec2 vAt; flat varying vec3 vInk; flat varying vec4 vLight;
    void main() {
      vAt = position.xy;
      vec4 eye = modelViewMatrix * vec4(0.0, 0.0, 0.0, 1.0);
      eye.xy += vAt * 380.0;
      gl_Position = projectionMatrix * eye;
      vec3 colour = mix(ink(${heart}.0), ink(${orbit}.0), 0.3);
      vInk = mix(colour, colour * colour * 1.3, uGlow);
      // How steeply it falls: in the dark most of the light is near the core.
      vLight = mix(vec4(0.11, 0.15, 0.2, 0.0), vec4(0.0, 0.24, 0.0, 0.34) * uPulse, uGlow);
      vLight *= 1.0 - 0.6 * uRecede;
    }`,
    `varying vec2 vAt; flat varying vec3 vInk; flat varying vec4 vLight;
    void main() {
      float near = max(0.0, 1.0 - length(vAt));
      float n2 = near * near, n4 = n2 * n2, n8 = n4 * n4;
      gl_FragColor = lay(vInk, dot(vLight, vec4(n2, n2 * near, n8 * near, n8 * n4 * n2)));
      gl_FragColor.rgb += grain(gl_FragCoord.yx);
    }`,
    { uniforms: { uPulse: pulse } },
  );
  return show(new Mesh(new CircleGeometry(1, 48), material), 2);
}
