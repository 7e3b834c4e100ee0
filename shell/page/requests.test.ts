import { open, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestShell, type TestShell } from '../testing.ts';
import { allowSchemes, parseRange } from './responses.ts';

let desk: TestShell;
beforeAll(async () => {
  desk = await startTestShell();
  desk.shell.serveScheme('test-media', ({ url }) => {
    const name = decodeURIComponent(new URL(url).pathname.slice(1));
    if (name === 'gone') return { status: 404 };
    const headers = { 'content-type': name.endsWith('.wav') ? 'audio/wav' : 'image/svg+xml' };
    return { status: 200, headers, body: { file: join(desk.dataFolder, name) } };
  });
});
afterAll(() => desk.end());

test('a long recording can be scrubbed', async () => {
  await writeFile(join(desk.dataFolder, 'son.wav'), silence(60));
  const window = await desk.open('<audio src="test-media://v/son.wav" preload="auto"></audio>');
  const time = await window.evaluate(`new Promise((resolve) => {
    const audio = document.querySelector('audio');
    audio.onerror = () => resolve(audio.error.message);
    audio.onseeked = () => resolve(audio.currentTime);
    audio.readyState ? (audio.currentTime = 50) : (audio.onloadedmetadata = () => (audio.currentTime = 50));
  })`);
  expect(time).toBe(50);
});

test('a picture shows by its own address, and its text can be fetched', async () => {
  const picture = '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="5"/>';
  await writeFile(join(desk.dataFolder, 'é a.svg'), picture);
  const window = await desk.open('<img src="test-media://v/%C3%A9%20a.svg">');
  expect(await window.evaluate('document.images[0].naturalWidth')).toBe(7);
  const address = 'test-media://v/%C3%A9%20a.svg';
  const scanner = await open(join(desk.dataFolder, 'é a.svg'), 0x10000000); // UV_FS_O_EXLOCK, which Windows alone knows
  setTimeout(() => void scanner.close(), 300);
  expect(await window.evaluate(`fetch('${address}').then((got) => got.text())`)).toBe(picture);
  expect(await window.evaluate(`fetch('test-media://v/gone').then((got) => got.status)`)).toBe(404);
});

test.each([
  ['the first bytes', 'bytes=0-9', { start: 0, end: 10 }],
  ['all from a place on', 'bytes=90-', { start: 90, end: 100 }],
  ['the last bytes', 'bytes=-5', { start: 95, end: 100 }],
  ['nothing behind the end', 'bytes=100-', undefined],
])('a range gives %s', (_case, range, piece) => {
  expect(parseRange(range, 100)).toEqual(piece);
});

test('a policy opens to the scheme for media and requests, never for scripts', () => {
  const policy =
    "default-src 'self'; script-src 'self'; img-src 'self' data:; media-src data:; connect-src 'self'";
  expect(allowSchemes({ 'Content-Security-Policy': policy }, ['a'])).toEqual({
    'Content-Security-Policy':
      "default-src 'self'; script-src 'self'; img-src 'self' data: a: https://a.invalid; media-src data:; " +
      "connect-src 'self' a: https://a.invalid",
  });
});

/** A recording of so many seconds, without a sound. */
function silence(seconds: number): Buffer {
  const rate = 44_100;
  const size = seconds * rate * 2;
  const file = Buffer.alloc(44 + size);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + size, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(size, 40);
  return file;
}
