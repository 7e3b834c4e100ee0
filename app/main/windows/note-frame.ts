// A document of its own origin for the scripts of a user's page. It takes the page from the window that
// frames it and writes it into itself: its policy stays, so nothing that runs there reaches anyone.

import { NOTE_FRAME_URL } from '#base/common/note-frame.ts';
import type { Shell } from '#shell/types.ts';
import { MEDIA_SCHEME } from '#vault/main/media-scheme.ts';

const POLICY = [
  'sandbox allow-scripts',
  "default-src 'none'",
  "script-src 'unsafe-inline'",
  "style-src 'unsafe-inline'",
  // The page's own pictures and recordings. Players need a web address: the scheme's second one.
  `img-src data: ${MEDIA_SCHEME}:`,
  `media-src data: ${MEDIA_SCHEME}: https://${MEDIA_SCHEME}.invalid`,
  "form-action 'none'",
  "base-uri 'none'",
].join('; ');

const DOCUMENT = `<!doctype html><meta charset="utf-8"><script>
addEventListener('message', ({ source, data }) => {
  if (source !== parent) return;
  document.open();
  document.write(data);
  document.close();
}, { once: true });
</script>`;

export function serveNoteFrame(shell: Shell): void {
  shell.serve(new URL(NOTE_FRAME_URL).origin, ({ method, url, kind }) =>
    method === 'GET' && url === NOTE_FRAME_URL && kind === 'Document'
      ? {
          status: 200,
          headers: { 'Content-Type': 'text/html', 'Content-Security-Policy': POLICY },
          body: DOCUMENT,
        }
      : { status: 404 },
  );
}

/** The policy of a page that may frame this document, and no other. */
export function allowNoteFrame(policy: string): string {
  return policy.replace("frame-src 'none'", `frame-src ${NOTE_FRAME_URL}`);
}
