// The colours of the page for what is drawn on a canvas.

import type { BackgroundPalette } from './types.ts';

let parser: CanvasRenderingContext2D | null | undefined;

export function readBackgroundPalette(element: HTMLElement = document.body): BackgroundPalette {
  const style = getComputedStyle(element);
  const light = element.dataset.theme === 'light';
  const read = (name: string, fallback: string) =>
    cssColourToHex(style.getPropertyValue(name), fallback);
  return {
    mono: read('--txt-3', '#9c9ca9'),
    accent: read('--accent', '#6c6fd4'),
    light,
    page: read('--bg', '#f2f2f0'),
    text: read('--txt-1', light ? '#1c1c1e' : '#ececf0'),
  };
}

/** The fallback answers for what is no colour, and for one that is see-through. */
export function cssColourToHex(value: string, fallback: string): string {
  const colour = value.trim();
  if (/^#[\da-f]{3,8}$/i.test(colour)) return colour;
  if (!colour) return fallback;
  parser ??= document.createElement('canvas').getContext('2d');
  if (!parser) return fallback;
  parser.fillStyle = fallback;
  parser.fillStyle = colour; // an unknown one changes nothing
  const parsed = parser.fillStyle;
  return parsed.startsWith('#') ? parsed : fallback;
}

/** Tells of changes that may concern colours or motion: the theme, the accent, a class of the page. */
export function watchAppearance(onChange: () => void): () => void {
  const observer = new MutationObserver(onChange);
  observer.observe(document.body, { attributeFilter: ['data-theme', 'class'] });
  observer.observe(document.documentElement, { attributeFilter: ['style'] });
  return () => observer.disconnect();
}
