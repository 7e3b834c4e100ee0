// The documents of the vault that wait to be made notes of.

import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { createWidget } from '../kit/create-widget.ts';
import { compactNumber } from '../kit/formats.ts';
import { actionList, ctaButton, emptyState, listShape, statTile, subLine } from '../kit/markup.ts';
import { moduleFrame } from './frame.ts';

const ROWS = 5;

export const createWaitingDocumentsCard = createWidget({
  start({ host, becomeOld }, signal) {
    const stop = host.documents?.onChange(becomeOld);
    signal.addEventListener('abort', () => stop?.());
  },
  read({ host }) {
    const paths = host.documents?.list() ?? [];
    return { total: paths.length, rows: paths.slice(0, ROWS) };
  },
  draw({ total, rows }) {
    if (total === 0) {
      return moduleFrame('atomq', emptyState(translate('dashmod.atomq.empty'), '', listShape()));
    }
    const list = rows.map((path, i) => {
      return { act: `doc:${i}`, title: clipText(baseName(path), 48), meta: parentPath(path) };
    });
    const more = total - rows.length;
    return moduleFrame(
      'atomq',
      statTile(compactNumber(total), translate('dashmod.atomq.unit')) +
        actionList(list) +
        (more > 0 ? subLine(translate('dashmod.list.more', { n: more })) : '') +
        ctaButton(translate('dashmod.atomq.action'), 'doc:0'),
    );
  },
  act(action, { rows }, { host }) {
    host.documents?.analyze(rows[Number(action.slice('doc:'.length))]!);
  },
});
