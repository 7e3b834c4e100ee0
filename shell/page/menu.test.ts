import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestShell, type TestShell } from '../testing.ts';
import type { ManagedWindow } from '../windows/window.ts';

let desk: TestShell;
beforeAll(async () => {
  desk = await startTestShell();
});
afterAll(() => desk.end());

test('a menu opened by key has the focus that screen readers follow, and gives it back', async () => {
  const window = await desk.open('<button autofocus>Tea</button>');
  const { tell } = (window as ManagedWindow).page!;
  const press = (key: string, windowsVirtualKeyCode: number) =>
    tell('Input.dispatchKeyEvent', { type: 'rawKeyDown', key, windowsVirtualKeyCode });
  const focused = async () => {
    const { nodes } = await tell('Accessibility.getFullAXTree', {});
    const has = nodes.findLast(({ properties }) =>
      properties?.some(({ name, value }) => name === 'focused' && value.value),
    );
    return `${has?.role?.value} ${has?.name?.value}`.trim();
  };
  await press('Shift', 16);
  const items = [
    { id: 'open', label: 'Open' },
    { id: 'delete', label: 'Delete' },
  ];
  const chosen = desk.shell.popUpMenu(items, window);
  await expect.poll(focused).toBe('menu');
  const expression = `'passing' in document.activeElement.dataset`; // an editor closes for what stays
  expect((await tell('Runtime.evaluate', { expression })).result.value).toBe(true);
  await press('ArrowDown', 40);
  await expect.poll(focused).toBe('menuitem Open');
  await press('ArrowDown', 40);
  await expect.poll(focused).toBe('menuitem Delete');
  await press('Enter', 13);
  expect(await chosen).toBe('delete');
  await expect.poll(focused).toBe('button Tea');
});
