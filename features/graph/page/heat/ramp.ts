// From cold to hot: the colours of notes, beacons and relief in the heat terrain.

export type HeatColor = readonly [red: number, green: number, blue: number];

const HEAT_RAMP: readonly [at: number, color: HeatColor][] = [
  [0, [30, 80, 255]],
  [0.35, [0, 210, 80]],
  [0.65, [255, 220, 0]],
  [1, [255, 30, 0]],
];

/** Whole numbers from 0 to 255. */
export function heatColor(heat: number): HeatColor {
  const next = HEAT_RAMP.findIndex(([at]) => heat < at);
  if (next === -1) return HEAT_RAMP.at(-1)![1];
  if (next === 0) return HEAT_RAMP[0]![1];
  const [[from, cold], [to, hot]] = [HEAT_RAMP[next - 1]!, HEAT_RAMP[next]!];
  const share = (heat - from) / (to - from);
  const mix = (i: 0 | 1 | 2) => Math.trunc(cold[i] + (hot[i] - cold[i]) * share);
  return [mix(0), mix(1), mix(2)];
}
