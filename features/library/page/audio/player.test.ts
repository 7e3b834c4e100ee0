import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { readStoredJson } from '#base/page/storage/index.ts';
import { createAudioPlayer, formatPlaybackTime } from './player.ts';

afterEach(() => {
  globalThis.orvane = undefined;
  localStorage.clear();
  document.body.replaceChildren();
});

/** Silence, in eight thousand bytes a second. */
function recording(seconds: number): string {
  const length = seconds * 8000;
  const bytes = new DataView(new ArrayBuffer(44 + length));
  const say = (at: number, text: string) => {
    for (const [offset, letter] of [...text].entries()) {
      bytes.setUint8(at + offset, letter.charCodeAt(0));
    }
  };
  say(0, 'RIFF');
  bytes.setUint32(4, 36 + length, true);
  say(8, 'WAVEfmt ');
  bytes.setUint32(16, 16, true);
  bytes.setUint16(20, 1, true);
  bytes.setUint16(22, 1, true);
  bytes.setUint32(24, 8000, true);
  bytes.setUint32(28, 8000, true);
  bytes.setUint16(32, 1, true);
  bytes.setUint16(34, 8, true);
  say(36, 'data');
  bytes.setUint32(40, length, true);
  return URL.createObjectURL(new Blob([bytes], { type: 'audio/wav' }));
}

test('a recording goes on where it was left; keys are those of the player only when nobody types', async () => {
  const urls: Record<string, string> = { 'a.wav': recording(60), 'b.wav': recording(30) };
  const fileURL = async (path: string) => urls[path] ?? null;
  globalThis.orvane = { app: { fileURL } } as unknown as typeof globalThis.orvane;
  const player = createAudioPlayer();
  const time = () => document.querySelector('.ap-time')!.textContent;
  await player.open('a.wav');
  await expect.poll(time).toBe('0:00 / 1:00');
  await userEvent.keyboard('{ArrowRight}');
  await expect.poll(time).toBe('0:15 / 1:00');
  document.body.insertAdjacentHTML('beforeend', '<textarea></textarea>');
  document.querySelector('textarea')!.focus();
  await userEvent.keyboard('{ArrowRight} ');
  expect(time()).toBe('0:15 / 1:00');

  await player.open('b.wav');
  await expect.poll(time).toBe('0:00 / 0:30');
  expect(readStoredJson('AUDIO_POSITIONS', {})).toEqual({ 'a.wav': 15 });
  await player.open('a.wav');
  await expect.poll(time).toBe('0:15 / 1:00');
  const playButton = document.querySelector('.ap-play')!;
  const waiting = playButton.innerHTML;
  // The window that shows the file has the focus.
  document.body.insertAdjacentHTML(
    'beforeend',
    '<div class="fpv-modal" role="dialog" tabindex="-1"></div>',
  );
  document.querySelector<HTMLElement>('.fpv-modal')!.focus();
  await userEvent.keyboard(' ');
  await vi.waitFor(() => expect(playButton.innerHTML).not.toBe(waiting));
  await userEvent.keyboard(' ');
  await vi.waitFor(() => expect(playButton.innerHTML).toBe(waiting));
  await player.open('a.wav', { plays: true });
  await vi.waitFor(() => expect(playButton.innerHTML).not.toBe(waiting));
  await player.open('gone.wav');
  expect(document.querySelector('.ap-title')!.textContent).toContain('Fichier introuvable');
  player.close();
});

test('times are written in minutes', () => {
  expect([75.9, -1, Number.NaN].map(formatPlaybackTime)).toEqual(['1:15', '0:00', '0:00']);
});
