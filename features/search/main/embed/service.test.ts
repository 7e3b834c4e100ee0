import { EventEmitter } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { writeTestModels } from '../../../../tools/make-test-models.ts';
import { createEmbedService, type EmbedChild, type EmbedRequest } from './service.ts';

const EMBEDDING = 'paraphrase-multilingual-MiniLM-L12-v2';
const CROSS_ENCODER = 'mmarco-mMiniLMv2-L12-H384-v1';

describe('with models', () => {
  let modelsDir: string;
  beforeAll(async () => {
    modelsDir = await mkdtemp(join(tmpdir(), 'orvane-models-'));
    await writeTestModels(modelsDir);
  });
  afterAll(() => rm(modelsDir, { recursive: true }));

  test('texts of one meaning point the same way, in whatever company they are read', async () => {
    const service = createEmbedService();
    const report = await service.load({ modelsDir, modelId: EMBEDDING, ortThreads: 2 });
    expect(report.threadCap).toBe('intraOp=2 interOp=1 sequential');
    const long = 'Une automobile de plus. '.repeat(300);
    const { dims, data } = await service.embed(['Voiture', 'une automobile', 'le sommeil', long]);
    expect(dims).toEqual([4, 384]);
    const row = (at: number) => data.subarray(at * 384, (at + 1) * 384);
    const cosine = (a: number, b: number) =>
      row(a).reduce((sum, value, at) => sum + value * row(b)[at]!, 0);
    expect(cosine(0, 0)).toBeCloseTo(1);
    expect(cosine(0, 1)).toBeGreaterThan(0.5);
    expect(cosine(0, 2)).toBeLessThan(0.2);
    const alone = await service.embed(['Voiture']);
    expect(alone.data[7]).toBeCloseTo(row(0)[7]!);
    service.dispose();
    await expect(service.embed(['x'])).rejects.toThrow('non chargé');
  });

  test('a question is held against passages', async () => {
    const service = createEmbedService();
    await service.load({ modelsDir, modelId: CROSS_ENCODER, ortThreads: 1 });
    const passages = ['sommeil de plomb', 'automobile de plus'];
    const { logits, length } = await service.score('quelle voiture', passages, 9);
    expect([logits.length, length]).toEqual([2, 9]);
    expect(logits[1]).toBeGreaterThan(logits[0]!);
    service.dispose();
  });

  test('a model that is missing says so without a path of this machine', async () => {
    const service = createEmbedService();
    const missing = service.load({ modelsDir, modelId: 'none', ortThreads: 1 });
    await expect(missing).rejects.toThrow(/^ENOENT[^/]*$/);
    expect(service.isAlive).toBe(false);
  });
});

/** A process that answers only what the test lets it. */
function startFake() {
  const requests: EmbedRequest[] = [];
  const events = new EventEmitter();
  const child = Object.assign(events, {
    send: (request: EmbedRequest) => requests.push(request) > 0,
    kill: () => events.emit('exit', null),
  }) as unknown as EmbedChild;
  const answer = (id: number, result: unknown) => events.emit('message', { id, result });
  return { child, requests, answer, events };
}

const PLACE = { modelsDir: '', modelId: '', ortThreads: 1 };

test('one process and one load serve all who ask', async () => {
  const fake = startFake();
  const service = createEmbedService({ start: () => fake.child });
  const loads = [service.load(PLACE), service.load(PLACE)];
  fake.answer(1, { threadCap: 'x' });
  expect(await Promise.all([...loads, service.load(PLACE)])).toHaveLength(3);
  expect(fake.requests.map(({ task }) => task)).toEqual(['load']);
});

test('a silent process is given up with all that waits for it, and the next load starts another', async () => {
  const fakes = [startFake(), startFake()];
  let next = 0;
  const service = createEmbedService({ start: () => fakes[next++]!.child, requestTimeoutMs: 30 });
  const loading = service.load(PLACE);
  fakes[0]!.answer(1, {});
  await loading;
  await expect(service.embed(['a'])).rejects.toThrow('délai dépassé');
  expect(service.isAlive).toBe(false);
  const again = service.load(PLACE);
  fakes[0]!.answer(3, 'late');
  fakes[1]!.answer(3, 'new');
  expect(await again).toBe('new');
  const lost = service.embed(['b']);
  fakes[1]!.events.emit('exit', 3);
  await expect(lost).rejects.toThrow('(code 3)');
});
