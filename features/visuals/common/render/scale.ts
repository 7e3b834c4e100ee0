// Round numbers for the axis of a chart.

import type { Language } from '#contract/texts/languages.ts';

export interface NiceScale {
  ticks: readonly number[];
  /** Of all ticks. */
  decimals: number;
  /** Where a value lies: 0 at the first tick, 1 at the last. */
  partOf(value: number): number;
}

/** More decimals than anyone reads: such ticks are written with a power of ten. */
const MOST_DECIMALS = 12;

/** Four or five steps that hold both numbers. */
export function niceScale(a: number, b: number): NiceScale {
  let [lo, hi] = [Math.min(a, b), Math.max(a, b)];
  const size = Math.max(Math.abs(lo), Math.abs(hi));
  if (hi - lo <= Math.max(1e-300, 1e-12 * size)) {
    const around = Math.max(1, 1e-6 * size); // of a large number, 1 is nothing
    lo -= around;
    hi += around;
  }
  const step = niceStep(hi / 4 - lo / 4);
  const first = Math.floor(lo / step + 1e-9);
  const count = Math.ceil(hi / step - 1e-9) - first;
  return {
    ticks: Array.from({ length: count + 1 }, (_, i) =>
      Number(((first + i) * step).toPrecision(15)),
    ),
    decimals: Math.max(0, -Math.floor(Math.log10(step) + 1e-9)),
    partOf: (value) => (value / step - first) / count,
  };
}

function niceStep(rough: number): number {
  const power = Math.floor(Math.log10(rough));
  const part = rough / 10 ** power;
  const round = part < 1.5 ? 1 : part < 3 ? 2 : part < 7 ? 5 : 10;
  return Number(`${round}e${power}`);
}

export function formatTick(tick: number, decimals: number, lang: Language): string {
  const size = Math.abs(tick);
  const digits = decimals > MOST_DECIMALS ? String(size) : size.toFixed(decimals);
  const text = lang === 'en' ? digits : digits.replace('.', ',');
  return tick < 0 && /[1-9]/.test(digits) ? `−${text}` : text;
}
