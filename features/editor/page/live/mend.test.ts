import { forceParsing } from '@codemirror/language';
import { expect, test } from 'vitest';
import { openEditor } from '../testing.ts';

type Editor = ReturnType<typeof openEditor>;

const NOTE = `---
title: Clocks
---
# Hours

Three rooms, **one** question: who owns the *hour*?
past [[Huygens]] and \`atom\`
## Tight

- [ ] Borrow the [regulator](https://museum.example)
- [x] Choose the light
  below it

1. one
2. two

> a quote
> of two lines

> [!steps]
> 1. a
> 1. b

\`\`\`js
const period = 2;

\`\`\`
Title
---

***

The end`;

/** What people type, paste and take away, much of which makes another block of the text around it. */
const TYPED = [
  ...['a', ' ', '\n', '\n\n', '#', '- ', '> ', '`', '```', '*', '**', '---'],
  ...['$$', '[', '\\[', '\\]'],
];

test('a key leaves every line as it would be in a fresh editor', () => {
  const typed = openEditor('', { doc: NOTE });
  let seed = 7;
  const below = (limit: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % limit;
  };
  for (let key = 0; key < 120; key++) {
    const { length } = typed.view.state.doc;
    // Mostly where one wrote before.
    const from = below(3) === 0 ? below(length + 1) : typed.view.state.selection.main.head;
    const isDeleted = below(4) === 0;
    const to = isDeleted ? Math.min(length, from + 1 + below(3)) : from;
    const insert = isDeleted ? '' : TYPED[below(TYPED.length)]!;
    const selection = { anchor: from + insert.length };
    typed.view.dispatch({ selection: { anchor: from } });
    typed.view.dispatch({ changes: { from, to, insert }, selection, userEvent: 'input.type' });
    forceParsing(typed.view, typed.view.state.doc.length, 10_000);

    const { doc, selection: now } = typed.view.state;
    const fresh = openEditor('', { doc: doc.toString() });
    fresh.view.dispatch({ selection: now });
    const end = Math.min(...[typed, fresh].map(({ view }) => view.visibleRanges.at(-1)!.to));
    const step = JSON.stringify([key, from, to, insert]);
    expect(linesOf(typed, end), step).toEqual(linesOf(fresh, end));
    fresh.destroy();
  }
});

/** What is drawn of the text up to a position: how much that is depends on the place of the editor. */
function linesOf({ parent, view }: Pick<Editor, 'parent' | 'view'>, end: number): string[] {
  const lines = [...parent.querySelectorAll('.cm-line')];
  return lines.flatMap((line) => (view.posAtDOM(line) <= end ? [line.outerHTML] : []));
}
