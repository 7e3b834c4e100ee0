// Asks a model what kind of source a text is, and tells where the library keeps such sources.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Language } from '#contract/texts/languages.ts';
import { getVaultConventions } from '#vault/page/conventions.ts';
import { getVaultStructure, libraryFolder, type VaultStructure } from '#vault/page/structure.ts';
import {
  parseSourceType,
  type SourceSample,
  type SourceType,
  sourceTypePrompt,
  sourceTypeSample,
} from '../../common/source-type.ts';
import { askModel } from './ask.ts';

const LEAST_SAMPLE = 5;

/** Never rejects: what nobody can tell is `other`. */
export async function detectSourceType(
  sample: SourceSample,
  { lang }: { lang?: Language } = {},
): Promise<SourceType> {
  const user = sourceTypeSample(sample);
  if (!getOrvane() || user.trim().length < LEAST_SAMPLE) return 'other';
  try {
    const system = sourceTypePrompt(lang ?? (await getVaultStructure()).language);
    const result = await askModel('quick', { system, user }, { temperature: 0.1, maxTokens: 2000 });
    return result.ok ? parseSourceType(result.text) : 'other';
  } catch (error) {
    console.warn('[source-detect] failed, fallback to "other"', error);
    return 'other';
  }
}

/** Without a slash at its end. */
export async function bookCorpusFolder(structure: VaultStructure): Promise<string> {
  const conventions = await getVaultConventions().catch(() => undefined);
  const folder = conventions?.corpusFolders.book;
  return (folder?.trim() && folder.replace(/\/+$/, '')) || libraryFolder(structure);
}
