import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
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

test('by keyboard, the way to the name of a group does not lead through every folder', async () => {
  const notes = ['A/a.md', 'B/b.md', 'C/c.md', 'D/d.md'].map((id) => ({ id }));
  const panel = createColorGroupsPanel({ notes: () => notes });
  onTestFinished(panel.destroy);
  panel.open();
  document.querySelector<HTMLElement>('[data-action="add-group"]')!.click();
  const focused = () => (document.activeElement as HTMLElement).dataset.slot;
  await expect.poll(focused).toBe('sel-name');
  document.querySelector<HTMLElement>('[data-slot="tree-search"]')!.focus();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}{ArrowDown}{Enter}{Tab}{Tab}Two');
  expect(document.querySelector('[data-slot="sel-count"]')!.textContent).toBe('2');
  expect(document.querySelector<HTMLInputElement>('[data-slot="sel-name"]')!.value).toBe('Two');
});
