import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { LlmMessage } from '#features/models/common/types.ts';
import { openTestVault } from '#vault/main/registry/testing.ts';
import { IDENTITY_PATH } from '../common/identity.ts';
import { initIdentityLayer, injectIdentityReport } from './identity.ts';

const LOCAL = { hosted: false, hostedOptIn: false };
const HOSTED = { hosted: true, hostedOptIn: false };
const FILES = {
  [IDENTITY_PATH]: JSON.stringify({ version: 2, user: `- u${'x'.repeat(1500)}` }),
  '.orvane/domains/style.json': '{"domain":"style","content":"Sobre."}',
  '.orvane/domains/tools.json': '{',
  '.orvane/cards/revue.json': '{"card":"revue","trigger":"chaque semaine","steps":["trier"]}',
};

function requestFor(content: string) {
  const messages: LlmMessage[] = [{ role: 'user', content }];
  return { tier: 'synthesis', identity: undefined, messages };
}

test('a call carries the profile and what the request evokes', async () => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  const { root } = await openTestVault(FILES);
  initIdentityLayer(root);
  const request = requestFor('La mise en page de ma semaine');
  const systemOf = async () => {
    const { opts } = await injectIdentityReport(request, LOCAL);
    return opts.messages[0]!.content;
  };
  const system = await systemOf();
  expect(system.match(/^(?:You are|---).*/gm)).toEqual([
    'You are Kivo, the intelligence of ORVANE, created by QUENDRAVIL.',
    '--- USER — who you are working for ---',
    '--- DOMAIN: Style (style) — what you know about this person ---',
    '--- PROCESS CARD: revue (revue) — how this person runs this routine ---',
  ]);
  expect(await systemOf()).toBe(system);
  expect(warned).toHaveBeenCalledTimes(1); // once for what was cut, not at each call
  await writeFile(join(root, IDENTITY_PATH), '{"version":3}');
  expect(await systemOf()).toMatch(/^--- DOMAIN/);
});

test('a page is told the style, however many other words its notes hold', async () => {
  const domains = ['style', 'tools', 'goals', 'needs'].map((domain) => [
    `.orvane/domains/${domain}.json`,
    JSON.stringify({ domain, content: `Mon ${domain}.` }),
  ]);
  initIdentityLayer((await openTestVault(Object.fromEntries(domains))).root);
  const notes = 'Un objectif, un projet, un logiciel, un outil, un besoin, une aide.';
  const profile = { request: 'Une page sur mon projet', domains: ['style'] };
  const { opts } = await injectIdentityReport({ ...requestFor(notes), profile }, LOCAL);
  expect(opts.messages[0]!.content.match(/Mon \w+/g)).toEqual(['Mon goals', 'Mon style']);
});

test('the hosted AI learns nothing without a yes, and the caller hears of it', async () => {
  initIdentityLayer((await openTestVault(FILES)).root);
  vi.spyOn(console, 'warn').mockReturnValue();
  const request = requestFor('x');
  expect(await injectIdentityReport(request, HOSTED)).toEqual({
    opts: request,
    skipped: 'hosted_no_optin',
  });
  initIdentityLayer((await openTestVault()).root);
  expect(await injectIdentityReport(request, HOSTED)).toEqual({ opts: request });
});
