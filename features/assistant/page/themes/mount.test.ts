import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { setBackgroundRef } from './choice.ts';
import { mountChatBackground } from './mount.ts';
import { buildPresetTheme } from './theme.ts';

afterEach(() => {
  setBackgroundRef(null);
  globalThis.orvane = undefined;
});

/** Each has one picture in its own colour, which arrives when the test says so. */
async function savePictures(colours: Record<string, string>) {
  // Filled by `readMedia` when it begins to wait: an entry shows that loading has started, and
  // calling it lets that picture through.
  const arrivals: Record<string, () => void> = {};
  const theme = {
    ...buildPresetTheme('orb', 'Image'),
    source: { kind: 'media', file: 'media.png', mime: 'image/png' },
    style: 'glyphs',
    charset: ' █',
  };
  globalThis.orvane = {
    kivoThemes: {
      list: async () =>
        Object.keys(colours).map((id) => ({ id, themeJson: JSON.stringify(theme) })),
      async readMedia(id) {
        const canvas = new OffscreenCanvas(8, 8);
        const context = canvas.getContext('2d')!;
        context.fillStyle = colours[id]!;
        context.fillRect(0, 0, 8, 8);
        await new Promise<void>((resolve) => (arrivals[id] = resolve));
        return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
      },
    },
  };
  return arrivals;
}

function mount() {
  const host = document.createElement('div');
  document.body.append(host);
  const background = mountChatBackground(host);
  onTestFinished(() => {
    background.destroy();
    host.remove();
  });
  return { host, background };
}

test('the background that was chosen last shows, whichever is read first', async () => {
  const { host } = mount();
  const canvas = host.querySelector('canvas')!;
  canvas.style.cssText = 'display: block; width: 100px; height: 100px';
  const arrivals = await savePictures({ yellow: '#ffff00', cyan: '#00ffff' });
  setBackgroundRef({ kind: 'custom', id: 'yellow' });
  // Waits until the first read is really under way, so that the second choice overtakes it.
  await expect.poll(() => arrivals.yellow).toBeTruthy();
  setBackgroundRef({ kind: 'custom', id: 'cyan' });
  await expect.poll(() => arrivals.cyan).toBeTruthy();
  arrivals.cyan!();
  const colours = () => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    // Yellow has no blue and cyan has no red, so these two channels tell which picture is on the
    // canvas.
    const has = (channel: number) => data.some((value, at) => at % 4 === channel && value > 99);
    return { red: has(0), blue: has(2) };
  };
  await expect.poll(colours).toEqual({ red: false, blue: true });
  arrivals.yellow!();
  // Gives the late picture time to show up wrongly, since a check made at once would pass too
  // early.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(colours()).toEqual({ red: false, blue: true });

  // The store does not list this id, so the host must lose its class and the canvas its last
  // picture.
  setBackgroundRef({ kind: 'custom', id: 'gone' });
  await expect.poll(() => host.classList.contains('has-bg')).toBe(false);
  expect(colours()).toEqual({ red: false, blue: false });
});

test('a page that is read again after the research leaves the background at rest', async () => {
  // Comes before `mount`, so that timers started there are fake ones too.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  setBackgroundRef({ kind: 'preset', id: 'orb' });
  const { background } = mount();
  await vi.advanceTimersByTimeAsync(1000);
  expect(background.stats().running).toBe(true);
  // No work is under way, so this start of a fetch must not count as reading, for no later event
  // would end it.
  const page = { sourceId: 's-1', url: 'https://example.org/', researchId: 'r-1', at: 0 };
  eventBus.emit('crawler:event', { ...page, type: 'fetch_start' });
  await vi.advanceTimersByTimeAsync(25_000);
  expect(background.stats().frozen).toBe(true);
});
