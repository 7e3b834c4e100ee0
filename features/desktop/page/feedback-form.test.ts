/*
 * Drives the feedback form through its real markup, with the bridge to the main process replaced
 * by two mocks. A form is built and opened before each test, and opening starts a capture by
 * itself, so the tests differ in what they do while that capture is under way or after it. Results
 * show up later, hence the polling.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import type { FeedbackRequest, FeedbackScreenshot } from '#contract/channels/desktop.ts';
import { createFeedbackModal } from './feedback-form.ts';

const PICTURE: FeedbackScreenshot = { mimeType: 'image/png', base64: 'AAAA', width: 1, height: 1 };
/**
 * The unused parameter gives `send.mock.calls` its type.
 */
const send = vi.fn(async (_request: FeedbackRequest) => ({ ok: true }) as const);
const capture = vi.fn(async () => ({ ok: true, screenshot: PICTURE }) as const);
const root = () => document.querySelector<HTMLElement>('#feedback-modal')!;
const slot = <Kind extends HTMLElement>(name: string) =>
  root().querySelector<Kind>(`[data-slot="${name}"]`)!;
const sendButton = () => slot<HTMLButtonElement>('send');

let form: ReturnType<typeof createFeedbackModal>;
beforeEach(() => {
  setLanguage('en');
  vi.clearAllMocks();
  globalThis.orvane = { feedback: { captureScreenshot: capture, send } };
  form = createFeedbackModal();
  form.open();
});
afterEach(() => {
  form.close();
  // The form appends itself to the body; left there, `root()` would find the old one in the next
  // test.
  root().remove();
  globalThis.orvane = undefined;
});

test('what was written goes out with a picture of the window', async () => {
  // The box is ticked and its picture still missing, so sending has to wait.
  expect(sendButton().disabled).toBe(true);
  await expect.poll(() => sendButton().disabled).toBe(false);
  sendButton().click();
  expect(slot('status').textContent).toBe('Write a message first');
  slot<HTMLTextAreaElement>('message').value = '  It turns. ';
  root().querySelector<HTMLElement>('[data-type="idea"]')!.click();
  sendButton().click();
  await expect.poll(form.isOpen).toBe(false);
  // The message is trimmed, and an empty address leaves no `email` key at all.
  expect(send.mock.calls).toEqual([
    [{ message: 'It turns.', type: 'idea', screenshot: PICTURE, language: 'en', theme: 'dark' }],
  ]);
  expect(slot<HTMLTextAreaElement>('message').value).toBe('');
});

test('without the box no picture is taken, and nothing is lost when sending fails', async () => {
  // Unticking happens before the frames that a capture waits for have passed, so the mock is never
  // reached.
  slot('wanted').click();
  expect(sendButton().disabled).toBe(false);
  slot<HTMLTextAreaElement>('message').value = 'x';
  send.mockRejectedValueOnce(new Error('offline'));
  sendButton().click();
  await expect.poll(() => slot('status').textContent).toBe("Couldn't send — try again later");
  expect(capture).not.toHaveBeenCalled();
  expect(slot<HTMLTextAreaElement>('message').value).toBe('x');
  expect(form.isOpen()).toBe(true);
});

test('a picture that comes after the form was closed is nobody’s', async () => {
  const late = Promise.withResolvers<Awaited<ReturnType<typeof capture>>>();
  capture.mockReturnValueOnce(late.promise);
  // Waits until the picture has been asked for; closing earlier would test the check before the
  // call instead of the one after it.
  await expect.poll(() => capture.mock.calls.length).toBe(1);
  form.close();
  late.resolve({ ok: true, screenshot: PICTURE });
  await late.promise;
  expect(slot('preview').hidden).toBe(true);
  expect(root().className).toBe('tx-modal-root');
});

test('the picture waits until what led to the form has faded out', async () => {
  // The form from `beforeEach` is closed first, which ends its capture, so that the one counted
  // here starts with the bar in motion.
  form.close();
  capture.mockClear();
  const bar = document.createElement('p');
  onTestFinished(() => bar.remove());
  bar.style.transition = 'opacity 150ms linear';
  document.body.append(bar);
  // Reading the style makes the browser settle on 1; without that the change to 0 would start no
  // transition.
  expect(getComputedStyle(bar).opacity).toBe('1');
  bar.style.opacity = '0';
  let seen = '';
  capture.mockImplementationOnce(async () => {
    // A picture taken too early would see a value between 1 and 0.
    seen = getComputedStyle(bar).opacity;
    return { ok: true, screenshot: PICTURE };
  });
  form.open();
  await expect.poll(() => seen).toBe('0');
});
