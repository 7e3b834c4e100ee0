// Colours as applications write them, such as "#05070d".

export interface Colour {
  r: number;
  g: number;
  b: number;
}

/** White for what is no such colour. */
export function parseColour(text = ''): Colour {
  const [, red = 'ff', green = 'ff', blue = 'ff'] =
    /^#([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i.exec(text) ?? [];
  const [r = 255, g = 255, b = 255] = [red, green, blue].map((part) => Number.parseInt(part, 16));
  return { r, g, b };
}

export function isDark({ r, g, b }: Colour): boolean {
  return r + g + b < 3 * 96;
}
