// The picture above the news of a version: bands of light that only this version has.

import { fnv1a32 } from '#base/common/fnv1a.ts';

const WIDTH = 600;
const HEIGHT = 168;
const BANDS = 5;
/**
 * How far a band's lower end is shifted to the left, in units of the viewBox.
 */
const SKEW = 64;
/**
 * Bands begin and end this far outside the picture, so their cut ends lie beyond its edges.
 */
const OVERSHOOT = 20;
const COLOURS = ['violet', 'raspberry', 'red', 'blue', 'amber', 'emerald'] as const;

/** The same version always gives the same markup. */
export function renderChangelogHero(version: string): string {
  const hash = fnv1a32(version);
  // Part of the ids of all gradients and filters, because url(#…) looks them up in the whole
  // document and pictures of two versions could otherwise take each other's.
  const id = hash.toString(36);
  const draw = createGenerator(hash);
  // Each band draws its place, width and opacity in this order, and the glow draws last. A draw
  // added, removed or moved changes the picture of existing versions.
  const bands = Array.from({ length: BANDS }, (_, band) => {
    const x = Math.round(draw() * WIDTH);
    // Between 40 and 130 wide; the opacity below lies between 0.32 and 0.68.
    const width = Math.round(40 + draw() * 90);
    const opacity = (0.32 + draw() * 0.36).toFixed(2);
    const [top, bottom] = [-OVERSHOOT, HEIGHT + OVERSHOOT];
    // With x 300 and width 100 the corners are 300,-20 400,-20 336,188 and 236,188. The join
    // further down turns each inner pair into "x,y", the form that points expects.
    const points = [
      [x, top],
      [x + width, top],
      [x + width - SKEW, bottom],
      [x - SKEW, bottom],
    ];
    // Neighbours in the list, starting where the hash says. A remainder of 4 gives amber, emerald,
    // violet, raspberry and red, so five bands never share a colour as long as there are at least
    // five colours.
    const colour = COLOURS[(hash + band) % COLOURS.length];
    return `<polygon points="${points.join(' ')}" fill="var(--trysk-${colour})" opacity="${opacity}"/>`;
  });
  const glow = Math.round(draw() * WIDTH);
  const fill = `width="${WIDTH}" height="${HEIGHT}"`;
  return `
    <svg viewBox="0 0 ${WIDTH} ${HEIGHT}" preserveAspectRatio="xMidYMid slice" focusable="false">
      <defs>
        <linearGradient id="cph-bg-${id}" x1="0" y1="0" x2="1" y2="1">
          <stop stop-color="var(--trysk-violet)"/>
          <stop offset="1" stop-color="var(--trysk-raspberry)"/>
        </linearGradient>
        <radialGradient id="cph-glow-${id}">
          <stop stop-color="white" stop-opacity="0.3"/>
          <stop offset="1" stop-color="white" stop-opacity="0"/>
        </radialGradient>
        <linearGradient id="cph-fade-${id}" x1="0" y1="0" x2="0" y2="1">
          <stop offset="0.5" stop-color="black" stop-opacity="0"/>
          <stop offset="1" stop-color="black" stop-opacity="0.32"/>
        </linearGradient>
        <filter id="cph-blur-${id}" x="-30%" y="-60%" width="160%" height="220%">
          <feGaussianBlur stdDeviation="17"/>
        </filter>
      </defs>
      <rect ${fill} fill="url(#cph-bg-${id})"/>
      <g filter="url(#cph-blur-${id})">${bands.join('')}</g>
      <ellipse cx="${glow}" cy="54" rx="252" ry="168" fill="url(#cph-glow-${id})"/>
      <rect ${fill} fill="url(#cph-fade-${id})"/>
    </svg>`;
}

/** Numbers from 0 up to 1, always the same ones for a seed. */
function createGenerator(seed: number): () => number {
  let state = seed;
  return () => {
    // Math.imul keeps the low 32 bits exactly, which a plain product of this size would lose to
    // rounding. The shift makes the result unsigned, so the quotient stays from 0 to below 1. Seed
    // 0 first gives 1013904223, which is about 0.236, or 142 on a width of 600.
    state = (Math.imul(1664525, state) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}
