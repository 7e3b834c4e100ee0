import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setLanguage } from '#base/page/i18n.ts';
import { renderFrontmatterProperties } from '#features/rendering/common/properties.ts';
import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { attachPropertyEditors } from './property-editors.ts';

const tags = Array.from({ length: 30 }, (_, at) => `t${at}`);
const note = `---
title: Old
tags: [${tags.join(', ')}]
domain: "[[Physics|physics]]"
created: 2024-03-14T10:00
updated: 2024-01-01
---
`;
const commit = vi.fn(async (patch: object) => ({ ...patch, updated: '2026-03-05' }));
const errors: string[] = [];

beforeEach(() => {
  setLanguage('en');
  commit.mockClear();
  errors.length = 0;
  const host = document.createElement('div');
  host.innerHTML = renderFrontmatterProperties(note);
  document.body.append(host);
  const root = host.querySelector<HTMLDetailsElement>('.zr-props')!;
  root.open = true;
  const editors = attachPropertyEditors({
    root,
    values: (key) =>
      parseFrontmatter(note, Number.POSITIVE_INFINITY).find((entry) => entry.key === key)?.values ??
      [],
    suggest: () => [],
    commit,
    onError: (message) => errors.push(message),
  });
  onTestFinished(() => {
    editors.destroy();
    host.remove();
  });
});

const row = (property: string) =>
  document.querySelector<HTMLElement>(`[data-prop-native="${property}"]`)!;

test('a tag joins all others, also those that the row does not show', async () => {
  await userEvent.click(row('tags').querySelector('.zr-prop-key')!);
  await userEvent.keyboard('new, t0{Enter}');
  await userEvent.click(document.body);
  await vi.waitFor(() => expect(commit).toHaveBeenCalledWith({ tags: [...tags, 'new'] }), {
    timeout: 20_000,
  });
  expect(row('updated').textContent).toContain('2026-03-05');
});

test.each([
  ['left as it was', 'title', '{Enter}', undefined],
  ['given up', 'title', 'New{Escape}', undefined],
  ['changed', 'title', 'New{Enter}', { title: 'New' }],
  ['a link, kept as it is written', 'domain', '{End}!{Enter}', { domain: '[[Physics|physics]]!' }],
  ['a day with its hour', 'created', '{Enter}', undefined],
])('a property that is %s', async (_case, property, keys, patch) => {
  await userEvent.click(row(property).querySelector('.zr-prop-key')!);
  await userEvent.keyboard(keys);
  expect(commit.mock.calls).toEqual(patch ? [[patch]] : []);
  expect(document.activeElement).toBe(row(property));
});

test('what stands in a field when the window closes is written', async () => {
  await userEvent.click(row('title').querySelector('.zr-prop-key')!);
  await userEvent.keyboard('New');
  window.dispatchEvent(new Event('beforeunload'));
  expect(commit).toHaveBeenCalledWith({ title: 'New' });
});

test('an emptied property keeps its value and says why; a refused one comes back', async () => {
  await userEvent.click(row('title').querySelector('.zr-prop-key')!);
  await userEvent.keyboard('{Backspace}{Enter}');
  expect([row('title').textContent, errors]).toEqual([
    expect.stringContaining('Old'),
    [expect.stringContaining('can’t be emptied')],
  ]);
  commit.mockRejectedValueOnce(new Error('Disk full'));
  await userEvent.click(row('title').querySelector('.zr-prop-key')!);
  await userEvent.keyboard('New{Enter}');
  await vi.waitFor(() => expect(errors.at(-1)).toBe('Disk full'), { timeout: 20_000 });
  expect(row('title').textContent).toContain('Old');
});
