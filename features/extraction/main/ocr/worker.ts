// The process that reads pictures, one after the other.

import { messageOf } from '#base/common/message-of.ts';
import { createOcrEngine, type OcrTask } from './engine.ts';
import type { OcrReply } from './service.ts';

process.title = 'Orvane OCR';
process.once('disconnect', () => process.exit()); // nobody waits any more

const engine = createOcrEngine();

process.on('message', async ({ id, task }: { id: number; task: OcrTask }) => {
  let reply: OcrReply;
  try {
    reply = { id, ok: true, result: await engine.run(task) };
  } catch (error) {
    reply = { id, ok: false, error: reasonOf(error) };
  }
  process.send?.(reply);
});

/** One line: the others would tell of places on this machine. */
function reasonOf(error: unknown): string {
  const message = messageOf(error);
  return message.split('\n', 1)[0]!.slice(0, 300);
}
