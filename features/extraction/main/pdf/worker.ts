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
  } catch {
    // The reason may quote the document: it stays here.
    const error = PDF_TEXTS['pdf.error.unreadable'].fr;
    reply = { ok: false, error };
  }
  process.send?.(reply);
});
