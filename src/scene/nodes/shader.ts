// A note on the screen: a sphere lit from above, and around the well linked ones a shine.

import { INK } from '../inks.ts';

export const NOTE_VERTEX = `
  uniform float uChosen;
  varying vec3 vInk;
  varying vec4 vForm; // alpha, half side of the square in radii, softness, shine
  void main() {
    float number = float(gl_VertexID);
    vec4 place = row(uPlaces, number), look = row(uLooks, number); // ink, opacity, shine, body
    vec4 eye = viewMatrix * vec4(place.xyz, 1.0);
    bool chosen = abs(number - uChosen) < 0.5;
    float lit = uRecede * smoothstep(0.5, 0.9, look.y); // beside the chosen one: never hidden
    float seen = mix(facing(place.xyz, row(uBodies, look.w).xyz) * air(-eye.z), 1.0, lit);
    float least = 0.85 * uRatio, r = place.w * uFocal / max(-eye.z, 1.0);
    float faint = min(r / least, 1.0); // smaller than a pixel: paler, not flickering
    r = max(r / (1.0 + r / (13.0 * uRatio)), least); // grows slower than space: coming near makes room
    float shine = min(1.0, look.z) * uGlow * seen * look.y;
    float side = shine > 0.12 ? 4.5 : 1.0 + 1.0 / r;
    vInk = chosen ? ink(${INK.lit}.0) : ink(look.x);
    vForm = vec4(seen * faint * look.y, side, 0.75 / r, shine);
    gl_Position = place.w > 0.0 ? projectionMatrix * eye : vec4(2.0, 2.0, 2.0, 1.0);
    gl_PointSize = 2.0 * r * side;
  }`;

export const NOTE_FRAGMENT = `
  varying vec3 vInk; varying vec4 vForm;
  void main() {
    vec2 q = (gl_PointCoord - 0.5) * 2.0 * vForm.y;
    float r = length(q), disc = vForm.x * (1.0 - smoothstep(1.0 - vForm.z, 1.0 + vForm.z, r));
    vec3 normal = vec3(q.x, -q.y, sqrt(max(0.0, 1.0 - r * r)));
    float lamp = max(0.0, dot(normal, vec3(-0.36, 0.62, 0.7)));
    vec3 night = vInk * (0.62 + 0.5 * lamp) + 0.34 * pow(lamp, 6.0), day = vInk * (0.8 + 0.26 * lamp);
    float halo = vForm.y > 4.0 ? vForm.w * 0.3 * pow(max(0.0, 1.0 - r / 4.5), 3.0) : 0.0;
    gl_FragColor = vec4(mix(day, night, uGlow) * disc + vInk * halo, disc);
  }`;
