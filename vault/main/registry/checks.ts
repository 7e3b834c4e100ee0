// Whether a change may touch its targets at all: context, confirmation, place and approval.

import { join, relative, resolve, sep } from 'node:path';
import { approvesWrite } from '../../common/registry/permissions.ts';
import { fail } from '../../common/registry/refusals.ts';
import { requireWriteContext, type WriteContext } from '../../common/registry/write-context.ts';
import { JOURNAL_DIR, type WriteAction, writeTrust } from '../../common/registry/write-event.ts';
import { isInside } from '../safe-path.ts';
import type { RegistryCore } from './core.ts';
import { APP_INFRA_SEGMENT, isProtectedVaultPath } from './path-policy.ts';
import { physicalPath } from './undo-store.ts';

/** Throws the refusal, if there is one. Looks at the disk, since a link may lead anywhere. */
export function check(
  core: RegistryCore,
  action: WriteAction,
  targets: readonly string[],
  context: WriteContext,
): void {
  requireWriteContext(context);
  if (writeTrust(action, context) === 'Suggest' && context.confirmed !== true) {
    fail('WRITE_CONFIRMATION_REQUIRED');
  }
  for (const target of targets) {
    const abs = core.abs(target);
    if (isForbidden(core.root, abs)) fail('PATH_DENIED');
    if (!approvesWrite(context.approvedPaths, target, core.root)) fail('WRITE_NOT_APPROVED');
  }
}

/** The vault itself, the journal and whatever is hidden, also when reached through a link. */
function isForbidden(root: string, abs: string): boolean {
  const vault = physicalPath(root);
  const physical = physicalPath(abs);
  const journal = physicalPath(join(root, JOURNAL_DIR));
  const names = [relative(resolve(root), abs), relative(vault, physical)];
  return isInside(journal, physical) || names.some((name) => isForbiddenName(name));
}

function isForbiddenName(name: string): boolean {
  const rel = name.replaceAll(sep, '/');
  const isOwn = rel === '' || rel === APP_INFRA_SEGMENT || `${rel}/`.startsWith(`${JOURNAL_DIR}/`);
  return isOwn || isProtectedVaultPath(rel);
}
