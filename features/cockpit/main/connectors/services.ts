// Where the outside services are, and how all of them are asked: briefly, and never with a word in the log,
// since some addresses carry secrets.

import { parseJson } from '#base/common/parse-json.ts';
import { isRecord } from '#base/common/records.ts';
import { readBody } from '#base/main/read-body.ts';
import { systemFetch } from '#base/main/system-fetch.ts';

const TIMEOUT = 10_000; // ms, for the whole answer
const MAX_ANSWER_BYTES = 8 * 1024 * 1024;

/** Nothing that the user or their system sets may send credentials elsewhere: only tests name others. */
export const SERVICES = {
  googleLogin: 'https://accounts.google.com',
  googleTokens: 'https://oauth2.googleapis.com',
  googleApi: 'https://www.googleapis.com',
  gmail: 'https://gmail.googleapis.com',
  instagramLogin: 'https://www.instagram.com',
  instagramTokens: 'https://api.instagram.com',
  instagramGraph: 'https://graph.instagram.com',
  tiktokLogin: 'https://www.tiktok.com',
  tiktokApi: 'https://open.tiktokapis.com',
  gumroad: 'https://api.gumroad.com',
  stripe: 'https://api.stripe.com',
  anthropic: 'https://api.anthropic.com',
  openai: 'https://api.openai.com',
};

export type Services = Readonly<typeof SERVICES>;

interface ServiceAnswer {
  /** A status of success. */
  ok: boolean;
  status: number;
  /** Undefined when the answer is no JSON. */
  body: unknown;
}

interface ServiceRequest {
  headers?: Readonly<Record<string, string>>;
  method?: 'POST';
  /** Sent as a web page would send it, by POST. */
  form?: URLSearchParams;
}

/** Null when there was no whole answer in time; never rejects. */
export async function timedFetch(
  url: string,
  { headers, form, method = form && 'POST' }: ServiceRequest = {},
): Promise<ServiceAnswer | null> {
  try {
    const response = await systemFetch(url, {
      ...(method && { method }),
      ...(form && { body: form.toString() }),
      headers: { ...headers, ...(form && { 'content-type': 'application/x-www-form-urlencoded' }) },
      redirect: 'error', // the keys would go along
      signal: AbortSignal.timeout(TIMEOUT),
    });
    const { ok, status } = response;
    return { ok, status, body: parseJson((await readBody(response, MAX_ANSWER_BYTES)).toString()) };
  } catch {
    return null;
  }
}

export function withToken(token: string): ServiceRequest {
  return { headers: { authorization: `Bearer ${token}` } };
}

/** What a sound answer holds; null for any other. */
export function soundBody(answer: ServiceAnswer | null): Record<string, unknown> | null {
  return answer?.ok && isRecord(answer.body) ? answer.body : null;
}
