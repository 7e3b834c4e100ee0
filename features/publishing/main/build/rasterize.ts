// Turns drawings into pictures, in a thread of their own: the library stops for nothing, and nobody waits
// longer than the deadline.

import { createThread, type ThreadModule } from '#base/main/thread.ts';

/** Pixels for each unit of the drawing. */
export const EXPORT_SCALE = 2;

const DRAWING: ThreadModule<typeof import('./draw-svg.ts')> = new URL(
  './draw-svg.ts',
  import.meta.url,
);
const DEADLINE = 10_000; // ms; the costliest drawing that is let through takes a third of it
const PATIENCE = 1000; // ms without work

const thread = createThread({ patience: PATIENCE });

/** A PNG. Only for drawings that are known to be harmless, and one at a time. */
export async function rasterizeSvg(svg: string): Promise<Uint8Array> {
  const deadline = setTimeout(thread.stop, DEADLINE);
  try {
    return await thread.ask(DRAWING, 'drawSvg', [svg, EXPORT_SCALE]);
  } finally {
    clearTimeout(deadline);
  }
}
