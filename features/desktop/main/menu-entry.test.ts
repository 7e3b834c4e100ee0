import { expect, test } from 'vitest';
import { menuEntry } from './menu-entry.ts';

test('the menu finds Orvane wherever it was unpacked', () => {
  const entry = menuEntry('/home/jo/My 100% $ap\\ps/orvane', '/home/jo/My apps/icon.png');
  expect(entry).toContain('\nExec=sh "/home/jo/My 100%% \\\\$ap\\\\\\\\ps/orvane"\n');
  expect(entry).toContain('\nIcon=/home/jo/My apps/icon.png\n');
});
