// The process that reads one PDF and is ended as soon as it has answered.

import { PDF_TEXTS } from '../../texts/pdf.ts';
import { executePdfTask } from './read.ts';
import type { PdfReply, PdfTask } from './task.ts';

process.title = 'Orvane PDF';
process.once('disconnect', () => process.exit()); // nobody waits any more

process.once('message', async (task: PdfTask) => {
  let reply: PdfReply;
  try {
    reply = { ok: true, result: await executePdfTask(task) };
  } catch (error) {
    // The reason may quote the document: it stays here.
    const isLocked = error instanceof Error && error.name === 'PasswordException';
    const reason = isLocked ? 'pdf.error.locked' : 'pdf.error.unreadable';
    reply = { ok: false, error: PDF_TEXTS[reason].fr };
  }
  process.send?.(reply);
});
