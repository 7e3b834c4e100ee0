import { expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { registerManagedWindow } from '#base/ui/windows/manager.ts';
import { createVaultHub } from './hub.ts';

const nothing = () => {};
const actions = {
  ...{ openNote: nothing, openNewNote: nothing, open3D: nothing },
  ...{ enterHubMode: nothing, toggleFolderTree: nothing, openSettings: nothing },
};

test('who asks for the home page sees it, whatever was open', () => {
  document.body.insertAdjacentHTML('beforeend', '<div id="note" class="on"><p></p></div>');
  const root = document.getElementById('note')!;
  registerManagedWindow({
    ...{ id: 'note', rootSelector: '#note', modalSelector: 'p', defaultSnap: 'right' },
    close: () => root.classList.remove('on'),
  });
  const hub = createVaultHub({ nodes: [], ...actions });
  onTestFinished(hub.destroy);
  document.querySelector<HTMLElement>('[data-place="today"]')!.click();
  expect(root.className).not.toContain('on');
});

test('the home page follows the notes, and keeps the focus', async () => {
  const now = Date.now() / 1000;
  const nodes = [
    { id: 'a.md', title: 'Old title', mtime: now - 60 },
    { id: '_INDEX.md', title: 'Written by Orvane itself', mtime: now },
  ];
  const hub = createVaultHub({ nodes, ...actions });
  onTestFinished(hub.destroy);
  await hub.show();
  const rows = () => [...document.querySelectorAll<HTMLButtonElement>('.dash-w-list button')];
  rows()[0]!.focus();

  nodes[0]!.title = 'New title';
  nodes.push({ id: 'b.md', title: 'Just written', mtime: now });
  eventBus.emit('graph:changed', { added: ['b.md'], removed: [] });
  expect(rows().map((row) => row.querySelector('.ui-row-t')?.textContent)).toEqual([
    'Just written',
    'New title',
  ]);
  expect(document.activeElement).toBe(rows()[1]);
});

test('whoever comes back hours later does not read what was true then', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 9), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const hub = createVaultHub({ nodes: [{ id: 'a.md', mtime: Date.now() / 1000 }], ...actions });
  onTestFinished(hub.destroy);
  await hub.show();
  const said = () => [
    document.querySelector('.vh-title span')!.textContent,
    document.querySelector('.dash-w-list .ui-row-m')!.textContent,
  ];
  const before = said();
  const row = document.querySelector('.dash-w-list button');
  vi.setSystemTime(new Date(2026, 0, 5, 20));
  for (const type of ['blur', 'focus']) window.dispatchEvent(new Event(type));
  expect(before).toEqual(['Bonjour.', expect.not.stringContaining('11')]);
  expect(said()).toEqual(['Bonsoir.', expect.stringContaining('11')]);
  expect(document.querySelector('.dash-w-list button')).toBe(row); // a click that brought them back counts
});
