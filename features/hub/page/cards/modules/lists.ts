// The newest notes of one kind, such as ideas or drafts, and those that wait to be sorted.

import { clipText } from '#base/common/prose/cuts.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { notesToSort } from '#features/review/page/inbox/to-sort.ts';
import { type ListModule, listModuleNotes } from '../../../common/modules/lists.ts';
import { createWidget } from '../kit/create-widget.ts';
import { compactNumber, relativeDayLabel } from '../kit/formats.ts';
import { actionList, emptyState, listShape, statTile, subLine } from '../kit/markup.ts';
import { type BegunModule, beginButton, beginNote } from './begin-note.ts';
import { moduleFrame } from './frame.ts';
import { ownNotes, titleOf } from './notes.ts';

const ROWS = 5;

export function createListCard(module: ListModule | 'capture') {
  return createWidget({
    isKept: true,
    async read({ host }) {
      const own = ownNotes();
      if (!own) return undefined;
      const notes =
        module === 'capture'
          ? (await notesToSort(own.entries)).sort((a, b) => b.mtime - a.mtime)
          : listModuleNotes(own.entries, module, own.rolesOf);
      const rows = notes.slice(0, ROWS).map((note) => {
        return { path: note.path, title: titleOf(note, host), mtime: note.mtime };
      });
      return { total: notes.length, rows };
    },
    draw({ total, rows }, { host }) {
      if (total === 0) {
        const say = translate(`dashmod.${module}.empty`);
        return moduleFrame(module, emptyState(say, beginButton(module, host), listShape()));
      }
      const list = rows.map(({ title, mtime }, i) => {
        const meta = relativeDayLabel(mtime);
        return { act: `open:${i}`, title: clipText(title, 60), meta };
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
      if (action === 'new') {
        void beginNote(module as BegunModule, host);
        return;
      }
      const row = rows[Number(action.slice('open:'.length))];
      if (row) host.openNote(row.path);
    },
  });
}
