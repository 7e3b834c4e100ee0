// Which models this machine has. None is ever fetched.

import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { APP_FOLDER } from '#base/main/application.ts';
import { userDataPath } from '#base/main/user-data.ts';

/** Stands in the folder of every model. */
export const WEIGHTS = 'onnx/model_quantized.onnx';

/** The best first: only the first tells French notes apart. */
const SUPPORTED_MODELS = [
  { id: 'paraphrase-multilingual-MiniLM-L12-v2', dim: 384 },
  { id: 'all-MiniLM-L6-v2', dim: 384 },
];

export interface EmbeddingModel {
  id: string;
  /** Numbers in each vector. */
  dim: number;
  modelsDir: string;
}

let resolved: EmbeddingModel | null | undefined;

/** Where models are looked for, in this order. */
function semanticModelDirs(): string[] {
  const chosen = process.env.ULMAR_SEMANTIC_MODEL_DIR;
  const own = ['resources/models', 'assets/models'].map((folder) => join(APP_FOLDER, folder));
  const kept = userDataPath('models'); // an update leaves nothing else in its place
  return [...(chosen ? [chosen] : []), kept, ...own];
}

/** The first of these models that is there. */
export function findModel<Model extends { id: string }>(
  models: readonly Model[],
): (Model & { modelsDir: string }) | null {
  for (const modelsDir of semanticModelDirs()) {
    const model = models.find(({ id }) => existsSync(join(modelsDir, id, WEIGHTS)));
    if (model) return { ...model, modelsDir };
  }
  return null;
}

/** The same answer for the whole run: a model that is put there later is seen after a restart. */
export function resolveModel(): EmbeddingModel | null {
  if (resolved !== undefined) return resolved;
  resolved = findModel(SUPPORTED_MODELS);
  if (!resolved) {
    console.warn(
      '[semantic] modèle local introuvable — index sémantique en pause, chemin non sémantique (fail-soft)',
    );
  }
  return resolved;
}
