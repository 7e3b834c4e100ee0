// A note on the screen: a sphere lit from above, and around the well linked ones a shine.

import { INK } from '../light/inks.ts';

export const NOTE_VERTEX = `
  uniform float uChosen, uLeast;
  flat varying vec3 vInk, vLit; // light from everywhere, from the lamp, and its glint
  flat varying vec4 vForm; // alpha, side of the square in radii, radius in pixels, shine
  void main() {
    float number = float(gl_VertexID);
    vec4 place = row(uPlaces, number), look = row(uLooks, number); // ink, opacity, shine, body
    vec4 eye = viewMatrix * vec4(place.xyz, 1.0);
    bool chosen = abs(number - uChosen) < 0.5;
    float lit = uRecede * smoothstep(0.5, 0.9, look.y); // beside the chosen one: never hidden
    float far = facing(place.xyz, row(uBodies, look.w).xyz) * air(-eye.z);
    float seen = mix(max(far, uLeast), 1.0, lit);
    float least = 0.85 * uRatio, r = place.w * uFocal / max(-eye.z, 1.0);
    float faint = min(r / least, 1.0); // smaller than a pixel: paler, not flickering
    r = max(r / (1.0 + r / (13.0 * uRatio)), least); // grows slower than space: coming near makes room
    float shine = min(1.0, look.z) * uGlow * seen * look.y;
    if (shine < 0.12) shine = 0.0;
    // The shine is cut off where it is less than one step of a screen's colours.
    float side = max(1.0 + 1.0 / r, 4.5 - 4.5 * pow(0.0065 / max(shine, 0.0065), 0.3333));
    vInk = chosen ? ink(${INK.lit}.0) : ink(look.x);
    vLit = mix(vec3(0.8, 0.26, 0.0), vec3(0.62, 0.5, 0.34), uGlow);
    vForm = vec4(seen * faint * look.y, 2.0 * side, r, 0.3 * shine);
    gl_Position = place.w > 0.0 ? projectionMatrix * eye : vec4(2.0, 2.0, 2.0, 1.0);
    gl_PointSize = 2.0 * r * side;
  }`;

export const NOTE_FRAGMENT = `
  flat varying vec3 vInk, vLit; flat varying vec4 vForm;
  void main() {
    vec2 q = (gl_PointCoord - 0.5) * vForm.y;
    float rr = dot(q, q), r = sqrt(rr), disc = vForm.x * clamp(0.5 + (1.0 - r) * vForm.z, 0.0, 1.0);
    float lamp = max(0.0, dot(vec3(q, sqrt(max(0.0, 1.0 - rr))), vec3(-0.36, -0.62, 0.7)));
    float glint = lamp * lamp * lamp, halo = max(0.0, 1.0 - r / 4.5);
    float shine = vForm.w * halo * halo * halo;
    float light = (vLit.x + vLit.y * lamp) * disc + shine;
    // The shine covers as much as it adds: in a crowd it comes to the colour itself, never to white.
    gl_FragColor = vec4(vInk * light + vLit.z * glint * glint * disc, max(disc, shine));
  }`;
