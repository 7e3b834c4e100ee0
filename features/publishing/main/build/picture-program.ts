// Makes the pictures of a site in a process of its own: decoding photos takes memory that a process gives
// back only when it ends.

import type { PictureReply, WantedPictures } from './picture-process.ts';
import { readPictures } from './pictures.ts';

process.title = 'Orvane pictures';

process.once('message', async ({ paths, files }: WantedPictures) => {
  const send = (reply: PictureReply) => process.send!(reply);
  try {
    for (const image of await readPictures(paths, files)) send({ image });
    send({ done: true });
  } catch (error) {
    send({ error: (error as Error).message });
  }
});
process.once('disconnect', () => process.exit());
