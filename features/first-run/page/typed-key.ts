// The key of a model that was typed in the interview, on its way into the settings.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { InterviewAnswers } from './answers.ts';

export type TypedKey = Pick<InterviewAnswers, 'apiProvider' | 'apiKey'>;

/**
 * Saves the key in a write of its own: a computer without secure storage refuses it, and with it all
 * that is written at the same time. Does nothing when no key was typed; rejects when it is not saved.
 */
export async function saveTypedKey({ apiProvider, apiKey }: TypedKey): Promise<void> {
  const key = apiKey.trim();
  if (key === '' || apiProvider === '') return;
  const write = getOrvane()?.settings?.write;
  if (!write) throw new Error('No settings to save the key in');
  await write({ apiKeys: { [apiProvider]: key } });
}
