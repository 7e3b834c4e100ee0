// The process that holds one model: it reads texts while the application stays free.

import { briefReason } from './brief-reason.ts';
import { type LocalModel, openModel } from './model.ts';
import { onnxNativeEvidence, ortThreadCapDescription } from './ort.ts';
import type { EmbedReply, EmbedRequest, EmbedTasks } from './service.ts';

process.title = 'Orvane Embeddings';
process.once('disconnect', () => process.exit()); // nobody waits any more

let model: LocalModel | undefined;
let last = Promise.resolve();

process.on('message', (request: EmbedRequest) => {
  last = last.then(async () => process.send?.(await replyTo(request))).then(() => {});
});

async function replyTo({ id, task, args }: EmbedRequest): Promise<EmbedReply> {
  try {
    const work = TASKS[task] as (...args: unknown[]) => Promise<unknown>;
    return { id, result: await work(...args) };
  } catch (error) {
    return { id, error: briefReason(error) };
  }
}

const TASKS: EmbedTasks = {
  async load(place) {
    model = await openModel(place);
    return {
      nativePaths: onnxNativeEvidence().paths,
      threadCap: ortThreadCapDescription(place.ortThreads),
    };
  },
  embed: async (texts) => loaded().embed(texts),
  score: async (question, passages, mostTokens) => loaded().score(question, passages, mostTokens),
};

function loaded(): LocalModel {
  if (!model) throw new Error('modèle non chargé');
  return model;
}
