// The pairs of notes that contradict each other and wait for the user.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { isOpenTension } from '#vault/common/tensions.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { createWidget } from './kit/create-widget.ts';
import { compactNumber, sourceTitleOfPath } from './kit/formats.ts';
import { emptyState, listShape, statTile, subLine } from './kit/markup.ts';

const ROWS = 3;
const TITLE_LENGTH = 22;
const REASON_LENGTH = 34;

export const createTensionsCard = createWidget({
  read() {
    const all = readContradictionList();
    const open = all.filter(isOpenTension);
    return { count: open.length, isSettled: all.length > 0, pairs: open.slice(0, ROWS) };
  },
  draw({ count, isSettled, pairs }) {
    if (count === 0) {
      const text = translate(`dashgrid.w.tensions.${isSettled ? 'allResolved' : 'none'}`);
      return emptyState(text, '', listShape());
    }
    const title = (path: string) => clipText(sourceTitleOfPath(path), TITLE_LENGTH);
    const rows = pairs.map(
      ({ a, b, reason }, i) => `
        <li><button type="button" class="dash-w-row dash-w-pair" data-act="pair:${i}" title="${escapeHtml(reason)}">
          <span class="dash-w-row-t">${escapeHtml(`${title(a)} ↔ ${title(b)}`)}</span>
          ${reason ? `<small class="dash-w-row-m">${escapeHtml(clipText(reason, REASON_LENGTH))}</small>` : ''}
        </button></li>`,
    );
    return `
      ${statTile(compactNumber(count), translate('dashgrid.w.tensions.active'), { tone: 'alert' })}
      <ul class="dash-w-list">${rows.join('')}</ul>
      ${count > ROWS ? subLine(translate('dashgrid.w.tensions.more', { n: count - ROWS })) : ''}`;
  },
  act(action, { pairs }, { host }) {
    const pair = pairs[Number(action.slice('pair:'.length))];
    if (pair) host.openTensions?.({ a: pair.a, b: pair.b });
  },
});
