// Every colour of the universe in one small texture: shaders know an ink by its number, and a change
// of theme or accent repaints this texture and nothing else.

import { DataTexture, RGBAFormat } from 'three';
import { onThemeChange, type Theme } from '#base/page/theme.ts';

/** A token such as `--info`, or any CSS colour, in each theme. */
export interface Ink {
  dark: string;
  /** As in the dark when missing. */
  light?: string;
}

export type Rgb = readonly [red: number, green: number, blue: number];

const NAMED_INKS = {
  /** Notes of no domain. */
  grey: { dark: '--info', light: '--txt-3' },
  /** The instrument around the core. */
  steel: { dark: '--scene-line' },
  /** Links, where they leave the hub. */
  thread: { dark: '--trysk-red' },
  /** Links of the note under the pointer. */
  arc: { dark: '--trysk-amber' },
  /** The chosen note. */
  lit: { dark: '--accent-ink' },
  /** Links of the chosen note. */
  link: { dark: '--accent-ink', light: '--txt-1' },
  tension: { dark: '--danger' },
  gold: { dark: '--warn' },
} satisfies Record<string, Ink>;

export type NamedInk = keyof typeof NAMED_INKS;

const MOST_INKS = 1024;
const NAMES = Object.keys(NAMED_INKS) as NamedInk[];

/** The numbers of the named inks. */
export const INK = Object.fromEntries(NAMES.map((name, i) => [name, i])) as Record<
  NamedInk,
  number
>;

export type Inks = ReturnType<typeof createInks>;

export function createInks() {
  const pixels = new Uint8Array(MOST_INKS * 4);
  const texture = new DataTexture(pixels, MOST_INKS, 1, RGBAFormat);
  const inks: (Ink | null)[] = NAMES.map((name) => NAMED_INKS[name]);
  const numbers = new Map<string, number>();
  let theme: Theme = 'dark';

  const unsubscribe = onThemeChange((next) => {
    theme = next;
    repaint();
  });
  // The accent is written on the root element when the user changes it, among much else.
  const accentOf = () => document.documentElement.style.getPropertyValue('--accent');
  let accent = accentOf();
  const observer = new MutationObserver(() => {
    if (accent === accentOf()) return;
    accent = accentOf();
    repaint();
  });
  observer.observe(document.documentElement, { attributeFilter: ['style'] });

  return {
    texture,
    /** The number of an ink; inks beyond the last place share it. */
    numberOf(ink: Ink): number {
      const key = `${ink.dark} ${ink.light}`;
      const known = numbers.get(key);
      if (known !== undefined) return known;
      const number = Math.min(inks.length, MOST_INKS - 1);
      inks[number] = ink;
      numbers.set(key, number);
      paint(number);
      return number;
    },
    /** Another colour for a named ink; null gives its own one back. */
    setNamed(name: NamedInk, ink: Ink | null): void {
      inks[INK[name]] = ink ?? NAMED_INKS[name];
      paint(INK[name]);
    },
    /** A place for a colour that its owner puts there by itself, again after each change of theme. */
    reserve(): number {
      inks.push(null);
      return inks.length - 1;
    },
    put(number: number, rgb: Rgb): void {
      for (let i = 0; i < 3; i++) pixels[number * 4 + i] = Math.min(255, 255 * rgb[i]!);
      texture.needsUpdate = true;
    },
    destroy(): void {
      unsubscribe();
      observer.disconnect();
      texture.dispose();
    },
  };

  function repaint(): void {
    for (let number = 0; number < inks.length; number++) paint(number);
  }

  function paint(number: number): void {
    const ink = inks[number];
    if (!ink) return;
    const rgb = readColor(theme === 'light' ? (ink.light ?? ink.dark) : ink.dark);
    rgb.forEach((value, i) => {
      pixels[number * 4 + i] = Math.round(value * 255);
    });
    texture.needsUpdate = true;
  }
}

let swatch: OffscreenCanvasRenderingContext2D | null = null;

/** The red, green and blue of a token or CSS colour, 0 to 1, as the page shows it now. */
export function readColor(color: string): Rgb {
  swatch ??= new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
  if (!swatch) return [0.5, 0.5, 0.5];
  swatch.fillStyle = color.startsWith('--')
    ? getComputedStyle(document.body).getPropertyValue(color).trim()
    : color;
  swatch.fillRect(0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0] = swatch.getImageData(0, 0, 1, 1).data;
  return [red / 255, green / 255, blue / 255];
}
