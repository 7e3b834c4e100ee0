import { expect, test } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import { renderFootnote } from './aids.ts';

test('what buttons and lines around the text say is none of the words of a note', () => {
  setLanguage('en');
  const content = document.createElement('div');
  content.innerHTML = `<div class="privacy-line">Stays private <button>Allow</button></div>
    <p>Two words <span class="zv-mini">Leaf</span></p>
    <figure class="zv-figure"><button>Draw again</button></figure>
    <figure class="qz-place"><button>Take the quiz</button></figure>`;
  const footnote = document.createElement('div');
  renderFootnote(footnote, content, undefined, new Map());
  expect(footnote.textContent).toBe('2 words·0 backlinks');
});

test.each([
  ['lines', '<p>My idea<br>and more</p>', 4],
  ['items', '<ul><li>one</li><li>two<ul><li>three</li></ul></li></ul>', 3],
  ['paragraphs of a quotation', '<blockquote><p>one</p><p>two</p></blockquote>', 2],
])('the last word of %s is not one with the next', (_case, html, words) => {
  setLanguage('en');
  const content = document.createElement('div');
  content.innerHTML = html;
  const footnote = document.createElement('div');
  renderFootnote(footnote, content, undefined, new Map());
  expect(footnote.textContent).toBe(`${words} words·0 backlinks`);
});
