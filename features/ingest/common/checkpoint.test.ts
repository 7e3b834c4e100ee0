import { expect, test } from 'vitest';
import { runThrough } from '#base/common/steps.ts';
import {
  checkpointText,
  type IngestCheckpoint,
  newCheckpoint,
  validateCheckpoint,
  withUnwritten,
} from './checkpoint.ts';
import { buildIngestIndex, familyFolders } from './index-note.ts';
import { planNotionNotes } from './placement.ts';
import { nameLinks, rewritePlannedLinks } from './planned-links.ts';
import { claim, planOf } from './testing.ts';

const folder = 'Biblio/Essai';

function checkpoint(): IngestCheckpoint {
  const titles = ['Un', 'Deux'];
  const meta = { bookCluster: 'Biblio', folderName: 'Essai', sourceTitle: 'Essai' };
  const { notes, proposals } = runThrough(
    planNotionNotes({
      notions: titles.map((title) => ({
        title,
        body: 'Voir [[Deux]].',
        claims: [claim(title)],
        aliases: [],
      })),
      images: [],
      vault: [],
      meta: { ...meta, date: '2026-03-01', lang: 'fr' },
    }),
  );
  const run = { sourceKey: 'key', vaultId: '/vault', folder, plan: planOf(...titles) };
  return newCheckpoint({ ...run, notes, proposals, passages: 1, unread: [] });
}

const read = (value: unknown) =>
  validateCheckpoint(checkpointText(value as IngestCheckpoint), 'key', '/vault', folder);

test('a run finds again what it has worked out', () => {
  expect(read(checkpoint())).toEqual(checkpoint());
  expect(validateCheckpoint(checkpointText(checkpoint()), 'key', '/other', folder)).toBeNull();
  expect(validateCheckpoint('# Mine', 'key', '/vault', folder)).toBeNull();
});

test.each<[string, (found: IngestCheckpoint) => void]>([
  [
    'a path that leaves the folder',
    ({ notes }) => void (notes[0]!.planned.path = `${folder}/../x.md`),
  ],
  [
    'an idea in two places',
    ({ plan }) => void plan.exclusions.push({ claimId: 'c1', reason: 'x' }),
  ],
  ['an idea in none', ({ plan }) => void plan.concepts.pop()],
  ['a note written without a receipt', ({ notes }) => void (notes[0]!.state = 'created')],
  ['an index elsewhere', (found) => void (found.indexPath = `${folder}/Journal.md`)],
  ['no ideas at all', ({ plan }) => void (plan.evidence = null as never)],
])('a state with %s is refused', (_case, damage) => {
  const found = checkpoint();
  damage(found);
  expect(read(found)).toBeNull();
});

test('of a run that only kept that some notes hold bare ideas, their texts tell which', () => {
  const found = checkpoint();
  delete found.unwritten;
  found.plan.notices = ['synthesis-fallback'];
  for (const note of found.notes) note.receipt = { path: note.planned.path, content: '' };
  found.notes[0]!.planned.content = '# Un\n\nUn, dit le texte.\n';
  const bare = { unwritten: ['n-c1'], plan: { notices: [] } };
  expect(withUnwritten(found)).toMatchObject(bare);
  expect(withUnwritten({ ...found, unwritten: [] })).toMatchObject(bare); // kept, but not of all notes
  found.plan.notices = [];
  expect(withUnwritten(found).unwritten).toEqual([]);
});

test('a link to a note that does not stand yet is plain words until it does', () => {
  const { notes } = checkpoint();
  const content = '---\nlinks:\n  - "[[Deux]]"\n---\n[[Deux|elle]] [[Deux#a]] [[Autre]]';
  expect(rewritePlannedLinks(content, notes)).toBe('---\nlinks: []\n---\nelle Deux [[Autre]]');
  notes[1]!.receipt = { path: `${folder}/Deux (2).md`, content: '' };
  expect(rewritePlannedLinks(content, notes)).toBe(
    `---\nlinks:\n  - "[[${folder}/Deux (2)]]"\n---\n[[${folder}/Deux (2)|elle]] [[${folder}/Deux (2)#a]] [[Autre]]`,
  );
});

test('a link in the text shows the name of its note', () => {
  const links = '---\nlinks:\n  - "[[a/Un]]"\n---\n';
  expect(nameLinks(`${links}[[a/Un]] [[a/Un|un]] [[Un]] ![[a/b.png]]`)).toBe(
    `${links}[[a/Un|Un]] [[a/Un|un]] [[Un]] ![[a/b.png]]`,
  );
});

test('the index names what stands, what is missing, and what proves it', () => {
  const found = checkpoint();
  found.notes[0]!.receipt = { path: `${folder}/Un.md`, content: '' };
  found.plan.evidence[0]!.verified = [{ text: 'Mot pour mot.', page: 3 }];
  const index = buildIngestIndex(found);
  expect(index).toContain('- [[Biblio/Essai/Un|Un]]\n- Deux (Écriture en attente)');
  expect(index).toContain('#### c1 · Un\n\nUn, dit le texte.\n\n> Mot pour mot. · p. 3');
});

test('only a source with many concepts has folders for its families', () => {
  const plan = planOf(...Array.from({ length: 21 }, (_, at) => `T${at}`));
  plan.concepts.forEach((concept, at) => {
    concept.family = ['Corps: vie', 'Esprit', '_caché'][at % 3]!;
  });
  expect(new Set(familyFolders(plan).values())).toEqual(new Set(['Corps vie', 'Esprit']));
  expect(familyFolders({ ...plan, concepts: plan.concepts.slice(1) }).size).toBe(0);
});
