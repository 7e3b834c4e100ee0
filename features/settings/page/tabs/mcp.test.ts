import { afterEach, expect, test, vi } from 'vitest';
import type { ClientChannels } from '#contract/channels/clients.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { mcpTab } from './mcp.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('a server is added as it was typed, and a no leaves the form as it is', async () => {
  const add = vi.fn<(...args: Parameters<ClientChannels['mcp:add']>) => Promise<never>>();
  add.mockResolvedValueOnce({ ok: false, reason: 'declined' } as never);
  add.mockResolvedValueOnce({ ok: true } as never);
  const servers = [{ id: 'a', name: '<i>x</i>', connected: true }];
  globalThis.orvane = { mcp: { add, list: async () => ({ servers }) } };
  const pane = document.createElement('div');
  document.body.append(pane);
  mcpTab.render({ pane, getSettings: () => ({}) as Settings } as never);
  await expect.poll(() => pane.querySelector('.vh-mcp-item b')?.textContent).toBe('<i>x</i>');
  expect(pane.querySelector('.vh-mcp-count')!.textContent).toBe('1 serveur');

  pane.querySelector<HTMLElement>('.vh-mcp-add')!.click();
  const form = pane.querySelector('form')!;
  const error = pane.querySelector<HTMLElement>('.vh-mcp-error')!;
  const [name, command, args] = form.querySelectorAll('input');
  name!.value = '  ';
  form.requestSubmit();
  expect(error.textContent).toBe('Nom requis');
  Object.assign(name!, { value: ' files ' });
  Object.assign(command!, { value: 'npx' });
  Object.assign(args!, {
    value: ` -y  a "/Mes notes" --in='b c' /l'été /My\\ notes D:\\ \\\\n\\a\\ e `,
  });
  form.requestSubmit();
  await vi.waitFor(() => expect(add).toHaveBeenCalledTimes(1));
  expect(add).toHaveBeenLastCalledWith({
    name: 'files',
    transport: 'stdio',
    command: 'npx',
    args: ['-y', 'a', '/Mes notes', '--in=b c', "/l'été", '/My notes', 'D:\\', '\\\\n\\a\\', 'e'],
  });
  await Promise.resolve();
  expect([form.hidden, error.hidden]).toEqual([false, true]);
  form.requestSubmit();
  args!.focus();
  await expect.poll(() => form.hidden).toBe(true);
  expect(document.activeElement).toBe(pane.querySelector('.vh-mcp-add'));
  pane.remove();
});

test.each([
  ['a missing command', 'connect failed: spawn nope ENOENT', 'sa commande est introuvable'],
  ['a server that ends', 'connect failed: Connection closed', 'Connection closed'],
  ['the user’s own no', 'declined', ''],
])('a failed connection tells why: %s', async (_case, reason, told) => {
  const connect = vi.fn(async () => ({ ok: false as const, reason }));
  const list = vi.fn(async () => ({ servers: [{ id: 'a', name: 'x', connected: false }] }));
  globalThis.orvane = { mcp: { connect, list } };
  const pane = document.createElement('div');
  mcpTab.render({ pane, getSettings: () => ({}) as Settings } as never);
  await expect.poll(() => pane.querySelector('[data-act="connect"]')).toBeTruthy();
  pane.querySelector<HTMLElement>('[data-act="connect"]')!.click();
  await expect.poll(() => list.mock.calls.length).toBe(2);
  const failure = pane.querySelector<HTMLElement>('.vh-mcp-failure')!;
  await expect.poll(() => failure.hidden).toBe(told === '');
  expect(failure.textContent).toContain(told);
});
