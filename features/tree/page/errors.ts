// What the tree says when an operation failed: what happened, and what to do about it.

import type { Toast } from '#base/page/bus-topics.ts';
import { translate } from '#base/page/i18n.ts';
import { extractIpcErrorCode, ipcErrorMessage, ipcErrorText } from '#base/page/ipc-errors.ts';
import type { NameProblem } from '#vault/common/paths/entries.ts';

export type TreeOperation =
  'create' | 'rename' | 'move' | 'duplicate' | 'delete' | 'reveal' | 'copyPath';

const NAME_PROBLEMS: Readonly<Record<NameProblem, string>> = {
  empty: 'tree.error.nameEmpty',
  separator: 'tree.error.nameSeparator',
  dot: 'tree.error.nameDot',
  'too-long': 'tree.error.nameTooLong',
};

/** Something stands where the entry should go. */
export function isExistsError(error: unknown): boolean {
  const isNamed = extractIpcErrorCode(error) === 'WRITE_TARGET_EXISTS';
  return isNamed || /\bEEXIST\b/.test(ipcErrorText(error));
}

/** `name` is that of the entry; for a name that is taken, the name that was wanted. */
export function treeErrorToast(operation: TreeOperation, error: unknown, name: string): Toast {
  const exists = isExistsError(error);
  if (operation === 'rename' && exists) {
    return {
      message: translate('tree.error.renameExists', { name }),
      sub: translate('tree.error.renameExistsSub'),
    };
  }
  return {
    message: translate(`tree.error.${operation}`, { name }),
    sub: exists ? translate('tree.error.exists') : ipcErrorMessage(error),
  };
}

export function nameErrorToast(
  operation: TreeOperation,
  problem: NameProblem,
  name: string,
): Toast {
  return {
    message: translate(`tree.error.${operation}`, { name }),
    sub: translate(NAME_PROBLEMS[problem]),
  };
}
