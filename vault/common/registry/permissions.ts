// Whether an agent's action may run: what it would touch against what the user allowed.

import { canonicalVaultPath } from '../paths/index-infra.ts';

export interface HarnessAction {
  /** `read`, `write`, `exec` or `web`; anything else is refused. */
  type: string;
  /** The vault path to write, or the address to reach. */
  target?: string;
}

export interface PermissionHarness {
  vaultRoot: string;
  /** Paths and folders as the user or the caller gave them; `.` stands for the whole vault. */
  approvedWrites: readonly string[];
  /** Code runs inside the sandbox. */
  sandbox: boolean;
  /** The user consented to network access. */
  webAllowed: boolean;
}

export type HarnessVerdict = { ok: true } | { ok: false; reason: string; suggestion: string };

export const REASONS = {
  noTarget: 'write without a target path',
  notApproved: 'write outside approved paths',
  sandboxOff: 'code execution outside the sandbox',
  webOff: 'network access outside explicit consent',
  unknown: 'unknown action type',
} as const;

const SUGGESTIONS = {
  noTarget: 'name the file to write',
  askApprove: (target: string) => `ask the user to approve this write: ${target}`,
  useApproved: (approved: string) => `use the approved write path: ${approved}`,
  sandboxOn: 'enable the sandbox, or ask the user to run it themselves',
  webAsk: (target: string) => `ask the user for permission to browse: ${target}`,
  useKnown: 'use one of: read, write, exec, web',
} as const;

const ALLOWED: HarnessVerdict = { ok: true };

export function checkHarness(action: HarnessAction, harness: PermissionHarness): HarnessVerdict {
  switch (action.type) {
    case 'read':
      return ALLOWED;
    case 'write':
      return checkWrite(canonicalVaultPath(action.target), harness.approvedWrites);
    case 'exec':
      return harness.sandbox ? ALLOWED : refuse('sandboxOff', SUGGESTIONS.sandboxOn);
    case 'web':
      return harness.webAllowed
        ? ALLOWED
        : refuse('webOff', SUGGESTIONS.webAsk(action.target?.trim() || 'this URL'));
    default:
      return refuse('unknown', SUGGESTIONS.useKnown);
  }
}

/** True when `approved` covers a write of `path`, as the registry and the journal ask it. */
export function approvesWrite(
  approved: readonly string[] | undefined,
  path: string,
  vaultRoot: string,
): boolean {
  const harness = { vaultRoot, approvedWrites: approved ?? [], sandbox: true, webAllowed: false };
  return checkHarness({ type: 'write', target: path }, harness).ok;
}

function checkWrite(target: string, approved: readonly string[]): HarnessVerdict {
  if (target === '') return refuse('noTarget', SUGGESTIONS.noTarget);
  // An escape from the vault, which not even `.` approves.
  if (target.startsWith('..')) return refuse('notApproved', SUGGESTIONS.askApprove(target));
  if (approved.some((entry) => entry === '.' || entry === target || covers(entry, target))) {
    return ALLOWED;
  }
  const [first] = approved;
  return refuse(
    'notApproved',
    first === undefined ? SUGGESTIONS.askApprove(target) : SUGGESTIONS.useApproved(first),
  );
}

function covers(approved: string, target: string): boolean {
  const folder = canonicalVaultPath(approved);
  return folder !== '' && (target === folder || target.startsWith(`${folder}/`));
}

function refuse(reason: keyof typeof REASONS, suggestion: string): HarnessVerdict {
  return { ok: false, reason: REASONS[reason], suggestion };
}
