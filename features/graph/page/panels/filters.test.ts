import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { saveColorGroups } from '#vault/page/color-groups.ts';
import { hidePath, unhidePath } from '#vault/page/hidden-paths.ts';
import { createFilterRail } from './filter-rail.ts';
import { createQuickActions } from './quick-actions.ts';

beforeEach(() => {
  localStorage.clear();
  document.body.innerHTML =
    '<div id="stage"></div><button id="b">b</button><button id="tb-filter-toggle"></button><input id="i">';
});

const now = Date.now() / 1000;
const NOTES = [
  { id: 'Work/Plan.md', title: 'Plan', tags: ['ia'], mtime: now - 100 },
  { id: 'Work/Old.md', title: 'L’Été', tags: [], mtime: now - 40 * 86_400 },
  { id: 'Home/Tea.md', title: 'Maria', tags: [], mtime: now - 5 * 86_400 },
  { id: 'Hidden.md', title: 'Hidden', tags: ['ia'], mtime: now },
];

test('filters combine, and never show what the user hid', async () => {
  saveColorGroups([
    { id: 'w', name: 'Work', color: '#112233', members: ['Work/'] },
    { id: 'h', name: 'Home', color: '#445566', members: ['Home/'] },
  ]);
  hidePath('Hidden.md');
  const meshes = new Map(
    NOTES.map(({ id }) => [id, { visible: id !== 'Hidden.md', userData: {} }]),
  );
  const clusters = new Map([['Work', { key: 'Work', ids: ['Work/Plan.md', 'Work/Old.md'] }]]);
  const rail = createFilterRail({ nodes: NOTES, meshes, clusters });
  const shown = () => NOTES.flatMap(({ id, title }) => (meshes.get(id)!.visible ? title : []));
  const find = <Kind extends HTMLElement>(selector: string) =>
    document.querySelector<Kind>(`#filter-rail ${selector}`)!;
  rail.open();
  expect(find('.fr-count').textContent).toMatch(/^3 \/ 3/);

  await userEvent.fill(find('.fr-query'), 'IA');
  await expect.poll(shown).toEqual(['Plan', 'Maria']);
  await userEvent.fill(find('.fr-query'), "l'été");
  await expect.poll(shown).toEqual(['L’Été']);
  await userEvent.fill(find('.fr-query'), 'ia');
  await expect.poll(shown).toEqual(['Plan', 'Maria']);
  find('[data-group="h"]').click();
  expect(shown()).toEqual(['Plan']);
  find('[data-group="w"]').click(); // none chosen filters nothing
  expect(shown()).toEqual(['Plan', 'Maria']);
  find('.fr-reset').click();
  find('[data-days="7"]').click();
  expect(shown()).toEqual(['Plan', 'Maria']);
  rail.close();
  const door = document.getElementById('tb-filter-toggle')!;
  expect(door.ariaPressed).toBe('true'); // they hold while nobody sees them
  unhidePath('Hidden.md');
  expect(shown()).toEqual(['Plan', 'Maria', 'Hidden']);
  find('.fr-reset').click();
  expect([shown().length, door.ariaPressed]).toEqual([4, 'false']);
});

test('Space shows what to do next, unless somebody else has a use for it', async () => {
  const done: string[] = [];
  const note = (name: string) => () => void done.push(name);
  const state = { heatmapMode: false, selectedId: 'Projects/Plan Q3.md' as string | null };
  const panel = createQuickActions({
    state,
    actions: { openSelectedInReader: note('open'), clearSelection: note('clear') },
  });
  for (const id of ['b', 'i']) {
    document.getElementById(id)!.focus();
    await userEvent.keyboard(' ');
    expect(panel.isOpen()).toBe(false);
  }
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard(' ');
  expect(document.querySelector('.qa-context')!.textContent).toContain('Plan Q3');
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{Enter}');
  await userEvent.keyboard(' 1');
  expect(done).toEqual(['clear', 'open']);
  await userEvent.keyboard(' 7{Escape}');
  expect([panel.isOpen(), done.length]).toEqual([false, 2]);
});
