import { expect, onTestFinished, test } from 'vitest';
import { createColorGroup } from '#vault/page/color-groups.ts';
import { createColorGroupsPanel } from './panel.ts';

test('each opening counts the notes that are there then', () => {
  const notes = [{ id: 'Tea/oolong.md' }];
  const panel = createColorGroupsPanel({ notes: () => notes });
  onTestFinished(panel.destroy);
  const count = () => document.querySelector('.cgp-card-meta')!.textContent;
  createColorGroup({ name: 'Drinks', color: '#4A78B0', members: ['Drinks/'] });
  panel.open();
  expect(count()).toContain('0 note');
  panel.close();
  notes.splice(0, 1, { id: 'Drinks/oolong.md' }, { id: 'Drinks/sencha.md' });
  panel.open();
  expect(count()).toContain('2 notes');
});

test('the index of the vault is no note that one could put into a group', () => {
  const panel = createColorGroupsPanel({ notes: () => [{ id: '_INDEX.md' }, { id: 'Tea.md' }] });
  onTestFinished(panel.destroy);
  panel.open();
  const { textContent } = document.querySelector('.cgp-tree')!;
  expect(textContent).toContain('Tea');
  expect(textContent).not.toContain('_INDEX');
});
