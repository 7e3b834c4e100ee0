// The relief of the heat terrain: a round plain with hills coloured by their height, its grid, and
// contour lines that drift slowly.

import { RELIEF_SIZE, TERRAIN_SIZE } from './model.ts';

/**
 * The height is added to the world's y, after `modelMatrix` has laid the flat mesh down.
 * `uSelected` holds the world's x and z in its first two parts and 1 or 0 in the third, so without
 * a chosen note its swell vanishes. With one the ground rises by 42 right under it and by about 15
 * at a distance of 70, where the exponent is -1. `uClip` is not declared here and must be supplied
 * around this text.
 */
export const TERRAIN_VERTEX = `
  uniform sampler2D uHeat; uniform float uElevation; uniform vec3 uSelected;
  varying vec3 vWorld; varying vec2 vAt;
  void main() {
    vAt = uv;
    vWorld = (modelMatrix * vec4(position, 1.0)).xyz;
    vec2 away = vWorld.xz - uSelected.xy;
    vWorld.y += texture2D(uHeat, uv).r * uElevation + uSelected.z * 42.0 * exp(-dot(away, away) / 4900.0);
    gl_Position = uClip * vec4(vWorld, 1.0);
  }`;

/**
 * Red in `uHeat` is the height, green and blue are the differences between the neighbours on both
 * sides. These lie two squares apart, hence the doubled square width in `groundNormal`; `toFixed`
 * keeps it a float literal even when it is whole. The blue part keeps its sign because the
 * texture's second axis runs towards negative z. Contours lie 0.1 of height apart and climb to the
 * next one in 12.5 units of `uTime`. `uGlow` blends from day at 0 to night at 1, and the colour
 * leaves multiplied by its alpha.
 */
export const TERRAIN_FRAGMENT = `
  uniform sampler2D uHeat; uniform float uElevation, uOpacity, uTime; uniform vec3 uSelected, uHovered;
  varying vec3 vWorld; varying vec2 vAt;

  vec3 ramp(float h) {
    vec3 colour = mix(vec3(0.06, 0.20, 0.55), vec3(0.08, 0.78, 0.42), smoothstep(0.0, 0.15, h));
    colour = mix(colour, vec3(1.00, 0.88, 0.08), smoothstep(0.15, 0.38, h));
    colour = mix(colour, vec3(1.00, 0.46, 0.06), smoothstep(0.38, 0.60, h));
    return mix(colour, vec3(1.00, 0.18, 0.06), smoothstep(0.60, 0.82, h));
  }
  // Which way the ground looks: smooth, however coarse its mesh is.
  vec3 groundNormal(vec2 rise) {
    return normalize(vec3(-rise.x * uElevation, ${((2 * TERRAIN_SIZE) / RELIEF_SIZE).toFixed(2)}, rise.y * uElevation));
  }
  // 1 on each whole number, as wide as a pixel; nothing where the lines would touch.
  float lines(float value) {
    float step_ = fwidth(value);
    return max(0.0, 1.0 - abs(fract(value - 0.5) - 0.5) / max(step_, 0.0001)) * smoothstep(0.5, 0.15, step_);
  }
  void main() {
    vec3 ground = texture2D(uHeat, vAt).rgb;
    float height = ground.r, h = pow(height, 0.72), hill = smoothstep(0.02, 0.2, h);
    vec3 normal = groundNormal(ground.gb);
    float light = 0.3 + 0.7 * max(0.0, dot(normal, normalize(vec3(0.55, 0.85, 0.9))));
    vec3 hue = ramp(h);
    // At night hills glow on a dark plain; by day they are washes on paper.
    vec3 night = mix(vec3(0.035, 0.048, 0.105), hue * light, hill) + hue * smoothstep(0.62, 0.98, h) * 0.4;
    vec3 day = mix(vec3(0.885, 0.89, 0.945), mix(vec3(0.95), hue, 0.78) * (0.55 + 0.5 * light), hill);
    float out_ = length(vAt - 0.5) * 2.0, sweep = mod(0.17 * uTime, 1.6) - 0.05;
    night += vec3(0.10, 0.16, 0.30) * exp(-26.0 * abs(out_ - sweep));

    float grid = 0.16 * max(lines(vAt.x * 44.0), lines(vAt.y * 44.0)) * (1.0 - 0.6 * hill);
    float contour = 0.42 * lines(10.0 * height - 0.08 * uTime) * smoothstep(0.01, 0.05, height);
    float drawn = max(grid, contour);
    vec3 colour = mix(mix(day, vec3(0.2, 0.2, 0.42), drawn), mix(night, vec3(0.72, 0.80, 1.0), drawn), uGlow);

    float near = uHovered.z * smoothstep(115.0, 6.0, distance(vWorld.xz, uHovered.xy)) * 0.18
      + uSelected.z * smoothstep(145.0, 8.0, distance(vWorld.xz, uSelected.xy)) * 0.3;
    colour += (vec3(0.30, 0.28, 0.42) * uGlow + hue * (1.0 - uGlow) * 0.2) * near;
    // The plain fades out; hills at its rim stay whole as long as they can.
    float alpha = uOpacity * smoothstep(1.0 + 0.08 * hill, 0.9 + 0.12 * hill, out_) * mix(0.86, 0.97, hill);
    gl_FragColor = vec4(clamp(colour, 0.0, 1.0) * alpha, alpha);
  }`;
