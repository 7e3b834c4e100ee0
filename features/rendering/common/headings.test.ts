import { expect, test } from 'vitest';
import { headingOfLink, headingStart } from './headings.ts';

const note = '---\ntitle: x\n---\n```sh\n# Plan\n```\n\n## **Plan** d’été\n\n# Plan\n\n#Plan B\n';

test.each([
  ['Note#Plan', '# Plan\n\n#Plan B'],
  ['Note#Plan d’été', '## **Plan**'],
  ['#plan-d-ete', '## **Plan**'],
  ['Note#Plan B', undefined],
  ['Note', undefined],
])('[[%s]] leads to %j', (link, start) => {
  const at = headingStart(note, headingOfLink(link));
  expect(at === -1 ? undefined : note.slice(at, at + (start?.length ?? 0))).toBe(start);
});
