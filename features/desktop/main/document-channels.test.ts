import { beforeAll, expect, test } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';
import { LEGAL_DOC_IDS } from '#features/first-run/common/legal-docs.ts';
import { guideFor } from '../common/guide.ts';
import { registerAppDocsHandlers, registerLegalHandlers } from './document-channels.ts';

const { ask } = openTestPage();

beforeAll(() => {
  registerAppDocsHandlers();
  registerLegalHandlers();
});

test('every document can be read, in each language that it has', async () => {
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

test('the guide begins in the language of its reader', async () => {
  const { content } = (await ask('app:readDoc', { id: 'readme' })) as { content: string };
  const begins = LANGUAGES.map((language) => guideFor(language, content).split('\n')[5]);
  expect(begins).toEqual(['GUIDE D’UTILISATION', 'USER GUIDE', 'GUÍA DE USO']);
});

test.each([{ id: '../README.md' }, { id: 'constructor' }, { id: 5 }, 'readme', undefined])(
  'a page names a document, never a path: %j',
  async (request) => {
    const refusal = { ok: false, error: 'unknown-doc' };
    expect(await ask('app:readDoc', request)).toEqual(refusal);
    expect(await ask('app:readLegalDoc', request)).toEqual(refusal);
  },
);
