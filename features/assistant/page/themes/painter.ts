// Shows a field of cells on a canvas, and touches only the cells that look different than before.

import { type CellLayout, paintBackdrop } from './backdrop.ts';
import { type CellFrame, type CellLook, type CellStyle, createCellLook } from './cell-look.ts';
import { alphaOf, cssRgba, TRANSPARENT, withAlphaByte } from './colour.ts';
import { createMemo } from './memo.ts';
import type { Backdrop } from './types.ts';

export type CreateCanvas = () => HTMLCanvasElement;

export interface PainterStyle extends CellStyle {
  /** Null: the page shows through. */
  backdrop: Backdrop | null;
  fontFamily: string;
}

/**
 * Needs `resize` and `restyle` before `draw` shows anything. Two flags keep the work small:
 * `isAllOld` asks for every cell again, `isGroundOld` also for a new backdrop. `invalidate` sets
 * only the first, so a canvas that was wiped gets the kept backdrop copied back.
 */
export function createCellPainter(context: CanvasRenderingContext2D, createCanvas: CreateCanvas) {
  let layout: CellLayout = { cols: 0, rows: 0, cellWidth: 1, cellHeight: 1, inset: 0 };
  let style: (PainterStyle & { look: CellLook }) | null = null;
  let ground: HTMLCanvasElement | null = null;
  let isGroundOld = true;
  let isAllOld = true;
  // What each cell showed last. The array holds unsigned 32-bit numbers, so a colour has to be
  // unsigned as well, or it would never equal its stored self and the cell would be drawn in every
  // frame.
  let colours = new Uint32Array(0);
  let characters: string[] = [];
  const sprites = createMemo<string, HTMLCanvasElement | null>();

  // Sprites have the cell size, font and ramp baked in, so a new layout or style makes all of them
  // useless.
  function makeOld(): void {
    sprites.clear();
    isGroundOld = true;
    isAllOld = true;
  }

  function renewGround(): void {
    const { backdrop, colourMap } = style!;
    isGroundOld = false;
    const canvas = backdrop && (ground ?? createCanvas());
    if (canvas) {
      // Setting the size also empties a canvas, so the reused one starts blank.
      canvas.width = layout.cols * layout.cellWidth;
      canvas.height = layout.rows * layout.cellHeight;
    }
    const surface = canvas?.getContext('2d');
    if (surface && backdrop) paintBackdrop(surface, layout, backdrop, colourMap);
    ground = surface ? canvas : null;
  }

  // The ground is renewed first because it is copied right after the clearing. Clearing takes the
  // whole canvas, including any margin the grid does not fill.
  function renewAll(): void {
    if (isGroundOld) renewGround();
    context.clearRect(0, 0, context.canvas.width, context.canvas.height);
    if (ground) context.drawImage(ground, 0, 0);
  }

  function clearCell(x: number, y: number): void {
    const { cellWidth: width, cellHeight: height } = layout;
    if (ground) context.drawImage(ground, x, y, width, height, x, y, width, height);
    else context.clearRect(x, y, width, height);
  }

  /** A cell with nothing but a character. */
  function drawSprite(character: string, colour: number): HTMLCanvasElement | null {
    const { ramp, fontFamily } = style!;
    const { cellWidth: width, cellHeight: height } = layout;
    const canvas = createCanvas();
    canvas.width = width;
    canvas.height = height;
    const surface = canvas.getContext('2d');
    if (!surface) return null;
    // A cell 20 pixels high gets 18px letters with a ramp, where the character is all there is,
    // and 12px without one, where it sits on a filled block.
    const font = ramp ? { weight: 700, size: 0.9 } : { weight: 600, size: 0.6 };
    surface.font = `${font.weight} ${Math.round(font.size * height)}px ${fontFamily}`;
    surface.textAlign = 'center';
    surface.textBaseline = 'middle';
    surface.fillStyle = cssRgba(colour);
    surface.fillText(character, width / 2, height * 0.53);
    return canvas;
  }

  function drawCell(cell: number, colour: number, character: string): void {
    const { cols, cellWidth, cellHeight, inset } = layout;
    // With 10 columns and cells of 8 by 16, cell 23 is column 3 of row 2 and starts at 24, 32.
    const x = (cell % cols) * cellWidth;
    const y = Math.floor(cell / cols) * cellHeight;
    // After `renewAll` the canvas already holds fresh ground. Otherwise the old look has to go
    // first, even for a transparent cell, which is why the next check comes later.
    if (!isAllOld) clearCell(x, y);
    if (colour === TRANSPARENT) return;
    if (!style!.ramp) {
      context.fillStyle = cssRgba(colour);
      context.fillRect(x + inset, y + inset, cellWidth - 2 * inset, cellHeight - 2 * inset);
    }
    if (character.trim() === '') return;
    const ink = style!.look.characterColour(colour, cell % cols);
    const opaque = withAlphaByte(ink, 255); // one sprite serves every stage of a fading colour
    const sprite = sprites.get(character + opaque, () => drawSprite(character, opaque));
    if (!sprite) return;
    context.globalAlpha = alphaOf(ink) / 255;
    context.drawImage(sprite, x, y);
    // Set back to 1, or the next block or piece of ground would be drawn see-through as well.
    context.globalAlpha = 1;
  }

  return {
    resize(newLayout: CellLayout): void {
      layout = newLayout;
      colours = new Uint32Array(layout.cols * layout.rows);
      characters = Array(colours.length).fill('');
      makeOld();
    },

    restyle(newStyle: PainterStyle): void {
      style = { ...newStyle, look: createCellLook(newStyle) };
      makeOld();
    },

    /** The next frame draws everything. */
    invalidate(): void {
      isAllOld = true;
    },

    /** Gives the number of cells drawn. */
    draw(frame: CellFrame): number {
      const { field, sweep } = frame;
      // Leaves before any state changes, so while field and layout disagree, a pending full redraw
      // stays pending.
      if (!style || field.cols !== layout.cols || field.rows !== layout.rows) return 0;
      const { look } = style;
      look.begin(frame);
      if (isAllOld) renewAll();

      let drawn = 0;
      for (let cell = 0; cell < colours.length; cell++) {
        const col = cell % layout.cols;
        const colour = look.colour(field.fill[cell]!, col, sweep);
        // A transparent cell counts as having no character, so changes nobody can see do not cause
        // a redraw.
        const character = colour === TRANSPARENT ? '' : look.character(frame, cell);
        if (!isAllOld && colour === colours[cell] && character === characters[cell]) continue;
        colours[cell] = colour;
        characters[cell] = character;
        drawCell(cell, colour, character);
        drawn++;
      }
      isAllOld = false;
      return drawn;
    },
  };
}
