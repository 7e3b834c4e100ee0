// Why a batch could not be prepared, or an item of it not created, in words.

import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import { baseName } from '#vault/common/paths/entries.ts';

const REASONS: readonly (readonly [pattern: RegExp, reason: string])[] = [
  [/^batch_source_unavailable$/, 'source'],
  [/^batch_source_limit$/, 'sourceLimit'],
  [/EEXIST|CONFLICT|batch_collision|batch_duplicate/i, 'collision'],
  [/vault_changed|vault_unavailable|batch_interrupted/i, 'vault'],
  [/stopped/i, 'stopped'],
  [/dependency/i, 'dependency'],
  [/budget|quota|batch_bytes|batch_size/i, 'budget'],
  [/unavailable/i, 'unavailable'],
];

/** An answer is in the language of its question, whatever the window speaks. */
export function batchErrorMessage(code: string, lang = currentLanguage()): string {
  const taken = /^batch_collision:(.+)$/.exec(code)?.[1];
  if (taken) {
    const name = baseName(taken).replace(/\.\w+$/, '');
    return translateIn(lang, 'kivoChat.batch.error.exists', { name });
  }
  const reason = REASONS.find(([pattern]) => pattern.test(code))?.[1] ?? 'other';
  return translateIn(lang, `kivoChat.batch.error.${reason}`);
}
