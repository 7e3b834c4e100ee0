// The relief of the heat terrain: coloured by height, with contour lines that drift slowly.

export const TERRAIN_VERTEX = `
  uniform sampler2D uHeat; uniform float uElevation; uniform vec3 uSelected;
  varying vec3 vWorld; varying vec2 vAt; varying float vLift;
  void main() {
    vAt = uv;
    vWorld = (modelMatrix * vec4(position, 1.0)).xyz;
    vec2 away = vWorld.xz - uSelected.xy;
    vWorld.y += texture2D(uHeat, uv).r * uElevation + uSelected.z * 42.0 * exp(-dot(away, away) / 4900.0);
    gl_Position = uClip * vec4(vWorld, 1.0);
  }`;

/**
 * Colour and contours read the heat differently. The ramp takes height to the power 0.72, which
 * lifts weak heat: 0.25 becomes about 0.37 and is almost yellow. Contours take the plain value, as
 * the heat part of the vertex lift does, so they lie at even steps of elevation. The normal comes
 * from screen derivatives of the displaced position, because the vertex stage passes none, and is
 * turned to face the camera whichever way the cross product points. The colour leaves multiplied
 * by alpha, so blending has to expect premultiplied colour.
 */
export const TERRAIN_FRAGMENT = `
  uniform sampler2D uHeat; uniform float uOpacity, uTime; uniform vec3 uSelected, uHovered;
  varying vec3 vWorld; varying vec2 vAt;

  vec3 ramp(float h) {
    vec3 colour = mix(vec3(0.06, 0.20, 0.55), vec3(0.08, 0.78, 0.42), smoothstep(0.0, 0.15, h));
    colour = mix(colour, vec3(1.00, 0.88, 0.08), smoothstep(0.15, 0.38, h));
    colour = mix(colour, vec3(1.00, 0.46, 0.06), smoothstep(0.38, 0.60, h));
    return mix(colour, vec3(1.00, 0.18, 0.06), smoothstep(0.60, 0.82, h));
  }
  float contour(float value, float width) {
    float f = fract(value);
    return smoothstep(width, 0.0, min(f, 1.0 - f));
  }
  void main() {
    float height = texture2D(uHeat, vAt).r, h = pow(height, 0.72);
    vec3 view = normalize(cameraPosition - vWorld);
    vec3 normal = normalize(cross(dFdx(vWorld), dFdy(vWorld)));
    normal *= sign(dot(normal, view));
    vec3 base = ramp(h);
    vec3 colour = base * (0.22 + 0.78 * max(0.0, dot(normal, normalize(vec3(0.55, 0.85, 0.9)))));
    float breath = 0.82 + 0.18 * sin(0.7 * uTime);
    colour = mix(colour, vec3(0.81, 0.85, 0.72), 0.22 * contour(10.0 * height - 0.08 * uTime, 0.04) * breath);
    colour = mix(colour, 1.3 * base + vec3(0.04, 0.04, 0.06), 0.26 * contour(4.0 * height, 0.022));

    float out_ = length(vAt - 0.5) * 1.414, sweep = mod(0.17 * uTime, 1.25) - 0.05;
    colour += vec3(0.38, 0.68, 1.05) * exp(-32.0 * abs(out_ - sweep)) * 0.38;
    colour += base * smoothstep(0.62, 0.98, h) * 0.48;
    colour += pow(1.0 - max(0.0, dot(normal, view)), 2.8) * vec3(0.22, 0.28, 0.45) * (0.30 + 0.55 * h);

    float near = uHovered.z * smoothstep(115.0, 6.0, distance(vWorld.xz, uHovered.xy)) * 0.18
      + uSelected.z * smoothstep(145.0, 8.0, distance(vWorld.xz, uSelected.xy)) * 0.24;
    colour = colour * (1.0 + near) + vec3(0.07, 0.06, 0.02) * near;
    float far = distance(cameraPosition, vWorld);
    colour = mix(colour, vec3(0.04, 0.06, 0.12), 0.10 * smoothstep(950.0, 1600.0, far));
    colour *= 0.76 + 0.24 * (1.0 - smoothstep(0.28, 0.70, out_));

    vec2 edge = smoothstep(0.0, 0.06, vAt) * smoothstep(0.0, 0.06, 1.0 - vAt);
    float alpha = uOpacity * edge.x * edge.y;
    gl_FragColor = vec4(clamp(colour, 0.0, 1.0) * alpha, alpha);
  }`;

/**
 * Lifts each grid vertex by the same heat times elevation as the relief, plus 0.6 so that the
 * lines do not fight with the surface for depth: heat 0.5 at elevation 100 gives 50.6. Heat goes
 * on as a varying, which spares the fragment stage a texture read.
 */
export const GRID_VERTEX = `
  uniform sampler2D uHeat; uniform float uElevation;
  varying vec2 vAt; varying float vHeat;
  void main() {
    vAt = uv;
    vHeat = texture2D(uHeat, uv).r;
    vec4 world = modelMatrix * vec4(position, 1.0);
    world.y += vHeat * uElevation + 0.6;
    gl_Position = uClip * world;
  }`;

/**
 * Hotter lines are warmer and denser: at full opacity and away from the border, alpha runs from
 * 0.175 at heat 0 to 0.35 at heat 1. The fade over the outer 6% of each side matches the relief's,
 * so both end together. Colour is premultiplied here too.
 */
export const GRID_FRAGMENT = `
  uniform float uOpacity; varying vec2 vAt; varying float vHeat;
  void main() {
    vec3 colour = mix(vec3(0.40, 0.58, 0.82), vec3(1.00, 0.82, 0.45), smoothstep(0.4, 0.9, vHeat));
    vec2 edge = smoothstep(0.0, 0.06, vAt) * smoothstep(0.0, 0.06, 1.0 - vAt);
    float alpha = (0.35 + 0.35 * vHeat) * edge.x * edge.y * uOpacity * 0.5;
    gl_FragColor = vec4(colour * alpha, alpha);
  }`;
