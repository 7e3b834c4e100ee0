import { expect, test } from 'vitest';
import { checkHarness } from './permissions.ts';

const harness = {
  vaultRoot: '/v',
  approvedWrites: [] as string[],
  sandbox: false,
  webAllowed: false,
};
const write = (target: string | undefined, approvedWrites: string[]) =>
  checkHarness(target === undefined ? { type: 'write' } : { type: 'write', target }, {
    ...harness,
    approvedWrites,
  });

test.each([
  ['the same file written another way', 'Notes/A.md', ['.\\Notes//A.md']],
  ['a note in an approved folder', 'Notes/Sub/b.md', ['Other', 'Notes/']],
  ['a path that leaves a folder again', 'Notes/../b.md', ['b.md']],
  ['anything under a whole vault', 'a.md', ['.']],
])('%s may be written', (_case, target, approved) => {
  expect(write(target, approved)).toEqual({ ok: true });
});

test.each([
  [
    'a folder that only begins alike',
    'Notes 2/x.md',
    ['Notes'],
    'use the approved write path: Notes',
  ],
  ['an escape', 'a/../../x.md', ['.'], 'ask the user to approve this write: ../x.md'],
  [
    'a name that begins like an escape',
    '..x.md',
    ['.'],
    'ask the user to approve this write: ..x.md',
  ],
  ['an approval of nothing', 'a.md', ['', './'], 'use the approved write path: '],
  ['no approval', './a.md', [], 'ask the user to approve this write: a.md'],
  ['no target', ' ', ['.'], 'name the file to write'],
])('%s is refused', (_case, target, approved, suggestion) => {
  expect(write(target, approved)).toMatchObject({ ok: false, suggestion });
});

test.each([
  ['read', true, undefined],
  ['exec', false, 'code execution outside the sandbox'],
  ['web', false, 'network access outside explicit consent'],
  ['delete', false, 'unknown action type'],
])('with nothing allowed, %s is allowed: %s', (type, ok, reason) => {
  expect(checkHarness({ type }, harness)).toMatchObject(reason ? { ok, reason } : { ok });
});
