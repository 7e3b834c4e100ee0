// Where fetched pages are read: a thread that is ended when a page takes too long, as some are made to.

import { createQueue } from '#base/main/queue.ts';
import { createThread, type Thread, type ThreadModule } from '#base/main/thread.ts';

export const READABLE_PAGE: ThreadModule<typeof import('./readable-page.ts')> = new URL(
  './readable-page.ts',
  import.meta.url,
);
export const WEB_TEXT: ThreadModule<typeof import('./web-text.ts')> = new URL(
  './web-text.ts',
  import.meta.url,
);
export const SEARCH_RESULTS: ThreadModule<typeof import('./search-results.ts')> = new URL(
  './search-results.ts',
  import.meta.url,
);

export const DIGEST_FEED: ThreadModule<typeof import('./digest-feed.ts')> = new URL(
  './digest-feed.ts',
  import.meta.url,
);

const DEADLINE = 5000; // ms; an honest page of the largest size takes a tenth of it
const PATIENCE = 30_000; // ms without work

const thread = createThread({ patience: PATIENCE });
const inTurn = createQueue();

/** One page after the other, so that a hostile one ends no work but its own. */
export const inPageThread: Thread['ask'] = (module, task, args) =>
  inTurn(async () => {
    // On a busy machine the start takes seconds: they are not the page's.
    if (!thread.isRunning) await thread.ask(WEB_TEXT, 'plainPage', ['']);
    const deadline = setTimeout(thread.stop, DEADLINE);
    try {
      return await thread.ask(module, task, args);
    } finally {
      clearTimeout(deadline);
    }
  });
