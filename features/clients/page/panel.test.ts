/*
 * Mounts the assistants panel on the real event bus and storage and drives it as a user would:
 * events come in, buttons are clicked by their French labels, and the tests look at the text, the
 * badge on the body and the events that went out. The port to the clients is faked. Each test gets
 * a new panel, already open, whose clients arrive a little later, so tests that need the Cursor
 * row poll for it first. What the panel sends on four topics is collected in `sent`, in order.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { BusTopic } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import {
  emitProcessAuth,
  emitProcessDone,
  emitProcessHarness,
  emitProcessLoop,
  emitProcessRule,
  emitProcessStart,
} from '#base/page/process-events.ts';
import { writeStoredJson } from '#base/page/storage/index.ts';
import type { AssistantClient } from '#contract/channels/clients.ts';
import { createMcpCaptureSource } from '#features/review/page/proposals/captures.ts';
import { mountAssistantsPanel } from './panel.ts';
import type { McpSessionSummary } from './session-list.ts';

const cursor: AssistantClient = {
  id: 'cursor',
  name: 'Cursor',
  detected: true,
  installed: true,
  clientKey: 'k',
};
/**
 * The error of `disconnect` is not 'declined', so the panel marks the client as failed and shows
 * the message that the test about the second yes waits for.
 */
const port = {
  list: async () => [cursor],
  connect: vi.fn(async () => ({ ok: true as const })),
  disconnect: vi.fn(async () => ({ ok: false as const, error: 'EACCES' })),
};

let clientsAllowed: boolean;
let panel: ReturnType<typeof mountAssistantsPanel>;
let sent: [topic: BusTopic, payload: unknown][];
let unsubscribe: (() => void)[];

beforeEach(() => {
  localStorage.clear();
  sent = [];
  clientsAllowed = true;
  const topics = ['mcp:grant', 'mcp:revoke', 'mcp:auto', 'mcp:decision'] as const;
  unsubscribe = topics.map((topic) =>
    eventBus.on(topic, (payload) => void sent.push([topic, payload])),
  );
  panel = mountAssistantsPanel({
    clients: port,
    captures: createMcpCaptureSource(),
    openCaptures: vi.fn(),
    webAllowed: () => false,
    clientsAllowed: () => clientsAllowed,
  });
  panel.open();
});
// A panel left alive would keep drawing from the shared bus and overwrite the badge on the body in
// the next test.
afterEach(() => {
  panel.destroy();
  for (const stop of unsubscribe) stop();
});

/**
 * Replaces the whole list, as the panel takes each 'mcp:sessions' as the full state: a call
 * without arguments leaves nobody. The defaults describe a remembered session that may only read.
 */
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
  expect(panel.el.querySelectorAll('.proc-todo-list > li')).toHaveLength(1);
  expect(panel.el.querySelector('.proc-todo-list > li')!.textContent).toContain(client);
  expect(document.body.dataset.assistPending).toBe('1');
  click('Refuser');
  // Both sessions are revoked by one click, and since the panel keeps the refused name, session 3
  // stays out of the list despite its new id.
  expect(sent.map(([topic]) => topic)).toEqual(['mcp:revoke', 'mcp:revoke']);
  showSessions({ id: '3', ...pending });
  expect(panel.el.querySelectorAll('.proc-todo-list > li')).toHaveLength(0);
  expect(document.body.dataset.assistPending).toBeUndefined();
});

test('many greetings bring one notice, and no offer that has no effect', () => {
  const told: string[] = [];
  onTestFinished(eventBus.on('toast:info', ({ message }) => void told.push(message)));
  const greet = (count: number, hasKey = false) =>
    showSessions(
      ...Array.from({ length: count }, (_, at) => {
        return { id: `${at}`, client: `Bot ${at}`, state: 'pending', hasKey } as const;
      }),
    );
  // Lists of 1 to 4 names: the notice comes with the first, and the rest arrive while somebody is
  // already asking.
  for (let count = 1; count < 5; count++) greet(count);
  expect(told).toEqual(['Bot 0 demande à se connecter']);
  expect(buttons('Tout autoriser (auto)')).toHaveLength(0);
  // An empty list ends the asking. The next request gets a new number in its notice key, so even
  // the same name, Bot 0, is told again.
  greet(0);
  greet(1, true);
  expect(told).toHaveLength(2);
  expect(buttons('Tout autoriser (auto)')).toHaveLength(1);
});

test('a proposal is decided once, and all of them at once', () => {
  const proposal = { client: 'Cursor', kind: 'note', title: 'T', summary: '', target: 'T.md' };
  for (const id of ['p1', 'p2', 'p3'])
    eventBus.emit('mcp:proposal', { ...proposal, id, preview: id });
  const first = buttons('Accepter')[0]!;
  first.click();
  // p2 and p3 remain, enough for the button, which needs two. Dropping p2 leaves one, and the
  // button goes.
  expect(buttons('Tout accepter')).toHaveLength(1);
  eventBus.emit('mcp:proposal-dropped', { id: 'p2' });
  expect(buttons('Tout accepter')).toHaveLength(0);
  click('Refuser');
  expect(sent).toEqual([
    ['mcp:decision', { id: 'p1', approved: true }],
    ['mcp:decision', { id: 'p3', approved: false }],
  ]);
});

test('a request that comes first does not get the yes that was meant for another', () => {
  const proposal = { client: 'Cursor', kind: 'note', title: 'T', summary: '', target: 'T.md' };
  eventBus.emit('mcp:proposal', { ...proposal, id: 'p1', preview: '' });
  buttons('Accepter')[0]!.focus();
  // Requests stand before proposals, so the item of Evil lands above the focused button. The click
  // must still reach p1, and no 'mcp:grant' may be sent.
  showSessions({ id: '1', client: 'Evil', state: 'pending' });
  expect(panel.el.querySelector('.proc-todo-list')!.textContent).toMatch(/Evil.*Cursor/s);
  (document.activeElement as HTMLElement).click();
  expect(sent).toEqual([['mcp:decision', { id: 'p1', approved: true }]]);
});

test('rewriting notes unasked takes a second yes', async () => {
  await expect.poll(() => buttons('Auto + réécriture')).toHaveLength(1);
  click('Auto + réécriture');
  // The first click only opens the question. No session is active, so the yes is then sent for the
  // client's key 'k' and not for a session id.
  expect(sent).toEqual([]);
  click('Autoriser la réécriture');
  expect(sent).toEqual([
    ['mcp:auto', { clientKey: 'k', client: 'Cursor', level: 'all', confirmed: true }],
  ]);
  click('Déconnecter');
  await expect.poll(() => panel.el.textContent).toContain("Ça n'a pas marché. Réessaie.");
});

test('a program that took the name of another does not hide behind it', async () => {
  await expect.poll(() => buttons('Déconnecter')).toHaveLength(1);
  const active = { client: 'Cursor', state: 'active' } as const;
  // Both carry the name of the installed client; each gets a row of its own and so its own button,
  // 2 in all.
  showSessions({ id: '1', ...active }, { id: '2', ...active, remembered: false });
  expect(buttons('Déconnecter')).toHaveLength(2);
});

test('nobody seems connected while the settings let no assistant in', async () => {
  await expect.poll(() => panel.el.textContent).toContain('✓ prêt');
  // Cursor goes through the row of a known client, Other through that of a stranger.
  // `clientsAllowed` is read during a redraw, so it has to change before the sessions are sent.
  for (const client of ['Cursor', 'Other']) {
    clientsAllowed = true;
    showSessions({ id: '1', client, state: 'active' });
    expect(panel.el.textContent).toContain('✓ connecté');
    clientsAllowed = false;
    showSessions({ id: '1', client, state: 'active' });
    expect(panel.el.textContent).not.toContain('✓');
    expect(panel.el.textContent).toContain('accès coupé dans les réglages');
  }
});

test('what Kivo does and may touch is told while it works', () => {
  const said = (part: string) =>
    panel.el.querySelector(`.proc-${part}`)!.textContent.replaceAll('\u00a0', ' ');
  expect(said('progress')).toBe('Aucune tâche en cours');
  emitProcessHarness({ approvedWrites: ['A.md', 'B.md'], webAllowed: true });
  emitProcessStart('Page <b>Kivo</b>');
  expect([said('writes'), said('web')]).toEqual(['2 écritures validées', 'Web autorisé']);
  expect(said('progress')).toBe('Tâche : Page <b>Kivo</b>');
  emitProcessLoop(2, 3, { status: 'FAIL', reason: 'vide' });
  emitProcessRule('vide');
  expect([said('progress'), said('rule')]).toEqual([
    'Essai 2/3 — à reprendre',
    'Nouvelle règle : vide',
  ]);
  // After the end the settings count again: the mount said false for the web, although the task
  // was allowed to use it.
  emitProcessDone('3 étapes');
  expect([said('progress'), said('web')]).toEqual(['Terminé — 3 étapes', 'Web désactivé']);
});

test('what was refused to Kivo opens the panel, and is allowed once', () => {
  const authorized = vi.fn();
  unsubscribe.push(eventBus.on('process:authorized', authorized));
  panel.close();
  emitProcessAuth('web', 'a.org', 'web éteint', 'demander');
  expect([panel.isOpen(), document.body.dataset.assistPending]).toEqual([true, '1']);
  const allow = buttons('Autoriser le web')[0]!;
  allow.click();
  allow.click();
  expect(authorized).toHaveBeenCalledExactlyOnceWith({
    kind: 'web',
    target: 'a.org',
    reason: 'web éteint',
    suggestion: 'demander',
  });
  expect(document.body.dataset.assistPending).toBeUndefined();
  // This refused write offers no visible button to allow it, and closing the panel takes the item
  // out of the count.
  emitProcessAuth('write', 'A.md', 'hors des chemins', 'demander');
  expect(buttons('Autoriser cette écriture').filter((button) => !button.hidden)).toEqual([]);
  panel.close();
  expect(document.body.dataset.assistPending).toBeUndefined();
});

test('a decision about a routine that could not be written can be tried again', async () => {
  // The call being made is already counted, so the first answer sees a length of 1 and fails, and
  // the second sees 2 and succeeds.
  const reject = vi.fn(async () => ({ ok: reject.mock.calls.length > 1 }));
  vi.stubGlobal('orvane', { card: { reject } });
  onTestFinished(() => void vi.unstubAllGlobals());
  const routine = { id: 'log', title: 'Journal', trigger: 'chaque jour', steps: ['- Noter'] };
  writeStoredJson('ACTION_QUEUE', { items: [{ ...routine, createdAt: Date.now() }] });
  eventBus.emit('process:propose-card', { slug: 'log', ...routine });
  buttons('Refuser')[0]!.focus();
  click('Refuser');
  await expect.poll(() => buttons('Réessayer')).toHaveLength(1);
  expect(document.activeElement).toBe(buttons('Réessayer')[0]);
  click('Réessayer');
  await expect.poll(() => document.body.dataset.assistPending).toBeUndefined();
  expect(reject).toHaveBeenCalledTimes(2);
});
