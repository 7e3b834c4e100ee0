import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { openEditor } from './testing.ts';

const NOTE = `here
## Title
**bold** and [text](https://a.b) and https://c.d [sic]
\`\`\`js
a
\`\`\`
- [ ] buy`;

test('source mode lightens every line but that of the cursor', async () => {
  const editor = openEditor('', { doc: NOTE, livePreview: false });
  const lines = () => [...editor.parent.querySelectorAll('.cm-line')].map((l) => l.textContent);
  expect(lines()).toEqual([
    'here',
    'Title',
    'bold and text and https://c.d [sic]',
    '```js',
    'a',
    '```',
    '- ☐ buy',
  ]);

  editor.view.dispatch({ selection: { anchor: NOTE.indexOf('bold') } });
  expect(lines()[2]).toBe('**bold** and [text](https://a.b) and https://c.d [sic]');

  await userEvent.click(editor.parent.querySelector('.cm-md-task')!);
  expect(editor.getValue()).toContain('- [x] buy');
  expect(editor.parent.querySelector('.cm-md-task-checked')?.textContent).toBe('☑');
});
