import { expect, onTestFinished, test, vi } from 'vitest';
import '#base/ui/look/tokens.css';
import '#base/ui/look/components.css';
import { setLanguage } from '#base/page/i18n.ts';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import { LlmError } from '#features/models/page/client.ts';
import { createNoteImprovePanel } from './panel.ts';

const SOURCE = 'Le chat noir dort sur le toit.';

/** A panel whose model says what the test makes it say. */
function openPanel(apply = vi.fn((_text: string) => true)) {
  setLanguage('en');
  installOverlayFocusTracking();
  const runs: {
    say(text: string): void;
    end(error?: Error, code?: string): void;
    signal: AbortSignal;
  }[] = [];
  const sheet = document.createElement('div');
  document.body.append(sheet);
  const panel = createNoteImprovePanel({
    sheet,
    noteTitle: () => null,
    lang: () => 'fr',
    apply,
    stream: (_request, { onChunk, signal }) =>
      new Promise((resolve, reject) => {
        const end = (error?: Error, code?: string) =>
          error ? reject(error) : resolve(code ? { code } : {});
        runs.push({ say: onChunk, end, signal });
      }),
  });
  onTestFinished(() => {
    panel.destroy();
    sheet.remove();
  });
  panel.open({ text: SOURCE, scope: 'selection' });
  const find = (selector: string) => panel.el.querySelector<HTMLButtonElement>(selector)!;
  const status = () => find('.zi-status').textContent!.trim();
  return { panel, runs, find, status, apply };
}

test('a proposal shows as changes, and only accepting it writes', async () => {
  const { runs, find, status, apply, panel } = openPanel();
  find('[data-intent="clarify"]').click();
  expect(find('.zi-accept').disabled).toBe(true);
  runs[0]!.say('"Le chien noir dort sur le ');
  runs[0]!.say('toit."');
  runs[0]!.end();
  await vi.waitFor(() => expect(status()).toBe('1 words removed, 1 added'), { timeout: 20_000 });
  expect(find('.zi-del').textContent).toBe('chat');
  expect(find('.zi-ins').textContent).toBe('chien');
  expect(apply).not.toHaveBeenCalled();
  find('.zi-accept').click();
  expect(apply).toHaveBeenCalledWith('Le chien noir dort sur le toit.');
  expect(panel.isOpen()).toBe(false);
});

test('a run that was stopped or replaced changes nothing any more', async () => {
  const { runs, find, status } = openPanel();
  find('[data-intent="fix"]').click();
  runs[0]!.say('Un début');
  find('.zi-stop').click();
  await vi.waitFor(() => expect(status()).toMatch(/^Model stopped/), { timeout: 20_000 });
  expect(runs[0]!.signal.aborted).toBe(true);
  runs[0]!.say(' de trop');
  expect(find('.zi-accept').disabled).toBe(false);
  find('.zi-retry').click();
  runs[0]!.end();
  expect(status()).toBe('The model is rewriting…');
  runs[1]!.say('x'.repeat(16_001));
  expect(status()).toMatch(/^The answer is too long/);
  expect(find('.zi-accept').disabled).toBe(true);
});

test('half an answer is shown, and cannot be accepted', async () => {
  const { runs, find, status } = openPanel();
  find('[data-intent="clarify"]').click();
  runs[0]!.say('Le chien noir');
  runs[0]!.end(undefined, 'truncated');
  await vi.waitFor(() => expect(status()).toMatch(/^Le modèle s’est arrêté à sa limite/));
  await vi.waitFor(() => expect(find('.zi-diff').textContent).toContain('chien'));
  expect(find('.zi-accept').disabled).toBe(true);
});

test('a model that fails says why, and a passage that moved is left alone', async () => {
  const { runs, find, status } = openPanel(vi.fn(() => false));
  find('[data-intent="shorten"]').click();
  runs[0]!.end(new LlmError({ code: 'rate_limited', error: 'slow down' }));
  await vi.waitFor(() => expect(status()).toMatch(/^Trop de demandes .*\(slow down\)$/), {
    timeout: 20_000,
  });
  find('.zi-retry').click();
  runs[1]!.say('Court.');
  runs[1]!.end();
  await vi.waitFor(() => expect(find('.zi-accept').disabled).toBe(false), { timeout: 20_000 });
  find('.zi-accept').click();
  expect(status()).toMatch(/^The document changed/);
});

test('Escape closes the panel alone', () => {
  const { panel, find } = openPanel();
  const behind = vi.fn();
  window.addEventListener('keydown', behind);
  onTestFinished(() => window.removeEventListener('keydown', behind));
  const press = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
  find('textarea').dispatchEvent(press);
  expect([panel.isOpen(), behind.mock.calls.length]).toEqual([false, 0]);
});
