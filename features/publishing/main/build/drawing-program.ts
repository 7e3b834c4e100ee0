// Turns the drawings of a vault into pictures, in a process of its own: nobody vouches for what they ask for.

import { drawPicture } from './draw-svg.ts';
import { EXPORT_SCALE } from './rasterize.ts';

process.title = 'Orvane drawings';

process.on('message', (svg: string) => {
  let reply: DrawingReply = null;
  try {
    reply = drawPicture(svg, EXPORT_SCALE);
  } catch {
    // no drawing
  }
  process.send!(reply);
});
process.once('disconnect', () => process.exit());

export type DrawingReply = ReturnType<typeof drawPicture>;
