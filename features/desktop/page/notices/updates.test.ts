/*
 * Follows one update from its offer to the refusal, with a fake bridge and a real toast stack. The
 * bridge reports two ready versions during installation, of which only the first may become a
 * notice. The key press on that notice then asks for the restart, and each case of the table
 * answers it differently. The text under the resulting error is what tells the cases apart.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import { createToastStack } from '#base/ui/toasts.ts';
import type { UpdateInstallResult } from '#contract/channels/desktop.ts';
import { installUpdateToasts } from './updates.ts';

afterEach(() => {
  document.body.replaceChildren();
  globalThis.orvane = undefined;
});

// Each row holds a name, the answer to installUpdate and the start of the expected text. The fake
// app names no platform, so no-effect gets the wording for systems other than macOS.
test.each<[string, UpdateInstallResult | Error, string]>([
  ['nothing is ready', { ok: false, blocked: null, error: 'no-effect' }, 'The restart did not'],
  ['a window refused to close', { ok: true }, 'The restart did not'],
  [
    'a known reason',
    { ok: false, blocked: 'not-in-applications', error: null },
    'Orvane is not run',
  ],
  ['another reason', { ok: false, blocked: null, error: 'disk full' }, 'disk full'],
  ['no reason', { ok: false, blocked: null, error: null }, 'Orvane could not replace itself'],
  ['no answer', new Error('gone'), 'gone'],
])('a new version is offered once, and a refusal is told: %s', async (_case, answer, told) => {
  setLanguage('en');
  let fail = (_failure: { error: string }) => {};
  const installUpdate = vi.fn(async () => {
    if (answer instanceof Error) throw answer;
    // Here the request is accepted and the failure comes later through onUpdateFailed, so it is
    // told by that listener and not by the answer.
    if (answer.ok) queueMicrotask(() => fail({ error: 'no-effect' }));
    return answer;
  });
  globalThis.orvane = {
    app: {
      installUpdate,
      onUpdateFailed(listener) {
        fail = listener;
        return () => {};
      },
      onUpdateReady(listener) {
        // Called while the listener is still being registered, so the notice must already be there
        // when installUpdateToasts returns.
        listener({ version: '2.0.0' });
        listener({ version: '2.0.1' });
        return () => {};
      },
    },
  };
  installUpdateToasts(createToastStack());
  const notices = document.querySelectorAll<HTMLElement>('.nn-toast');
  expect(
    [...notices].map((notice) => notice.querySelector('.nn-toast-title')!.textContent),
  ).toEqual(['New version ready 2.0.0']);
  // Sent to the inner part with role button, which turns Space into a click on the notice.
  notices[0]!
    .querySelector('.nn-toast-act')!
    .dispatchEvent(new KeyboardEvent('keydown', { key: ' ', bubbles: true }));
  // The answer is asynchronous, so the error is polled for.
  await expect.poll(() => document.querySelector('.toast-sub')?.textContent).toContain(told);
  expect(installUpdate).toHaveBeenCalledOnce();
});
