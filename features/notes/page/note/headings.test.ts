import { expect, test } from 'vitest';
import { findHeading } from './headings.ts';

const note = document.createElement('article');
note.innerHTML = '<h2>Été &amp; hiver</h2><h3>2. Suite</h3>';

test.each([
  ['été--hiver', 'Été & hiver'],
  ['Été & hiver', 'Été & hiver'],
  ['2-suite', '2. Suite'],
  ['suite', undefined],
  ['', undefined],
])('#%s leads to %s', (name, heading) => {
  expect(findHeading(note, name)?.textContent).toBe(heading);
});
