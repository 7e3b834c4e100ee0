import { expect, test, vi } from 'vitest';
import { openEditor } from '#features/editor/page/testing.ts';
import { editorOutline, revealLine } from './outline.ts';
import { services } from './services.ts';

test('the outline holds the sections of a note as one reads them', () => {
  const { view } = openEditor('', {
    doc: `---
title: "## no heading"
---
# Title

## A [[note|link]] and *emphasis* ##

### \`code\` and [label](https://x.org)

#### Too deep

Underlined
---

Buy:
-

## **

\`\`\`
## code
\`\`\`
`,
  });
  expect(editorOutline(view)).toEqual([
    { level: 2, text: 'A link and emphasis', line: 6 },
    { level: 3, text: 'code and label', line: 8 },
    { level: 2, text: 'Underlined', line: 12 },
  ]);
});

test('a note too long to be parsed at once has its outline all the same', () => {
  vi.spyOn(services.editor, 'ensureSyntaxTree').mockReturnValueOnce(null);
  const doc = '---\na: 1\n---\n# Title\n\n## *One*\n\n```\n## code\n```\n\n### Two\n';
  expect(editorOutline(openEditor('', { doc }).view)).toEqual([
    { level: 2, text: 'One', line: 6 },
    { level: 3, text: 'Two', line: 12 },
  ]);
});

test('whoever goes to a heading writes there', () => {
  const editor = openEditor('text|\n\n## Part\n');
  (document.activeElement as HTMLElement).blur();
  revealLine(editor.view, 3);
  expect([editor.marked(), editor.view.hasFocus]).toEqual(['text\n\n## |Part\n', true]);
});
