// Where new syntheses go.

import { getVaultStructure, knowledgeFolder } from './structure.ts';

const NAMES = { fr: 'Synthèses', en: 'Syntheses', es: 'Síntesis' };

export async function synthesisFolderPath(): Promise<string> {
  const structure = await getVaultStructure();
  return `${knowledgeFolder(structure)}/${NAMES[structure.language]}`;
}
