import { expect, test } from 'vitest';
import {
  type DomainSlug,
  emptyDomainMeta,
  makeDomainFile,
} from '#features/memory/common/domains.ts';
import { applyProposal } from './apply.ts';
import { executeToolCall } from './executor.ts';
import { rememberRefusal } from './identity.ts';
import type { ToolSet } from './tool-set.ts';

test('a fact about the user is kept after a yes, and not asked again after a no', async () => {
  const files = new Map<DomainSlug, ReturnType<typeof makeDomainFile>>();
  const profile: ToolSet['profile'] = {
    read: async (slug) => files.get(slug) ?? makeDomainFile(slug, '', emptyDomainMeta()),
    async write({ slug, content, meta }) {
      files.set(slug, makeDomainFile(slug, content, meta));
    },
  };
  const tools = { profile } as ToolSet;
  const harness = { vaultRoot: '/v', approvedWrites: [], sandbox: false, webAllowed: false };
  const propose = (line: string) =>
    executeToolCall(
      { tool: 'propose_identity', params: { domain: 'tools', line } },
      harness,
      tools,
    );

  const [rust, vim] = [await propose('- Code en Rust.'), await propose('Utilise Vim')];
  if (rust.status !== 'proposal' || vim.status !== 'proposal') throw new Error('not proposed');
  expect(files.size).toBe(0);
  expect(await applyProposal(rust.proposal, tools)).toEqual({ ok: true, written: 'Outils' });
  if (vim.proposal.target.kind === 'identity') await rememberRefusal(vim.proposal.target, profile);
  expect(files.get('tools')).toMatchObject({
    content: '- Code en Rust.',
    meta: { confidence: 0.1, rejected: ['utilise vim'] },
  });
  expect(await applyProposal(rust.proposal, tools)).toMatchObject({ ok: false });
  const both = await Promise.all([propose('Écrit sur papier'), propose('Compte avec un boulier')]);
  await Promise.all(both.map((one) => 'proposal' in one && applyProposal(one.proposal!, tools)));
  expect(files.get('tools')?.content.split('\n')).toHaveLength(3);
  expect(await propose('code en rust')).toMatchObject({
    error: expect.stringMatching('already_known'),
  });
  expect(await propose('Utilise Vim !')).toMatchObject({
    error: expect.stringMatching('rejected'),
  });
});
