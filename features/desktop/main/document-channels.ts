// The documents that come with Orvane: a page names one, never a path.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { appResourceDir } from '#base/main/app-resources.ts';
import { isMissingPath, toIpcError } from '#base/main/ipc/errors.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import type { Language } from '#contract/texts/languages.ts';

const DOCS = new Map<unknown, string>([['readme', 'README.md']]);

const LEGAL = new Map<unknown, { en: string } & Partial<Record<Language, string>>>([
  ['license', { en: 'LICENSE', fr: 'LICENSE.fr.md', es: 'LICENSE.es.md' }],
  ['privacy', { en: 'PRIVACY.md', fr: 'PRIVACY.fr.md', es: 'PRIVACY.es.md' }],
  ['terms', { en: 'TERMS.md', fr: 'TERMS.fr.md', es: 'TERMS.es.md' }],
  ['refund', { en: 'REFUND-POLICY.md', fr: 'REFUND-POLICY.fr.md', es: 'REFUND-POLICY.es.md' }],
  ['notices', { en: 'THIRD-PARTY-NOTICES.md' }],
]);

export function registerAppDocsHandlers(): void {
  handleTrusted('app:readDoc', async (_event, request) => {
    const file = DOCS.get(recordOf(request).id);
    return file === undefined ? { ok: false, error: 'unknown-doc' } : readShipped('docs', file);
  });
}

export function registerLegalHandlers(): void {
  handleTrusted('app:readLegalDoc', async (_event, request) => {
    const { id, lang: wanted } = recordOf(request);
    const files = LEGAL.get(id);
    if (files === undefined) return { ok: false, error: 'unknown-doc' };
    const lang = (['fr', 'es'] as const).find((one) => one === wanted && files[one]) ?? 'en';
    const document = await readShipped('legal', files[lang]!);
    if (!document.ok) return document;
    return document.content.trim() === ''
      ? { ok: false, error: 'empty-doc' }
      : { ...document, lang };
  });
}

async function readShipped(kind: 'docs' | 'legal', file: string) {
  try {
    const content = await readFile(join(appResourceDir(kind), file), 'utf8');
    return { ok: true, content } as const;
  } catch (error) {
    return isMissingPath(error)
      ? ({ ok: false, error: 'not-found' } as const)
      : toIpcError(error, kind);
  }
}
