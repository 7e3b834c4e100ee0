import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { markSelfWrites } from './self-writes.ts';
import { createDailyObjectives } from './service.ts';

let answer: string | null;
let note: string | null;

beforeEach(() => {
  localStorage.clear();
  setActiveUniverseId('u_test');
  note = null;
  let onChunk: (chunk: { id: string; delta: string }) => void;
  let onEnd: (end: object) => void;
  const write = vi.fn(async (_path: string, text: string) => {
    note = text;
  });
  vi.stubGlobal('orvane', {
    vault: { readSafe: async () => note, writeNote: write, createNote: write },
    llm: {
      onStreamChunk: (listener: typeof onChunk) => {
        onChunk = listener;
        return () => {};
      },
      onStreamEnd: (listener: typeof onEnd) => {
        onEnd = listener;
        return () => {};
      },
      async streamStart() {
        setTimeout(() => {
          if (answer !== null) onChunk({ id: 's', delta: answer });
          onEnd({ id: 's', ok: answer !== null });
        });
        return { id: 's' };
      },
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('objectives made while the disk of the vault is away stand in their note once it is back', async () => {
  vi.useFakeTimers();
  const away = new Error('VAULT_ROOT_MISSING');
  const { createNote } = globalThis.orvane!.vault!;
  vi.mocked(createNote!).mockRejectedValueOnce(away).mockRejectedValueOnce(away);
  createDailyObjectives(async () => 3).addManualEntry({ text: 'Relire', kind: 'task' });
  await vi.advanceTimersByTimeAsync(2000);
  expect(note).toContain('- [ ] Relire');
});

test('what is ticked in the note of the day counts, and stays', async () => {
  const service = createDailyObjectives(async () => 3);
  const done = () => service.peek()?.objectives.map((objective) => objective.done);
  const heard = vi.fn();
  service.onChange(heard);
  const [first] = ['Relire', 'Trier', 'Ranger'].map((text) =>
    service.addManualEntry({ text, kind: 'task' }),
  );
  await vi.waitFor(() => expect(note).toContain('- [ ] Ranger'));
  note = note!.replace('[ ] Trier', '[x] Trier');
  await service.readTicks();
  expect(done()).toEqual([false, true, false]);
  expect(heard).toHaveBeenLastCalledWith(service.peek());

  note = note.replace('[ ] Ranger', '[X] Ranger').replace('[x] Trier', '[ ] Trier');
  service.toggleDone(first!.id); // before anybody has heard of that
  await vi.waitFor(() => expect(note).toContain('[x] Relire'));
  expect(note).toMatch(/\[ \] Trier.*\[x\] Ranger/s);
  expect(done()).toEqual([true, false, true]);
});

test('what a window that stayed open shows after midnight can still be ticked', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 26, 23, 59) });
  const service = createDailyObjectives(async () => 3);
  const { id } = service.addManualEntry({ text: 'Relire', kind: 'task' });
  vi.setSystemTime(new Date(2026, 11, 27, 0, 5));
  expect(service.toggleDone(id)?.done).toBe(true);
  await vi.waitFor(() => expect(note).toContain('[x] Relire'));
});

test('new objectives that nobody makes cost neither ticks nor what the user wrote', async () => {
  const service = createDailyObjectives(async () => 3);
  answer = JSON.stringify({ objectives: [{ text: 'Relire', keywords: ['Alpha'] }] });
  service.addManualEntry({ text: 'Appeler Léa', kind: 'task' });
  await service.regenerate();
  markSelfWrites(['Alpha/own.md']);
  expect(service.detectCompletions(['Alpha/own.md'])).toEqual([]);
  expect(service.detectCompletions(['Alpha/own.md', 'Projets/Alpha.md'])).toHaveLength(1);

  answer = null;
  await expect(service.regenerate()).rejects.toThrow();
  const shown = () => service.peek()?.objectives.map(({ text, done }) => [text, done]);
  expect(shown()).toEqual([
    ['Appeler Léa', false],
    ['Relire', true],
  ]);
  answer = JSON.stringify({ objectives: [{ text: 'Trier' }] });
  await service.regenerate();
  expect(shown()).toEqual([
    ['Appeler Léa', false],
    ['Trier', false],
  ]);
  await vi.waitFor(() => expect(note).toContain('- [ ] Trier'));
  expect(note).not.toContain('Relire');

  answer = JSON.stringify({ objectives: [{ text: 'Publier' }] });
  const next = service.regenerate();
  service.toggleDone(service.peek()!.objectives[1]!.id);
  await next;
  expect(shown()).toEqual([
    ['Appeler Léa', false],
    ['Trier', true],
    ['Publier', false],
  ]);
});
