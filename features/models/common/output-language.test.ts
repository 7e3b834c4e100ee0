import { expect, test } from 'vitest';
import { resolveReplyLanguage } from './output-language.ts';

test.each([
  ['es', 'résume ceci', { lang: 'es', source: 'setting' }],
  ['auto', 'résume ceci', { lang: 'fr', source: 'message' }],
  ['auto', '42', { lang: 'en', source: 'fallback' }],
] as const)(
  'with the setting %s, "%s" is answered in the right language',
  (setting, message, reply) => {
    const detect = (text: string) => (text.startsWith('résume') ? 'fr' : null);
    expect(resolveReplyLanguage(setting, message, 'en', detect)).toEqual(reply);
  },
);
