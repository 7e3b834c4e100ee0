import { beforeAll, expect, test } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { LEGAL_DOC_IDS } from '#features/first-run/common/legal-docs.ts';
import { registerAppDocsHandlers, registerLegalHandlers } from './document-channels.ts';

const { ask } = openTestPage();

beforeAll(() => {
  registerAppDocsHandlers();
  registerLegalHandlers();
});

test('every document can be read, in each language that it has', async () => {
  expect(await ask('app:readDoc', { id: 'readme' })).toMatchObject({ ok: true });
  const texts = new Set<string>();
  for (const id of LEGAL_DOC_IDS) {
    for (const lang of ['en', 'fr', 'es']) {
      const served = id === 'notices' ? 'en' : lang;
      const document = await ask('app:readLegalDoc', { id, lang });
      expect(document).toMatchObject({ ok: true, lang: served });
      texts.add((document as { content: string }).content);
    }
  }
  expect(texts.size).toBe(13);
  expect(await ask('app:readLegalDoc', { id: 'terms', lang: 'de' })).toMatchObject({ lang: 'en' });
});

test.each([{ id: '../README.md' }, { id: 'constructor' }, { id: 5 }, 'readme', undefined])(
  'a page names a document, never a path: %j',
  async (request) => {
    const refusal = { ok: false, error: 'unknown-doc' };
    expect(await ask('app:readDoc', request)).toEqual(refusal);
    expect(await ask('app:readLegalDoc', request)).toEqual(refusal);
  },
);
