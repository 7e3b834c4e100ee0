// What people are told when another program touched their open note. Where both wrote the same lines,
// one text wins: the other is kept in a note beside it.

import { cutToBytes } from '#base/common/cut-to-bytes.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getWriteHistory } from '#base/page/handles.ts';
import { translate } from '#base/page/i18n.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { tellPage } from '#base/page/page-events.ts';
import { basenameTitle } from '../../common/header/title.ts';
import { joinPath, numberedName, parentPath } from '../../common/paths/entries.ts';
import { createNoteFile } from './file.ts';

const TOAST_MS = 12_000;
const MOST_COPIES = 100;
/** Leaves room for what is said of the copy. */
const MOST_TITLE_BYTES = 180;

/** The path of the copy. */
export async function keepOtherVersion(id: string, text: string): Promise<string> {
  const title = cutToBytes(basenameTitle(id), MOST_TITLE_BYTES);
  const name = `${title} (${translate('notePane.otherVersion')})`;
  for (let number = 1; ; number++) {
    const copy = joinPath(parentPath(id), `${numberedName(name, number)}.md`);
    try {
      await createNoteFile(copy, text);
      return copy;
    } catch (error) {
      const isTaken = extractIpcErrorCode(error) === 'WRITE_TARGET_EXISTS';
      if (!isTaken || number === MOST_COPIES) throw error;
    }
  }
}

/** Without a copy, the history has the other version: our write has just put it there. */
export function tellOtherVersion(id: string, copy: string | undefined): void {
  const openHistory = getWriteHistory();
  const action =
    copy !== undefined
      ? {
          label: translate('common.open'),
          onClick: () => tellPage('orvane:open-note', { id: copy }),
        }
      : openHistory && {
          label: translate('registry.history'),
          onClick: () => void openHistory(),
        };
  eventBus.emit('toast:warn', {
    message: translate('notePane.changedElsewhere', { name: basenameTitle(id) }),
    sub:
      copy === undefined
        ? translate('notePane.changedElsewhereSub')
        : translate('notePane.changedElsewhereCopy', { name: basenameTitle(copy) }),
    duration: TOAST_MS,
    ...(action && { action }),
  });
}

/** The note shows its last text, and there is no file of it. */
export function tellGone(id: string): void {
  eventBus.emit('toast:warn', {
    message: translate('notePane.gone', { name: basenameTitle(id) }),
    sub: translate('notePane.goneSub'),
    duration: TOAST_MS,
  });
}

export function tellMadeAgain(id: string): void {
  eventBus.emit('toast:warn', {
    message: translate('notePane.madeAgain', { name: basenameTitle(id) }),
    sub: translate('notePane.madeAgainSub'),
    duration: TOAST_MS,
  });
}
