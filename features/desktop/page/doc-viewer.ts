// Shows the documents on Orvane itself that come with it.

import { currentLanguage } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createReadingLayer } from '#base/ui/reading-layer.ts';
import { guideFor } from '../common/guide.ts';

const APP_DOC_TITLES = { readme: 'README' } as const;

/**
 * Derived from the titles, so a new document needs an entry there before its id is accepted.
 */
export type AppDocId = keyof typeof APP_DOC_TITLES;
export type AppDocViewer = ReturnType<typeof createAppDocViewer>;

let viewer: AppDocViewer | undefined;

/** The page's one viewer. */
export function getAppDocViewer(): AppDocViewer {
  // Built at the first request and then kept, so that there is one layer with this id.
  viewer ??= createAppDocViewer();
  return viewer;
}

function createAppDocViewer() {
  const { open, close, show, isOpen } = createReadingLayer({
    id: 'app-doc-viewer',
    loading: 'settings.about.loading',
    error: 'docs.viewer.error',
  });
  return {
    open(id: AppDocId): void {
      // Calls the layer's `open` from above, not this method, and sets the title before the text
      // is there.
      open(APP_DOC_TITLES[id]);
      void show(async () => {
        const answer = await getOrvane()?.app?.readDoc?.(id);
        // A missing bridge, a missing `readDoc` and a refused answer all end as undefined.
        return answer?.ok ? guideFor(currentLanguage(), answer.content) : undefined;
      });
    },
    close,
    isOpen,
  };
}
