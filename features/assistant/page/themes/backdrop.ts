// The ground behind the cells of a scene: a gradient with soft lights and fine dots.

import { cssRgba, parseHexColour, withAlpha } from './colour.ts';
import type { ColourMap } from './grading.ts';
import type { Backdrop } from './types.ts';

/** Sizes in pixels of the canvas. */
export interface CellLayout {
  cols: number;
  rows: number;
  cellWidth: number;
  cellHeight: number;
  /** Free space around a tile. */
  inset: number;
}

/**
 * Paints in layers, and the order matters: the ground fills the whole canvas first, the lights go
 * over it, and the dots come last so that no light veils them. Every colour passes through the
 * colour map as 'backdrop'.
 */
export function paintBackdrop(
  context: CanvasRenderingContext2D,
  layout: CellLayout,
  backdrop: Backdrop,
  colourMap: ColourMap,
): void {
  const width = layout.cols * layout.cellWidth;
  const height = layout.rows * layout.cellHeight;
  const colourOf = (hex: string) => colourMap(parseHexColour(hex), 'backdrop');

  // From top to bottom, or from the top left corner to the bottom right one when diagonal.
  const ground = context.createLinearGradient(0, 0, backdrop.diagonal ? width : 0, height);
  for (const [position, hex] of backdrop.stops) {
    ground.addColorStop(position, cssRgba(colourOf(hex)));
  }
  context.fillStyle = ground;
  context.fillRect(0, 0, width, height);

  // Places are shares of the canvas and the radius is a share of its longer side: on 800 by 400,
  // an r of 0.5 reaches 400 pixels.
  for (const { x, y, r, colour, a } of backdrop.glows) {
    const centre = [x * width, y * height] as const;
    const light = context.createRadialGradient(
      ...centre,
      0,
      ...centre,
      r * Math.max(width, height),
    );
    light.addColorStop(0, cssRgba(withAlpha(colourOf(colour), a)));
    // The same colour at no opacity, so that only the opacity falls off; transparent black here
    // would dirty the rim.
    light.addColorStop(1, cssRgba(withAlpha(colourOf(colour), 0)));
    context.fillStyle = light;
    context.fillRect(0, 0, width, height);
  }

  if (backdrop.dots) paintDots(context, layout, cssRgba(colourOf(backdrop.dots)));
}

/** One in every other cell, as on a chessboard. */
function paintDots(context: CanvasRenderingContext2D, layout: CellLayout, colour: string): void {
  const { cols, rows, cellWidth, cellHeight } = layout;
  // A cell 24 high gets a dot of 2 pixels, and one 4 high still gets 1.
  const side = Math.max(1, Math.round(cellHeight / 10));
  const left = Math.round((cellWidth - side) / 2);
  const top = Math.round((cellHeight - side) / 2);
  context.fillStyle = colour;
  for (let row = 0; row < rows; row++) {
    for (let col = row % 2; col < cols; col += 2) {
      context.fillRect(col * cellWidth + left, row * cellHeight + top, side, side);
    }
  }
}
