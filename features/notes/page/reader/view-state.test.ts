import { expect, test } from 'vitest';
import { tellPage } from '#base/page/page-events.ts';
import {
  createViewStateMemory,
  measureViewState,
  parseViewStates,
  restoredScrollTop,
  touchViewState,
  type ViewState,
} from './view-state.ts';

const scrolled = (scrollTop: number, scrollHeight: number) => ({
  scrollTop,
  scrollHeight,
  clientHeight: 500,
});

test.each([
  ['as long as before', 2500, 1200],
  ['shorter: as far down as before', 1500, 600],
  ['on one page now', 400, 0],
])('a note that is %s comes back at its place', (_case, height, top) => {
  const state = measureViewState(scrolled(1200, 2500));
  expect(restoredScrollTop(state, scrolled(0, height))).toBe(top);
});

test('the notes touched last are remembered, whatever was stored', () => {
  const place: ViewState = { top: 1, ratio: 0 };
  const stored = {
    order: ['a', 'b', 'a', 7, 'gone', 'bad', 'constructor'],
    values: { a: place, b: place, bad: { top: -1, ratio: 0 } },
  };
  const states = parseViewStates(stored);
  expect([...states.keys()]).toEqual(['b', 'a']);
  touchViewState(states, 'c', place, 2);
  expect([...states.keys()]).toEqual(['a', 'c']);
  expect(parseViewStates('nonsense').size).toBe(0);
});

test('a renamed note keeps its place', () => {
  const [root, content] = [document.createElement('div'), document.createElement('div')];
  const id = () => 'A/old.md';
  let cursor: number | null = 7;
  const memory = createViewStateMemory({
    root,
    content,
    currentId: id,
    loadedId: id,
    cursor: () => cursor,
  });
  memory.save('A/old.md');
  cursor = null; // the editor closed, to open again at the new path
  tellPage('orvane:note-renamed', { oldPath: 'A', newPath: 'B' });
  memory.save('A/old.md');
  expect([memory.cursorFor('B/old.md'), memory.cursorFor('A/old.md')]).toEqual([7, undefined]);
});
