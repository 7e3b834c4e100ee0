// Who closes the window on a full disk hears of what would be gone with it.

import { once } from 'node:events';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { systemEnd } from '#base/main/lifecycle/end.ts';
import { withDeadline } from '#base/main/with-deadline.ts';
import { textIn } from '#contract/texts/lookup.ts';
import type { Shell, ShellWindow } from '#shell/types.ts';
import { hasHomelessDrafts } from '#vault/main/drafts.ts';
import { settleRegistries } from '#vault/main/registry/index.ts';
import { START_TEXTS } from '../../texts/start.ts';

/** How long the notes themselves may take to find room, in ms. */
const LAST_WRITES = 1000;

/** `staysOpen`: the window only hides, and keeps what it has. */
export function askBeforeLoss(shell: Shell, window: ShellWindow, staysOpen: () => boolean): void {
  window.onClose(async () => {
    if (staysOpen() || !(await isTextAtRisk()) || systemEnd.aborted) return true;
    const text = (key: keyof typeof START_TEXTS) => textIn(appConsentLang(), START_TEXTS, key);
    const asked = shell.showMessageBox(
      {
        kind: 'warning',
        title: 'Orvane',
        message: text('close.unsaved'),
        detail: text('close.unsavedDetail'),
        buttons: [text('close.anyway'), text('close.stay')],
      },
      window,
    );
    return (await Promise.race([asked, once(systemEnd, 'abort').then(() => 0)])) === 0;
  });
}

/** A page that closes sends its last words as a draft and to the note: either is enough. */
async function isTextAtRisk(): Promise<boolean> {
  if (!(await hasHomelessDrafts())) return false;
  await withDeadline(settleRegistries(), LAST_WRITES);
  await nextTurn(); // the draft of a note that was written goes right after
  return hasHomelessDrafts();
}
