// The model that reads texts for their meaning: loaded when first needed, in a process of its own, and
// given up after a while without work. Nothing here throws but `embedBatch`; the status tells why.

import { availableParallelism } from 'node:os';
import { diagLog } from '#base/main/diag-log.ts';
import { createQueue } from '#base/main/queue.ts';
import { deviceBudget } from '../device/budgets.ts';
import { briefReason } from '../embed/brief-reason.ts';
import type { ModelPlace, Vectors } from '../embed/model.ts';
import { type EmbeddingModel, resolveModel } from '../embed/models.ts';
import type { EmbedService } from '../embed/service.ts';

const IDLE_UNLOAD_MS = 5 * 60_000;
/** In a row: then the application embeds by itself for the rest of the run. */
const WORKER_MAX_FAILURES = 2;

export interface FeatureExtractor {
  embed(texts: readonly string[]): Promise<Vectors>;
  close(): unknown;
}

/** Keeps how fast this machine embeds. */
export interface EmbedBenchSink {
  cached(): number | null;
  report(ms: number): void;
}

let service: EmbedService | undefined;
let workerFailures = 0;
let loading: Promise<FeatureExtractor | null> | undefined;
let unloadTimer: NodeJS.Timeout | undefined;
let benchSink: EmbedBenchSink | undefined;
let isBenchDone = false;
let lastError: string | null = null;

/** Changes of the index and measurements, one at a time. */
export const enqueue = createQueue();

export function setEmbedService(next: EmbedService | undefined): void {
  unloadExtractor();
  service = next;
  workerFailures = 0;
}

export function setEmbedBenchSink(sink: EmbedBenchSink): void {
  benchSink = sink;
}

export function lastSemanticError(): string | null {
  return lastError;
}

/** Null when all is well again. */
export function noteSemanticError(text: string | null): void {
  lastError = text;
  if (text !== null) console.warn(`[semantic] ${text}`);
}

/** Null when there is no model, or when it cannot run here. */
export function loadExtractor(): Promise<FeatureExtractor | null> {
  const model = resolveModel();
  if (!model) return Promise.resolve(null);
  if (!loading) {
    const load = openExtractor(model);
    loading = load;
    void load.then((extractor) => {
      if (extractor) scheduleBench();
      else if (loading === load) loading = undefined; // the next need tries again
    });
  }
  postponeUnload();
  return loading;
}

/** One vector after the other, each of length 1. */
export async function embedBatch(
  extractor: FeatureExtractor,
  texts: readonly string[],
): Promise<Float32Array> {
  const { dims, data } = await extractor.embed(texts);
  const isAsWanted = dims[0] === texts.length && dims[1] === resolveModel()?.dim;
  if (!isAsWanted) throw new Error(`dims inattendues [${dims}]`);
  postponeUnload();
  return data;
}

/** For memories of the day, which are compared with notes. Null when no model can do it. */
export async function embedTexts(
  texts: readonly string[],
): Promise<{ vectors: Float32Array[]; model: string; dim: number } | null> {
  const model = resolveModel();
  if (texts.length === 0 || !model) return null;
  const extractor = await loadExtractor();
  if (!extractor) return null;
  try {
    const data = await embedBatch(extractor, texts);
    const { id, dim } = model;
    const vectors = texts.map((_text, row) => data.slice(row * dim, (row + 1) * dim));
    return { vectors, model: id, dim };
  } catch (error) {
    noteSemanticError(`embed échoué : ${briefReason(error)}`);
    return null;
  }
}

export function memoryText(): string {
  return `RSS ${Math.round(process.memoryUsage.rss() / 2 ** 20)} MB`;
}

async function openExtractor({ id, modelsDir }: EmbeddingModel): Promise<FeatureExtractor | null> {
  const start = performance.now();
  const ortThreads = Math.min(deviceBudget().ortThreads, availableParallelism());
  const place = { modelsDir, modelId: id, ortThreads };
  const tell = (where: string) => {
    const ms = Math.round(performance.now() - start);
    diagLog('semantic', `modèle ${id} chargé en ${ms}ms ${where} — ${memoryText()}`);
  };
  try {
    const ours = await openInWorker(place, tell);
    if (ours) return ours;
    const { openModel } = await import('../embed/model.ts');
    const model = await openModel(place);
    tell('dans l’application');
    return model;
  } catch (error) {
    noteSemanticError(`runtime indisponible : ${briefReason(error)}`);
    diagLog('semantic', `chargement modèle échoué (fail-soft) : ${lastError}`);
    return null;
  }
}

async function openInWorker(
  place: ModelPlace,
  tell: (where: string) => void,
): Promise<FeatureExtractor | undefined> {
  const worker = service;
  if (!worker || workerFailures >= WORKER_MAX_FAILURES) return undefined;
  try {
    const { nativePaths, threadCap } = await worker.load(place);
    tell(`DANS LE WORKER — natif : ${nativePaths.join(' ; ')} — threads ${threadCap}`);
  } catch (error) {
    noteWorkerFailure(`chargement : ${briefReason(error)}`);
    return undefined;
  }
  return {
    async embed(texts) {
      try {
        const vectors = await worker.embed(texts);
        workerFailures = 0;
        return vectors;
      } catch (error) {
        noteWorkerFailure(briefReason(error));
        if (!worker.isAlive && worker === service) loading = undefined; // the next need loads again
        throw error;
      }
    },
    close: () => worker.dispose(),
  };
}

function noteWorkerFailure(why: string): void {
  workerFailures++;
  const isLast = workerFailures === WORKER_MAX_FAILURES;
  const count = `${workerFailures}/${WORKER_MAX_FAILURES}`;
  const end = isLast ? ' — repli en process pour cette session' : '';
  diagLog('semantic', `worker d'embeddings : échec ${count} (${why})${end}`);
}

function postponeUnload(): void {
  clearTimeout(unloadTimer);
  unloadTimer = setTimeout(unloadExtractor, IDLE_UNLOAD_MS).unref();
}

/** Gives several hundred megabytes back. */
function unloadExtractor(): void {
  clearTimeout(unloadTimer);
  const unloaded = loading;
  loading = undefined;
  void unloaded?.then(async (extractor) => {
    if (!extractor) return;
    await extractor.close();
    diagLog('semantic', `modèle déchargé — ${memoryText()}`);
  });
}

const BENCH_TEXTS = Array.from(
  { length: 8 },
  (_text, index) =>
    `Note ${index} : décision, contexte et prochaines étapes du projet — ` +
    'résumé court pour mesurer le temps d’embedding sur cette machine.',
);

/** Once on each machine, and never beside other work. */
function scheduleBench(): void {
  const sink = benchSink;
  if (!sink || isBenchDone || sink.cached() !== null) return;
  isBenchDone = true;
  void enqueue(async () => {
    const extractor = await loading;
    if (!extractor) {
      isBenchDone = false; // a later load measures
      return;
    }
    const times: number[] = [];
    for (let run = 0; run < 4; run++) {
      const start = performance.now();
      await embedBatch(extractor, BENCH_TEXTS);
      if (run > 0) times.push(performance.now() - start); // the first one warms up
    }
    const ms = Math.round(times.sort((a, b) => a - b)[1]!);
    diagLog('semantic', `micro-benchmark d'embedding : ${ms} ms (8 textes, médiane de 3)`);
    sink.report(ms);
  }).catch((error) => {
    isBenchDone = false;
    diagLog('semantic', `micro-benchmark échoué (ignoré) : ${briefReason(error)}`);
  });
}
