import { expect, test } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import { EMPTY_QUEUE, withLoaded } from '../../common/queue.ts';
import { queueHtml } from './rows.ts';

test.each([
  ['lier:processed:12 · lier:remaining:1942', false],
  ['lier:processed:2 · lier:stopped', false],
  ['lier:processed:12 · lier:complete', true],
])('a search for links that found none (%s) calls all well: %s', (note, isWell) => {
  setLanguage('en');
  const html = queueHtml({
    queue: withLoaded(EMPTY_QUEUE, 'lier', { ok: true, items: [], note }),
    filter: 'lier',
    ...{ checked: new Set(), busy: new Set(), failures: new Map(), shown: new Map() },
    ...{ focused: null, weavable: null, scope: null },
  });
  expect(html.includes('well woven')).toBe(isWell);
});
