import { beforeEach, expect, test, vi } from 'vitest';
import { selectOfferedTools } from '#features/commands/common/tools.ts';
import { installActionDispatcher } from '#features/commands/page/actions/offered.ts';
import { searchActions } from '#features/commands/page/actions/search.ts';
import { summarizeAppSteps } from '../loop/app-summary.ts';
import type { AgentStep } from '../loop/types.ts';
import { actionCatalogListing, withActionTools } from './app-actions.ts';
import { executeToolCall } from './executor.ts';
import type { ToolSet } from './tool-set.ts';

const ports = {
  openSettings: vi.fn(),
  openLibrary: vi.fn(),
  openNote: vi.fn(),
  trashNote: vi.fn(async () => true),
};
const tools = withActionTools({ openNote: ports.openNote } as unknown as ToolSet, {
  scope: () => 'chat',
  lang: 'fr',
});
const harness = { vaultRoot: '/v', approvedWrites: [], sandbox: false, webAllowed: false };

beforeEach(() => {
  vi.clearAllMocks();
  installActionDispatcher({ ports, formats: { 'note-path': (path) => path } });
});

async function step(tool: string, params: Record<string, string>): Promise<AgentStep> {
  const call = { tool, params };
  return { call, outcome: await executeToolCall(call, harness, tools) };
}

test('the model sees what exists, and how to run it', async () => {
  const { outcome } = await step('list_actions', { query: 'ouvre la bibliothèque' });
  expect(outcome).toMatchObject({
    observation: expect.stringContaining('(run_action ou open_panel library)'),
  });
  const missing = await step('list_actions', { query: 'fais un café' });
  expect(missing.outcome).toMatchObject({
    observation: expect.stringContaining("« fais un café » : elle n'existe pas encore"),
  });
  expect(actionCatalogListing(searchActions('ouvre la bibliothèque'))).toBeNull();
  expect(actionCatalogListing(searchActions('ouvre les clés api'))).toMatch(
    /· settings\.open\(section\?: .*\(onglet demandé : keys\)$/,
  );
});

test('only panels that exist are offered, and they open', async () => {
  const panels = tools.panels?.() ?? [];
  const [tool] = selectOfferedTools({
    route: 'vault',
    panels,
    serves: ({ name }) => name === 'open_panel',
  });
  expect(tool?.params[0]?.desc).toBe('library | settings');
  const { outcome } = await step('open_panel', { panel: 'Library' });
  expect(outcome).toMatchObject({ status: 'nav' });
  expect(ports.openLibrary).toHaveBeenCalledOnce();
  const missing = await step('open_panel', { panel: 'ingest' });
  expect(missing.outcome).toMatchObject({ error: expect.stringMatching(/valeurs : library, set/) });
});

test('what a turn did in the application needs no model to tell it', async () => {
  const opened = await step('run_action', { id: 'settings.open', params: '{"section":"keys"}' });
  const trashed = await step('run_action', { id: 'note.trash', params: '{"path":"Thé.md"}' });
  expect(ports.openSettings).toHaveBeenCalledWith('keys');
  expect(ports.trashNote).not.toHaveBeenCalled();
  expect(summarizeAppSteps([opened, trashed], '', 'fr')?.split('\n')).toEqual([
    expect.stringMatching(/Clés API/),
    expect.stringMatching(/Supprimer une note.*attend ta confirmation/),
  ]);
  await step('run_action', { id: 'note.open', path: 'Thé.md' }); // beside the id, as models write it
  expect(ports.openNote).toHaveBeenCalledWith('Thé.md');
  const unknown = await step('run_action', { id: 'coffee.make' });
  expect(unknown.outcome).toMatchObject({ error: expect.stringMatching(/^unknown_action:coffee/) });
  expect(summarizeAppSteps([opened, unknown], '', 'fr')).toBeNull();
});
