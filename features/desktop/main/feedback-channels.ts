// Takes feedback to the maker: one request, when the user has pressed the button.

import { parseJson } from '#base/common/parse-json.ts';
import { isRecord, recordOf } from '#base/common/records.ts';
import { APP_VERSION } from '#base/main/application.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { getMainWindow } from '#base/main/ipc/main-window.ts';
import type { FeedbackAnswer } from '#contract/channels/desktop.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';
import { ULMAR_PROXY_URL } from '#features/models/main/hosted.ts';
import { readWhole } from '#features/models/main/http.ts';
import type { InvokeEvent, ShellWindow } from '#shell/types.ts';
import { encodeFeedbackScreenshot, validateFeedbackScreenshot } from './feedback-image.ts';

const SEND_TIMEOUT_MS = 12_000;
const MESSAGE_MAX = 4000;
const EMAIL_MAX = 200;
const FEEDBACK_TYPES = ['bug', 'idea', 'other'] as const;

export function registerFeedbackHandlers(base = ULMAR_PROXY_URL): void {
  handleTrusted('feedback:captureScreenshot', async (event) => {
    if (!isMainSender(event)) return { ok: false, error: 'forbidden' };
    try {
      const capture = (maxWidth: number) => event.window.capture(maxWidth);
      return { ok: true, screenshot: await encodeFeedbackScreenshot(capture) };
    } catch {
      return { ok: false, error: 'capture_failed' };
    }
  });
  handleTrusted('feedback:send', async (event, request) => {
    if (!isMainSender(event)) return { ok: false, error: 'forbidden' };
    if (!isRecord(request)) return { ok: false, error: 'invalid' };
    const message = shortened(request.message, MESSAGE_MAX);
    if (message === undefined) return { ok: false, error: 'invalid' };
    const screenshot =
      request.screenshot === undefined ? undefined : validateFeedbackScreenshot(request.screenshot);
    if (screenshot === null) return { ok: false, error: 'invalid_image' };
    return post(`${base}/feedback`, async () => ({
      message,
      type: FEEDBACK_TYPES.find((type) => type === request.type) ?? 'other',
      email: shortened(request.email, EMAIL_MAX),
      screenshot,
      version: APP_VERSION,
      os: process.platform,
      window: await contentSize(event.window),
      language: LANGUAGES.find((language) => language === request.language),
      theme: ['light', 'dark'].find((theme) => theme === request.theme),
    }));
  });
}

/** The first-run window has nothing to show or to say. */
function isMainSender({ window, frame }: InvokeEvent): boolean {
  return frame.isMain && window === getMainWindow();
}

/** Neither what was written nor where it went is logged. */
async function post(url: string, bodyOf: () => Promise<object>): Promise<FeedbackAnswer> {
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(await bodyOf()),
      redirect: 'error', // it would carry the message to somebody else
      signal: AbortSignal.timeout(SEND_TIMEOUT_MS),
    });
    const { ok, note, error } = recordOf(parseJson((await readWhole(response.body)).text));
    if (!response.ok || ok !== true) {
      return { ok: false, error: textOf(error) ?? `http_${response.status}` };
    }
    const said = textOf(note);
    return said === undefined ? { ok } : { ok, note: said };
  } catch {
    console.warn('[feedback] delivery unavailable');
    return { ok: false, error: 'network' };
  }
}

async function contentSize(window: ShellWindow): Promise<unknown> {
  return window.evaluate('({ width: innerWidth, height: innerHeight })');
}

function shortened(value: unknown, most: number): string | undefined {
  return textOf(typeof value === 'string' ? value.trim().slice(0, most) : undefined);
}

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' && value !== '' ? value : undefined;
}
