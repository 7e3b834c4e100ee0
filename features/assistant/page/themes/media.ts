// A film or picture of the user's own as the source of a background: one pixel for each cell.

import type { MediaMime } from '../../common/theme-media.ts';
import { createFrames, type Frame } from './frames.ts';
import type { BackgroundSource } from './types.ts';

/**
 * Frames are read back from a small canvas into `luma` and `rgb`, and `sample` copies these into
 * the field. Reading pixels back is the slow part, so it happens only when the frame or the grid's
 * size has changed.
 */
export function createBlobMediaSource(
  bytes: Uint8Array<ArrayBuffer>,
  mime: MediaMime,
): BackgroundSource {
  const frames = createFrames(new Blob([bytes], { type: mime }));
  const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true });
  // NaN equals nothing, not even itself, so the first frame is always read.
  let sampled = { key: Number.NaN, cols: 0, rows: 0 };
  let luma = new Float32Array();
  let rgb = new Uint8Array();

  function read(frame: Frame, cols: number, rows: number, aspect: number): void {
    const pixels = readCells(context!, frame, cols, rows, aspect);
    if (luma.length !== cols * rows) {
      luma = new Float32Array(cols * rows);
      rgb = new Uint8Array(cols * rows * 3);
    }
    for (let cell = 0; cell < luma.length; cell++) {
      const [red, green, blue] = [pixels[cell * 4]!, pixels[cell * 4 + 1]!, pixels[cell * 4 + 2]!];
      // The Rec. 709 weights add up to 1, so white gives 1 and pure green about 0.72.
      luma[cell] = (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255;
      rgb[cell * 3] = red;
      rgb[cell * 3 + 1] = green;
      rgb[cell * 3 + 2] = blue;
    }
    sampled = { key: frame.key, cols, rows };
  }

  return {
    hasColour: true,
    get ready() {
      return frames.ready;
    },
    sample(time, field, drive) {
      const frame = frames.current(time);
      // Until there is a frame the field stays as it was.
      if (!frame || !context) return;
      const { cols, rows, aspect } = field;
      const isKnown = frame.key === sampled.key && cols === sampled.cols && rows === sampled.rows;
      if (!isKnown) read(frame, cols, rows, aspect);
      const gain = 0.7 + 0.3 * drive.energy;
      // The gain goes into the field and not into the stored cells, so it cannot build up over
      // frames that are sampled repeatedly. Energy 0 leaves 70 percent of the brightness, and the
      // colours below are not dimmed.
      for (let cell = 0; cell < luma.length; cell++) field.luma[cell] = luma[cell]! * gain;
      field.rgb?.set(rgb);
    },
    setPlaying: frames.setPlaying,
    dispose: frames.dispose,
  };
}

/** The middle of the picture, cut to the shape of the grid and scaled to a pixel a cell. */
function readCells(
  context: CanvasRenderingContext2D,
  { image, width, height }: Frame,
  cols: number,
  rows: number,
  aspect: number,
): Uint8ClampedArray {
  const { canvas } = context;
  if (canvas.width !== cols) canvas.width = cols;
  if (canvas.height !== rows) canvas.height = rows;
  // Width to height of the whole grid, with `aspect` as a cell's height to its width. For 80 by 20
  // cells of aspect 2 it is 2, so a picture of 1000 by 1000 is cut to 1000 by 500, starting 250
  // from the top.
  const target = cols / (rows * aspect);
  const cutWidth = Math.min(width, height * target);
  const cutHeight = Math.min(height, width / target);
  const [left, top] = [(width - cutWidth) / 2, (height - cutHeight) / 2];
  context.imageSmoothingQuality = 'medium';
  context.clearRect(0, 0, cols, rows); // else what is see-through shows the picture before
  context.drawImage(image, left, top, cutWidth, cutHeight, 0, 0, cols, rows);
  return context.getImageData(0, 0, cols, rows).data;
}
