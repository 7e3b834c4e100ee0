import { expect, test } from 'vitest';
import { validateGraphJson, validateSiteJson } from './site-format.ts';

const note = { id: 'A.md', file: 'notes/n00001.md', slug: 'a/b-2' };
const site = { v: 1, title: 'T', description: '', lang: 'fr', notes: [note] };

test.each([
  ['a site', site, undefined],
  ['a list', [site], 'site.json invalide'],
  ['another version', { ...site, v: 2 }, 'site.json invalide'],
  ['another language', { ...site, lang: 'de' }, 'site.json : langue invalide'],
  ['no notes', { ...site, notes: {} }, 'site.json : notes absentes'],
  ['a note without id', { ...site, notes: [{ ...note, id: 1 }] }, 'site.json : note invalide'],
  [
    'a file elsewhere',
    { ...site, notes: [{ ...note, file: '../n00001.md' }] },
    'site.json : chemin inattendu',
  ],
  [
    'a slug with an empty part',
    { ...site, notes: [{ ...note, slug: 'a//b' }] },
    'site.json : chemin inattendu',
  ],
  ['a note twice', { ...site, notes: [note, note] }, 'site.json : identifiant en double'],
])('%s', (_case, value, error) => {
  if (error === undefined) expect(validateSiteJson(value)).toBe(value);
  else expect(() => validateSiteJson(value)).toThrow(error);
});

test.each([
  ['a graph', { nodes: [{ id: 'A.md', title: 'A' }], edges: [] }, undefined],
  ['no edges', { nodes: [] }, 'graph.json invalide'],
  ['an unknown note', { nodes: [{ id: 'B.md', title: 'B' }], edges: [] }, 'nœud invalide'],
  ['a link to nowhere', { nodes: [], edges: [{ source: 'A.md', target: 'B.md' }] }, 'arête'],
])('%s of the site', (_case, value, error) => {
  const known = validateSiteJson(site);
  if (error === undefined) expect(validateGraphJson(value, known)).toBe(value);
  else expect(() => validateGraphJson(value, known)).toThrow(error);
});
