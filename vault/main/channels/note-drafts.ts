// How pages hand over what is being typed, long before they save it.

import { resolve } from 'node:path';
import { isRecord } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { fail } from '../../common/registry/refusals.ts';
import { draftsOf } from '../drafts.ts';
import { isInside } from '../safe-path.ts';
import { pathOf, textOf } from './checks.ts';

/** Answers the drafts, for the channel that ends one by writing its text. */
export function registerNoteDraftHandlers(vaultRoot: string) {
  const drafts = draftsOf(vaultRoot);

  handleTyped('vault:keepDraft', async (_event, sentPath, draft) => {
    const path = pathOf(sentPath);
    // Its text is written past all checks of the vault later. The vault itself may be gone by now.
    if (!isInside(vaultRoot, resolve(vaultRoot, path))) fail('PATH_DENIED');
    if (isRecord(draft)) {
      const seen = draft.seen === null ? null : textOf(draft.seen);
      const sent = draft.sent === undefined ? undefined : textOf(draft.sent);
      await drafts.keep(path, { text: textOf(draft.text), seen, sent });
    } else {
      await drafts.forget(path);
    }
    return { ok: true };
  });
  handleTyped('vault:drafts', () => drafts.list());
  return drafts;
}
