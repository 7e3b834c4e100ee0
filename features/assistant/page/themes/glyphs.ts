// Which character of a charset shows a brightness: the first one, a space, is never drawn.

/** From 0 to 1, whatever comes in. */
export function applyContrast(brightness: number, contrast: number, invert: boolean): number {
  const value = (brightness - 0.5) * contrast + 0.5;
  return Math.min(1, Math.max(0, invert ? 1 - value : value));
}

/** 0 for an empty cell, else a place in a charset of `count` characters. */
export function glyphIndex(value: number, count: number): number {
  return count > 1 && value > 0 ? Math.min(count - 1, Math.floor(value * count)) : 0;
}
