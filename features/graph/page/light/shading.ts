// The light of the universe: what every shader knows of the camera, the theme and the notes, and how
// things pale with distance, behind the core and beside a chosen note.

import {
  CustomBlending,
  DataTexture,
  DoubleSide,
  FloatType,
  Matrix4,
  OneFactor,
  OneMinusSrcAlphaFactor,
  RGBAFormat,
  ShaderMaterial,
  type ShaderMaterialParameters,
  type Texture,
  Vector2,
  Vector3,
} from 'three';

/** Tables for shaders are this many texels wide. */
const TABLE_WIDTH = 256;
/** The room that they take is a multiple of so many numbers. */
export const TABLE_ROOM = TABLE_WIDTH * 4;

export type Shading = ReturnType<typeof createShading>;

export function createShading(inks: Texture) {
  const uniforms = {
    uInks: { value: inks },
    /** Of each note its place and radius; its ink, opacity, shine and body. */
    uPlaces: { value: createTable(1) as Texture },
    uLooks: { value: createTable(1) as Texture },
    /** Centres around which notes turn their far side: the core first, then planets and moons. */
    uBodies: { value: createTable(1) as Texture },
    uEye: { value: new Vector3(0, 0, 1) },
    /** From the scene to the window. */
    uClip: { value: new Matrix4() },
    uSize: { value: new Vector2(1, 1) },
    uRatio: { value: 1 },
    /** Pixels that one unit takes at a distance of one unit. */
    uFocal: { value: 1 },
    /** 1 in the dark, where things shine; 0 on paper. */
    uGlow: { value: 1 },
    /** 1 while a note is chosen: all else steps back. */
    uRecede: { value: 0 },
    /** How much of a note is left on the far side. */
    uBack: { value: 0.2 },
    /** 1 in the planetary layout, where there is a far side. */
    uRound: { value: 0 },
    uAir: { value: 0.0005 },
    /** 0 while the heat terrain is shown. */
    uSky: { value: 1 },
  };
  return {
    uniforms,
    /** Light adds in the dark, ink covers on paper, by one blend: a theme changes no material. */
    material(
      vertexShader: string,
      fragmentShader: string,
      more: ShaderMaterialParameters = {},
    ): ShaderMaterial {
      return new ShaderMaterial({
        side: DoubleSide,
        transparent: true,
        depthTest: false,
        depthWrite: false,
        blending: CustomBlending,
        blendSrc: OneFactor,
        blendDst: OneMinusSrcAlphaFactor,
        ...more,
        uniforms: { ...uniforms, ...more.uniforms },
        vertexShader: COMMON + vertexShader,
        fragmentShader: COMMON + fragmentShader,
      });
    },
  };
}

/** Rows of four numbers that shaders read by their place; at least one row. `numbers` may hold them. */
export function createTable(rows: number, numbers?: Float32Array<ArrayBuffer>): DataTexture {
  const height = Math.max(1, Math.ceil(rows / TABLE_WIDTH));
  const room = TABLE_ROOM * height;
  const data = numbers?.subarray(0, room) ?? new Float32Array(room);
  const table = new DataTexture(data, TABLE_WIDTH, height, RGBAFormat, FloatType);
  table.needsUpdate = true;
  return table;
}

const COMMON = `
  uniform highp sampler2D uInks, uPlaces, uLooks, uBodies;
  uniform vec3 uEye;
  uniform mat4 uClip;
  uniform vec2 uSize;
  uniform float uRatio, uFocal, uGlow, uRecede, uBack, uRound, uAir, uSky;

  vec4 row(highp sampler2D table, float i) {
    int n = int(i + 0.5);
    return texelFetch(table, ivec2(n & ${TABLE_WIDTH - 1}, n / ${TABLE_WIDTH}), 0);
  }
  vec3 ink(float i) { return texelFetch(uInks, ivec2(int(i + 0.5), 0), 0).rgb; }

  // The far half of the sphere steps back, the core does not. Planets have a far half of their own.
  float facing(vec3 point, vec3 centre) {
    vec3 from = point - centre;
    float r = max(length(from), 1.0), near = dot(from / r, normalize(uEye - centre));
    float shown = uBack + (1.0 - uBack) * smoothstep(-0.35, 0.3, near);
    return mix(1.0, shown, uRound * smoothstep(190.0, 290.0, length(point)));
  }
  float air(float depth) { float d = depth * uAir; return exp(-d * d); }
  // Less than one step of a screen's colours: it breaks up the bands of a slow gradient.
  float grain(vec2 pixel) {
    return (fract(52.98 * fract(dot(pixel, vec2(0.0671, 0.00584)))) - 0.5) / 255.0;
  }
  vec4 lay(vec3 colour, float alpha) { return vec4(colour * alpha, alpha * (1.0 - uGlow)); }
`;
