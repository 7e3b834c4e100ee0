// A model on this machine: read from its folder, never from the network.

import { join } from 'node:path';
import { WEIGHTS } from './models.ts';
import { capOrtThreads, loadRuntime } from './ort.ts';
import { openTokenizer, type TokenRows } from './tokens.ts';

export interface ModelPlace {
  /** The folder that holds the folders of models. */
  modelsDir: string;
  modelId: string;
  ortThreads: number;
}

export interface Vectors {
  /** How many, and how long each is. */
  dims: [count: number, width: number];
  /** One after the other; each of length 1. */
  data: Float32Array;
}

export interface PairScores {
  /** For each pair as many numbers as the model gives. */
  logits: Float32Array;
  /** Pieces in each pair, those that fill up included. */
  length: number;
}

export type LocalModel = Awaited<ReturnType<typeof openModel>>;

export async function openModel({ modelsDir, modelId, ortThreads }: ModelPlace) {
  const folder = join(modelsDir, modelId);
  const { InferenceSession, Tensor } = await loadRuntime();
  const tokenize = await openTokenizer(folder);
  const session = await InferenceSession.create(join(folder, WEIGHTS), capOrtThreads(ortThreads));

  async function run({ count, length, ids, mask, types }: TokenRows) {
    const inputs = { input_ids: ids, attention_mask: mask, token_type_ids: types };
    const wanted = Object.entries(inputs).filter(([name]) => session.inputNames.includes(name));
    const feeds = wanted.map(([name, data]) => [name, new Tensor('int64', data, [count, length])]);
    const outputs = await session.run(Object.fromEntries(feeds));
    const { data, dims } = outputs[session.outputNames[0]!]!;
    return { data: data as Float32Array, width: dims.at(-1)! };
  }

  return {
    /** Where the meaning of each text points to. */
    async embed(texts: readonly string[]): Promise<Vectors> {
      const rows = tokenize(texts);
      const { data, width } = await run(rows);
      return { dims: [texts.length, width], data: meanDirections(data, width, rows) };
    },
    /** How well each passage answers the question. */
    async score(
      question: string,
      passages: readonly string[],
      mostTokens: number,
    ): Promise<PairScores> {
      const questions = passages.map(() => question);
      const rows = tokenize(questions, passages, mostTokens);
      return { logits: (await run(rows)).data, length: rows.length };
    },
    close: () => session.release(),
  };
}

/** The mean over the pieces of each text, brought to length 1. */
function meanDirections(
  data: Float32Array,
  width: number,
  { count, length, mask }: TokenRows,
): Float32Array {
  const means = new Float32Array(count * width);
  for (let row = 0; row < count; row++) {
    const mean = means.subarray(row * width, (row + 1) * width);
    for (let piece = row * length; piece < (row + 1) * length; piece++) {
      if (mask[piece] === 0n) continue;
      for (let at = 0; at < width; at++) mean[at]! += data[piece * width + at]!;
    }
    const size = Math.hypot(...mean) || 1; // a text without words has no direction
    for (let at = 0; at < width; at++) mean[at]! /= size;
  }
  return means;
}
