import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { launchBrowser } from './launch.ts';

test('the first window shows its page as it was written, under the name of the application, which may bring fonts', async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), 'shell-launch-'));
  const ownBrowsers = join(dataFolder, 'config');
  vi.stubEnv('XDG_CONFIG_HOME', ownBrowsers);
  const firstPage = '<p id="a" style="color: #010203">100 % "ready"? Été & <b>more</b>';
  const fonts = join(import.meta.dirname, '../../resources/fonts');
  const options = { name: 'Tea', dataFolder, unpackaged: false, firstPage, fonts };
  const browser = await launchBrowser(options);
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await browser.close();
    await rm(dataFolder, { recursive: true, force: true, maxRetries: 5 });
  });
  const { connection } = browser;
  const page = await vi.waitUntil(
    async () => {
      const { targetInfos } = await connection.send('Target.getTargets');
      return targetInfos.find(({ type, title }) => type === 'page' && title === 'Tea');
    },
    { timeout: 30_000 },
  );
  const { targetId } = page;
  const { sessionId } = await connection.send('Target.attachToTarget', { targetId, flatten: true });
  const expression = `[a.innerText, getComputedStyle(a).color]`;
  const read = { expression, returnByValue: true };
  const { result } = await connection.sendTo(sessionId, 'Runtime.evaluate', read);
  expect(result.value).toEqual(['100 % "ready"? Été & more', 'rgb(1, 2, 3)']);

  if (process.platform === 'linux') {
    const widths = `['serif', 'Geist, serif'].map((font) => {
      a.style.fontFamily = font;
      a.style.width = 'max-content';
      return a.getBoundingClientRect().width;
    })`;
    const measured = { expression: widths, returnByValue: true };
    const answer = await connection.sendTo(sessionId, 'Runtime.evaluate', measured);
    const [own, brought] = answer.result.value;
    expect(brought).not.toBe(own);
  }

  // What a crashed page had in memory would lie there, and may be sent to the browser's maker.
  const reports = await readdir(ownBrowsers, { recursive: true }).catch(() => []);
  expect(reports.filter((path) => path.endsWith('Crash Reports'))).toEqual([]);
});
