import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BusTopic } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import type { AssistantClient } from '#contract/channels/clients.ts';
import { createMcpCaptureSource } from '#features/review/page/proposals/captures.ts';
import { mountAssistantsPanel } from './panel.ts';
import type { McpSessionSummary } from './session-list.ts';

const cursor: AssistantClient = {
  ...{ id: 'cursor', name: 'Cursor', detected: true, installed: true, clientKey: 'k' },
};
const port = {
  list: async () => [cursor],
  connect: vi.fn(async () => ({ ok: true as const })),
  disconnect: vi.fn(async () => ({ ok: false as const, error: 'EACCES' })),
};

let panel: ReturnType<typeof mountAssistantsPanel>;
let sent: [topic: BusTopic, payload: unknown][];
let unsubscribe: (() => void)[];

beforeEach(() => {
  localStorage.clear();
  sent = [];
  const topics = ['mcp:grant', 'mcp:revoke', 'mcp:auto', 'mcp:decision'] as const;
  unsubscribe = topics.map((topic) =>
    eventBus.on(topic, (payload) => void sent.push([topic, payload])),
  );
  panel = mountAssistantsPanel({
    clients: port,
    captures: createMcpCaptureSource(),
    webAllowed: () => false,
  });
  panel.open();
});
afterEach(() => {
  panel.destroy();
  for (const stop of unsubscribe) stop();
});

function showSessions(...sessions: Partial<McpSessionSummary>[]): void {
  const session = { scopes: ['read'], expiresAt: 1, calls: 0, remembered: true, auto: 'off' };
  eventBus.emit('mcp:sessions', { sessions: sessions.map((own) => ({ ...session, ...own })) });
}
const buttons = (name: string) =>
  [...panel.el.querySelectorAll('button')].filter(
    (button) => button.checkVisibility() && button.textContent === name,
  );
const click = (name: string) => buttons(name)[0]!.click();

test('one name asks once, as text, and a no holds', () => {
  const client = '<b>Evil</b>';
  const pending = { client, state: 'pending' } as const;
  showSessions({ id: '1', ...pending }, { id: '2', ...pending });
  expect(panel.el.querySelectorAll('.proc-item')).toHaveLength(1);
  expect(panel.el.querySelector('.proc-item')!.textContent).toContain(client);
  expect(document.body.dataset.assistPending).toBe('1');
  click('Refuser');
  expect(sent.map(([topic]) => topic)).toEqual(['mcp:revoke', 'mcp:revoke']);
  showSessions({ id: '3', ...pending });
  expect(panel.el.querySelectorAll('.proc-item')).toHaveLength(0);
  expect(document.body.dataset.assistPending).toBeUndefined();
});

test('a proposal is decided once, and all of them at once', () => {
  const proposal = { client: 'Cursor', kind: 'note', title: 'T', summary: '', target: 'T.md' };
  for (const id of ['p1', 'p2', 'p3'])
    eventBus.emit('mcp:proposal', { ...proposal, id, preview: id });
  const first = buttons('Accepter')[0]!;
  first.click();
  expect(buttons('Tout accepter')).toHaveLength(1);
  eventBus.emit('mcp:proposal-dropped', { id: 'p2' });
  expect(buttons('Tout accepter')).toHaveLength(0);
  click('Refuser');
  expect(sent).toEqual([
    ['mcp:decision', { id: 'p1', approved: true }],
    ['mcp:decision', { id: 'p3', approved: false }],
  ]);
});

test('rewriting notes unasked takes a second yes', async () => {
  await expect.poll(() => buttons('Auto + réécriture')).toHaveLength(1);
  click('Auto + réécriture');
  expect(sent).toEqual([]);
  click('Autoriser la réécriture');
  expect(sent).toEqual([
    ['mcp:auto', { clientKey: 'k', client: 'Cursor', level: 'all', confirmed: true }],
  ]);
  click('Déconnecter');
  await expect.poll(() => panel.el.textContent).toContain('Ça n’a pas marché. Réessaie.');
});

test('a program that took the name of another does not hide behind it', async () => {
  await expect.poll(() => buttons('Déconnecter')).toHaveLength(1);
  const active = { client: 'Cursor', state: 'active' } as const;
  showSessions({ id: '1', ...active }, { id: '2', ...active, remembered: false });
  expect(buttons('Déconnecter')).toHaveLength(2);
});
