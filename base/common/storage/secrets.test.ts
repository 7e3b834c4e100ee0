import { expect, test } from 'vitest';
import type { Settings } from '#contract/channels/settings.ts';
import {
  hasPlaintextSecrets,
  mapSecrets,
  omitSecretSentinels,
  publicSettings,
  SECRET_PRESENT,
} from './secrets.ts';

const settings = {
  apiKeys: { openai: 'sk-1', somebody: 'sk-2', gemini: '' },
  connectors: {
    google: { clientId: 'me', clientSecret: 'sk-3', refreshToken: '' },
    stripe: { apiKey: 'sk-4', enabled: true },
    gmailEnabled: true,
  },
  mcp: [{ id: 'a', env: { TOKEN: 'sk-5' }, approvedFingerprint: 'old' }, { id: 'b' }],
} as unknown as Settings;

test('a page sees which secrets are there, and none of them', () => {
  expect(publicSettings(settings)).toEqual({
    apiKeys: { openai: SECRET_PRESENT, somebody: SECRET_PRESENT, gemini: '' },
    connectors: {
      google: { clientId: 'me', clientSecret: SECRET_PRESENT, refreshToken: '' },
      stripe: { apiKey: SECRET_PRESENT, enabled: true },
      gmailEnabled: true,
    },
    mcp: [{ id: 'a', env: { TOKEN: SECRET_PRESENT } }, { id: 'b' }],
  });
});

test('a marker sent back is no change; an empty text is one', () => {
  const change = {
    apiKeys: { openai: SECRET_PRESENT, gemini: '', grok: 'new' },
    connectors: { stripe: { apiKey: SECRET_PRESENT, enabled: false } },
    general: { uiLanguage: SECRET_PRESENT },
  };
  expect(omitSecretSentinels(change)).toEqual({
    apiKeys: { gemini: '', grok: 'new' },
    connectors: { stripe: { enabled: false } },
    general: { uiLanguage: SECRET_PRESENT },
  });
});

test('secrets written in clear are noticed wherever they stand', () => {
  const sealed = mapSecrets(settings, (secret) => secret && `enc:${secret.length}`);
  expect(hasPlaintextSecrets(sealed)).toBe(false);
  expect(hasPlaintextSecrets(settings)).toBe(true);
  expect(hasPlaintextSecrets({ mcp: [{ env: { TOKEN: 'x' } }] })).toBe(true);
  expect(hasPlaintextSecrets({ apiKeys: null, connectors: [], mcp: 5 })).toBe(false);
});
