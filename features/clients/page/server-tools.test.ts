/*
 * Takes one tool of a stubbed server through its whole life: loaded into the catalogue, recognised
 * in a question, proposed, confirmed and gone again. The bridge is replaced by a global stub,
 * while dispatcher, catalogue and event bus are the real ones. The order matters, since the
 * dispatcher needs its port before the action can run, and the token of the proposal is what the
 * confirmation uses up.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { detectAppRequest } from '#features/assistant/page/request/app-request.ts';
import { actionResultText } from '#features/commands/page/action-texts.ts';
import { findAction } from '#features/commands/page/actions/catalogue.ts';
import { installActionDispatcher } from '#features/commands/page/actions/offered.ts';
import { confirmAppAction, dispatchAppAction } from '#features/commands/page/dispatch.ts';
import { askServerTool, followServerTools } from './server-tools.ts';

test('a tool of a connected server is found by its name, and used after a yes', async () => {
  const server = { id: 'mcp-1', name: 'Météo', connected: true };
  const properties = { city: { type: 'string' }, days: { type: 'array' } };
  const inputSchema = { type: 'object', properties, required: ['city'] };
  const call = vi.fn(async () => ({
    ok: true as const,
    result: { content: [{ type: 'text', text: 'Il pleut.' }] },
  }));
  const tools = async () => ({ ok: true as const, tools: [{ name: 'weather', inputSchema }] });
  // list hands out the same server object each time, so changing its connected field below is
  // enough for the next load to see it.
  vi.stubGlobal('orvane', { mcp: { list: async () => ({ servers: [server] }), tools, call } });
  onTestFinished(() => void vi.unstubAllGlobals());
  installActionDispatcher({ ports: { askServerTool } });
  followServerTools();
  // followServerTools starts loading without returning a promise, so the catalogue has to be
  // polled. "Météo" has become "meteo" in the id.
  await expect.poll(() => findAction('meteo.weather')).toBeTruthy();
  expect(detectAppRequest('Quel temps annonce Météo ?', 'fr').kind).toBe('request');

  // days is an array in the schema, so it is given as JSON text here and must reach the server as
  // a real list.
  const params = { city: 'Paris', days: '[1,2]' };
  const asked = await dispatchAppAction('meteo.weather', params, { surface: 'kivo' });
  expect(call).not.toHaveBeenCalled();
  const token = asked.status === 'pending' ? asked.pending.token : '';
  expect(actionResultText(await confirmAppAction(token, 'kivo'))).toContain('Il pleut.');
  const args = { city: 'Paris', days: [1, 2] };
  expect(call).toHaveBeenCalledWith({ id: 'mcp-1', tool: 'weather', args });

  // The event carries no data about servers; it only makes the list be read anew.
  server.connected = false;
  eventBus.emit('mcp:servers', {});
  await expect.poll(() => findAction('meteo.weather')).toBeNull();
});
