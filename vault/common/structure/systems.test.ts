import { expect, test } from 'vitest';
import { assignFolderNumbers, organizationTreeFor } from './systems.ts';

test.each([
  ['para', 'fr', '05. Brouillons', '05. Brouillons/Publié', 6],
  ['johnny-decimal', 'en', '50. Drafts', '50. Drafts/Published', 6],
  ['gtd', 'es', '06. Borradores', '06. Borradores/Publicado', 7],
])('who writes gets drafts in %s (%s)', (system, language, folder, cluster, count) => {
  const { topFolders, clusters } = organizationTreeFor(system, language, 'writing');
  expect(topFolders).toContain(folder);
  expect(topFolders).toHaveLength(count);
  expect(topFolders).toEqual([...topFolders].sort());
  expect(clusters).toContain(cluster);
});

test('drafts that are there already are not made twice', () => {
  expect(organizationTreeFor('evergreen', 'fr', 'writing')).toEqual(
    organizationTreeFor('evergreen', 'fr', 'mixed'),
  );
});

test('research papers lie where the system keeps its references', () => {
  const { clusters } = organizationTreeFor('cornell', 'en', 'research');
  expect(clusters.slice(-3)).toEqual([
    '00. Notes/Papers',
    '00. Notes/References',
    '00. Notes/Transcripts',
  ]);
  expect(organizationTreeFor('constructor', 'xx', 'none')).toEqual(
    organizationTreeFor('para', 'fr', 'mixed'),
  );
});

test.each([
  [['00. A', '01. B', '03. C'], '02. Drafts'],
  [['100. Archive'], '010. Drafts'],
  [['Notes'], '05. Drafts'],
])('beside %j the new folder is %s', (existing, name) => {
  expect(assignFolderNumbers(existing, ['05. Drafts'], []).topFolders).toEqual([name]);
});
