/*
 * Runs a reorganisation against an in-memory vault whose disk fills up midway, then undoes it once
 * there is room. The stubs share `entries`, `point` and `room`, so each step starts from what the
 * one before left.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { latestReorg, reorganise, undoReorg } from './move-notes.ts';

afterAll(() => void vi.unstubAllGlobals());

test('notes that a full disk kept from going back can go once there is room', async () => {
  const entries = new Set(['a.md', 'b.md']);
  let point: string | null = null;
  let room = 1;
  vi.stubGlobal('orvane', {
    vault: {
      exists: async (path: string) => entries.has(path),
      async renameNote(from: string, to: string) {
        // Failing calls count down too: a.md takes 1 to 0, b.md fails and leaves -1, and a.md's
        // way back fails and leaves -2.
        if (room-- <= 0) throw new Error('ENOSPC');
        entries.delete(from);
        entries.add(to);
        return {};
      },
      localUndoRead: async () => point,
      localUndoWrite: async (_key: string, text: string) => {
        // At -2 the shortened restore point is refused, so the first one, written while `room` was
        // 1, stays.
        if (room < 0) throw new Error('ENOSPC');
        point = text;
      },
      localUndoRemove: async () => {
        point = null;
      },
      listNotes: async () => null,
      keepMoves: async () => ({ ok: true }),
      writeHistory: async () => [],
      movedLinks: async () => [],
      writeNote: async () => ({}),
    },
  });
  const moves = ['a.md', 'b.md'].map((from) => ({ from, to: `Box/${from}` }));
  await expect(reorganise(moves, 'para')).rejects.toThrow('ENOSPC');
  expect([...entries].sort()).toEqual(['Box/a.md', 'b.md']);

  // That point still lists both moves as under way; b.md drops out because nothing lies at
  // `Box/b.md`.
  const left = await latestReorg();
  expect(left?.moves).toEqual([moves[0]]);
  room = 1;
  // Zero counts the notes that could not go back.
  expect(await undoReorg(left!.mark)).toBe(0);
  expect([...entries].sort()).toEqual(['a.md', 'b.md']);
  expect(await latestReorg()).toBeUndefined();
});
