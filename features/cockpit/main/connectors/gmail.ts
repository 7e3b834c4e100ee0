// Who wrote to the user these days, and about what: never what a letter says.

import { isRecord, listOf, recordOf, textOf } from '#base/common/records.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { GmailMessage } from '#contract/channels/cockpit.ts';
import type { Clock } from '../metrics.ts';
import { createGoogleAccount } from './google-account.ts';
import { type Services, timedFetch, withToken } from './services.ts';

const WINDOW_DAYS = 7;
const MAX_MESSAGES = 25;
const LIST_PAGE_SIZE = 50;
const SUBJECT_MAX_CHARS = 160;
const FROM_MAX_CHARS = 80;
const DAY_MS = 86_400_000;
const LATEST_TIME = 8.64e15; // the last one that a date can be

export function registerGmailHandlers(services: Services, now: Clock): void {
  const scopes = ['gmail.metadata', 'userinfo.email'];
  const scope = scopes.map((name) => `${services.googleApi}/auth/${name}`).join(' ');
  const account = createGoogleAccount(services, 'gmail', scope);
  handleTyped('connectors:gmailAuthStart', account.connect);
  handleTyped('connectors:gmailAuthStatus', account.status);
  handleTyped('connectors:gmailDisconnect', account.disconnect);
  handleTyped('connectors:gmailRecentMessages', async () => {
    const { connectors } = await loadSettings();
    if (connectors.gmailEnabled !== true) return refusal('disabled');
    const access = await account.accessToken();
    if (!access.ok) return access;
    const messages = await readMessages(access.accessToken, now() - WINDOW_DAYS * DAY_MS);
    if (!messages) return refusal('fetch_failed');
    return { ok: true, messages, unreadCount: messages.filter(({ unread }) => unread).length };
  });

  /** The newest first, back to `since`. */
  async function readMessages(token: string, since: number): Promise<GmailMessage[] | undefined> {
    const base = `${services.gmail}/gmail/v1/users/me/messages`;
    const inbox = new URLSearchParams({ labelIds: 'INBOX', maxResults: String(LIST_PAGE_SIZE) });
    const listed = await timedFetch(`${base}?${inbox}`, withToken(token));
    if (!listed?.ok) return undefined;
    const wanted = new URLSearchParams({ format: 'metadata' });
    for (const header of ['From', 'Subject', 'Date']) wanted.append('metadataHeaders', header);
    const messages: GmailMessage[] = [];
    for (const entry of listOf(recordOf(listed.body).messages).slice(0, LIST_PAGE_SIZE)) {
      if (messages.length === MAX_MESSAGES) break;
      const id = textOf(recordOf(entry).id);
      if (id === '') continue;
      const url = `${base}/${encodeURIComponent(id)}?${wanted}`;
      const answer = await timedFetch(url, withToken(token));
      const message = answer?.ok ? normalizeGmailMessage(answer.body) : undefined;
      if (!message) continue;
      if (Date.parse(message.receivedAt) < since) break; // all others are older
      messages.push(message);
    }
    return messages;
  }
}

function normalizeGmailMessage(raw: unknown): GmailMessage | undefined {
  const { id, internalDate, labelIds, payload } = recordOf(raw);
  const time = Number(internalDate);
  if (typeof id !== 'string' || id === '' || !(time > 0 && time <= LATEST_TIME)) return undefined;
  const header = (wanted: string) => {
    const found = listOf(recordOf(payload).headers)
      .filter(isRecord)
      .find(({ name, value }) => {
        return textOf(name).toLowerCase() === wanted && typeof value === 'string';
      });
    return textOf(found?.value).trim();
  };
  return {
    id,
    from: parseFromHeader(header('from')),
    subject: header('subject').slice(0, SUBJECT_MAX_CHARS) || '(sans objet)',
    receivedAt: new Date(time).toISOString(),
    unread: listOf(labelIds).includes('UNREAD'),
  };
}

/** The name of who wrote, or at least the address. */
export function parseFromHeader(raw: string): string {
  const value = raw.trim();
  const opening = value.endsWith('>') ? value.lastIndexOf('<') : -1;
  const name = value
    .slice(0, Math.max(0, opening))
    .trim()
    .replace(/^["']|["']$/g, '')
    .trim();
  const address = opening === -1 ? value : value.slice(opening + 1, -1).trim();
  return (name || address).slice(0, FROM_MAX_CHARS) || '(expéditeur inconnu)';
}
