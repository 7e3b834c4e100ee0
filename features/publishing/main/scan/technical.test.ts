import { expect, test } from 'vitest';
import { scanTechnical } from './technical.ts';

const kindsIn = (text: string, file = 'app.JS', forbidden?: string[]) =>
  scanTechnical(new Map([[file, text]]), forbidden).map(({ kind }) => kind);

test.each([
  ['"publish:prepare"', ['write-ipc']],
  ['"publish:preview" vault:write "vault:read"', []],
  ['a.llm.complete(x)', ['ai-call']],
  ['a.llm.completed .llm.complete', []],
  ['HTTPS://API.OPENAI.COM/', ['llm-endpoint']],
  [`ghp_${'a'.repeat(36)} AKIA${'A'.repeat(16)}`, ['secret']],
  ['new XMLHttpRequest; fetch(a, {method: "POST"})', ['network']],
  ['socket = new  WebSocket(a)', ['network']],
  ['class WebSocketLike {}; method: "GET"', []],
])('%s', (text, kinds) => expect(kindsIn(text)).toEqual(kinds));

test('a folder of this machine is found by its whole name', () => {
  const folders = ['', '/app', '/home/me'];
  expect(kindsIn('"/apple/x" "/home/me/a" "/home/me"', 'a.css', folders)).toEqual(['build-path']);
  expect(kindsIn('"/app/x"', 'a.css', folders)).toEqual(['build-path']);
  expect(kindsIn('"/app/x"', 'a.woff2', folders)).toEqual([]);
});

test('the text around a finding stops at the ends of the file', () => {
  const [finding] = scanTechnical(new Map([['a.js', `${'-'.repeat(10)}sendBeacon()`]]));
  expect(finding?.excerpt).toBe(`${'-'.repeat(10)}sendBeacon()`);
});
