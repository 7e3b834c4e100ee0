// The newest notes of one kind, such as ideas or drafts.

import { clipText } from '#base/common/prose/cuts.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { type ListModule, listModuleNotes } from '#features/hub/common/modules/lists.ts';
import { createWidget } from '../kit/create-widget.ts';
import { compactNumber, relativeDayLabel } from '../kit/formats.ts';
import { actionList, emptyState, statTile, subLine } from '../kit/markup.ts';
import { moduleFrame } from './frame.ts';
import { ownNotes } from './notes.ts';

const ROWS = 5;

export function createListCard(module: ListModule) {
  return createWidget({
    isKept: true,
    read() {
      const own = ownNotes();
      if (!own) return undefined;
      const notes = listModuleNotes(own.entries, module, own.rolesOf);
      const rows = notes.slice(0, ROWS).map(({ path, title, mtime }) => ({ path, title, mtime }));
      return { total: notes.length, rows };
    },
    draw({ total, rows }) {
      if (total === 0) return moduleFrame(module, emptyState(translate(`dashmod.${module}.empty`)));
      const list = rows.map(({ path, title, mtime }, i) => {
        const meta = relativeDayLabel(mtime);
        return { act: `open:${i}`, title: clipText(title || path, 60), meta };
      });
      const more = total - rows.length;
      return moduleFrame(
        module,
        statTile(compactNumber(total), translatePlural(`dashmod.${module}.unit`, total)) +
          actionList(list) +
          (more > 0 ? subLine(translate('dashmod.list.more', { n: more })) : ''),
      );
    },
    act(action, { rows }, { host }) {
      const row = rows[Number(action.slice('open:'.length))];
      if (row) host.openNote(row.path);
    },
  });
}
