import { beforeEach, expect, test, vi } from 'vitest';
import { actionResultObservation, actionResultText } from './action-texts.ts';
import { installActionDispatcher } from './actions/offered.ts';
import { PENDING_ACTION_TTL_MS, pendingActions } from './actions/pending.ts';
import {
  confirmAppAction,
  confirmPendingAction,
  dispatchAppAction,
  ignoreAppActionsInScope,
  rejectAppAction,
} from './dispatch.ts';

const journal = { shown: vi.fn(), decided: vi.fn() };
const ports = {
  openSettings: vi.fn(),
  openNote: vi.fn(),
  noteExists: (path: string) => path === 'Tea.md',
  trashNote: vi.fn(async () => true),
  folderExists: async () => false,
  holdsNotes: () => false,
  regenerateMocInFolder: vi.fn(),
  moveNote: () => 'ok' as const,
  renameNote: async () => {
    throw new Error('disk full');
  },
};
const verdicts = () => journal.decided.mock.calls.map(([, verdict]) => verdict);

beforeEach(() => {
  vi.clearAllMocks();
  pendingActions.clear();
  const formats = { 'note-path': (path: string) => path };
  installActionDispatcher({ ports, formats, journal, vaultId: () => 'here' });
});

async function askToTrash(scope = 'chat', now = Date.now()): Promise<string> {
  const asked = { surface: 'kivo', scope, now } as const;
  const result = await dispatchAppAction('note.trash', { path: 'Tea.md' }, asked);
  if (result.status !== 'pending') throw new Error(result.status);
  expect(actionResultObservation(result)).toMatch(/^En attente de confirmation/);
  return result.pending.token;
}

test.each([
  ['nonsense', 'kivo', /^unknown_action:nonsense —/],
  ['note.edit', 'kivo', /^tool_backed:note.edit — .*propose_edit$/],
  ['note.trash', 'cmdk', /^not_offered:/],
  ['map.open', 'kivo', /^unavailable:map.open/],
  ['note.open', 'kivo', /^invalid_params:note.open/],
] as const)('%s from %s is refused with a reason', async (id, surface, error) => {
  const result = await dispatchAppAction(id, {}, { surface });
  expect(result).toEqual({ status: 'error', error: expect.stringMatching(error) });
});

test.each([
  ['note.trash', { path: 'Coffee.md' }, /^not_found:Coffee.md —/],
  ['note.rename', { path: 'Coffee.md', name: 'Mocha' }, /^not_found:Coffee.md —/],
  ['note.move', { path: 'Tea.md', folder: 'Attic' }, /^not_found:Attic —/],
  ['moc.folder', { folder: 'Attic' }, /^not_found:Attic —/],
])('nobody is asked to agree to %s where it cannot be done', async (id, params, error) => {
  const result = await dispatchAppAction(id, params, { surface: 'kivo' });
  expect(result).toEqual({ status: 'error', error: expect.stringMatching(error) });
  expect(journal.shown).not.toHaveBeenCalled();
});

test('what only shows something runs at once, and says what it showed', async () => {
  const result = await dispatchAppAction(' settings.open', '{"section":"keys"}', {
    surface: 'kivo',
  });
  expect(ports.openSettings).toHaveBeenCalledWith('keys');
  expect(actionResultText(result)).toMatch(/Clés API/);
});

test('a deletion waits for one yes, in time and from its own conversation', async () => {
  const token = await askToTrash();
  expect(ports.trashNote).not.toHaveBeenCalled();
  const both = await Promise.all([
    confirmAppAction(token, 'chat'),
    confirmAppAction(token, 'chat'),
  ]);
  expect(both.map(({ status }) => status)).toEqual(['ran', 'error']);
  expect(ports.trashNote).toHaveBeenCalledExactlyOnceWith('Tea.md', { tool: 'kivo-action' });

  const elsewhere = await askToTrash();
  expect((await confirmAppAction(elsewhere, 'other')).status).toBe('error');
  expect((await confirmAppAction(elsewhere, 'chat')).status).toBe('error');
  const otherVault = await askToTrash();
  expect((await confirmAppAction(otherVault, 'chat', 'there')).status).toBe('error');
  expect(verdicts()).toEqual(['accepted', 'ignored', 'ignored']);
});

test.each([
  [0, 'ran'],
  [1, 'error'],
])('a yes %i ms after its time ends as %s', async (late, status) => {
  const token = await askToTrash('chat', 1000);
  const context = { scope: 'chat', now: 1000 + PENDING_ACTION_TTL_MS + late };
  expect((await confirmPendingAction(token, context, { ports })).status).toBe(status);
});

test('questions that nobody will answer are let go', async () => {
  const first = await askToTrash('a');
  for (let count = 0; count < 32; count++) await askToTrash('b');
  expect([pendingActions.size, pendingActions.has(first)]).toEqual([32, false]);
  rejectAppAction([...pendingActions.keys()][0]!);
  const kept = await askToTrash('a');
  ignoreAppActionsInScope('b');
  expect([...pendingActions.keys()]).toEqual([kept]);
  expect(new Set(verdicts())).toEqual(new Set(['ignored', 'rejected']));
});

test('an action that breaks is a failure, not a crash', async () => {
  const params = { path: 'Tea.md', name: 'Coffee' };
  const asked = await dispatchAppAction('note.rename', params, { surface: 'voice' });
  const token = asked.status === 'pending' ? asked.pending.token : '';
  const result = await confirmAppAction(token, 'voice');
  expect(actionResultObservation(result)).toBe('failed:note.rename — disk full');
});
