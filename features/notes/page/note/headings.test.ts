import { expect, test } from 'vitest';
import { findHeading, headingText } from './headings.ts';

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

test('a formula that is drawn reads as it was written', () => {
  const heading = document.createElement('h2');
  heading.innerHTML = 'Order of <span class="zr-math" data-tex="S_3"><i>S3</i><i>S_3</i></span>';
  expect(headingText(heading)).toBe('Order of $S_3$');
});
