import { expect, onTestFinished, test, vi } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { setLanguage } from '#base/page/i18n.ts';
import { openTestPanel } from '../test-panel.ts';

test('a site is told as it was made, and a refusal leaves the way open for the next try', async () => {
  setLanguage('en');
  const report = {
    published: [{ path: 'Work/A.md' }],
    privateLinksRemoved: 1,
    assetsCopied: 0,
    scan: { passed: true, findings: [] },
  };
  const preview = vi.fn(
    async (_request: object): Promise<object> => ({ report, url: 'http://127.0.0.1/' }),
  );
  const prepare = vi.fn(async () => ({ report, directory: '/data/publish-ready' }));
  const stats = async () => ({ exports: 2, lastExportAt: Date.UTC(2026, 4, 5, 12) });
  globalThis.orvane = { publish: { preview, prepare, stats } } as unknown as typeof orvane;
  const { tab, close } = await openTestPanel(defaultSettings());
  onTestFinished(close);
  const [show, write, reveal] = tab('publish').querySelectorAll('button');
  const told = () => tab('publish').querySelector('[role=status]')!.textContent;

  preview.mockRejectedValueOnce(new Error('Dossier publiable invalide'));
  tab('publish').querySelector('input')!.value = ' Work ';
  show!.click();
  await expect.poll(told).toContain('blocked: this folder stays private');
  expect(show!.disabled).toBe(false);
  show!.click();
  await expect.poll(told).toContain('• Work/A.md\nPreview opened in your browser.');
  expect(preview).toHaveBeenLastCalledWith({ folder: 'Work', lang: 'en' });
  expect(reveal!.checkVisibility()).toBe(false);
  preview.mockResolvedValueOnce({ report, url: 'http://127.0.0.1/x', noBrowser: true });
  show!.click();
  await expect.poll(told).toContain('waits for you at this address: http://127.0.0.1/x');

  tab('publish').querySelector('details')!.open = true;
  write!.click();
  await expect.poll(told).toContain('manual deployment: /data/publish-ready');
  expect(reveal!.checkVisibility()).toBe(true);
  expect(tab('publish').textContent).toContain('2 local exports');
});
