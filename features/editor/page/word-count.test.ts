import { expect, test, vi } from 'vitest';
import { openEditor } from './testing.ts';
import { countLineWords, type WordCount } from './word-count.ts';

test.each([
  ['- [ ] buy milk', 2],
  ['## Title ##', 1],
  ['> [!note] Title here', 2],
  ['| a | b |', 2],
  ['| --- | :-: |', 0],
  ['[[Some note|alias words]]', 2],
  ['![alt text](a.png) text', 1],
  ['[two words](https://a.b "no title")', 2],
  ['```js', 0],
  ['* * *', 0],
  ['a - b', 3],
])('%s has so many words: %i', (line, words) => {
  expect(countLineWords(line)).toBe(words);
});

test('a long line of brackets does not stop the window', () => {
  const start = performance.now();
  for (const opening of ['[', '![', '[[a|', '<']) countLineWords(opening.repeat(100_000));
  expect(performance.now() - start).toBeLessThan(2000); // it took minutes
});

test('the count follows every edit, and the selection', () => {
  const onWordCount = vi.fn<(count: WordCount) => void>();
  const editor = openEditor('---\ntitle: A b c\n---\nHello world', { onWordCount });
  const last = () => onWordCount.mock.lastCall?.[0];
  expect(last()).toEqual({ words: 2, selected: null });

  const { length } = editor.view.state.doc;
  editor.view.dispatch({
    changes: [
      { from: 21, insert: 'one\n' },
      { from: length, insert: ' !' },
    ],
  });
  expect(last()).toEqual({ words: 4, selected: null });
  editor.view.dispatch({ selection: { anchor: 8, head: 30 } });
  expect(last()?.selected).toBe(2);
  editor.setValue('a\nb');
  expect(last()).toEqual({ words: 2, selected: null });
  const reports = onWordCount.mock.calls.length;
  editor.view.dispatch({ changes: { from: 0, to: 1, insert: 'ab' } });
  expect(onWordCount.mock.calls.length, 'nothing new to tell').toBe(reports);
});
