// The one passage to another vault: its whole folder becomes readable and writable for pages.

import { existsSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { askNativeConsent } from '#base/main/consent/ask.ts';
import { VAULT_ROOT_DECLINED_ERROR } from '#contract/error-codes.ts';
import { hasApproval, recordApproval } from './approvals.ts';
import { comparablePath, physicalForm } from './paths.ts';
import {
  assertVaultRootAllowed,
  classifyVaultRoot,
  isDirectUniverseChild,
  VAULT_ROOT_POLICY,
} from './root-policy.ts';

const PICKED_ROOT_TTL_MS = 10 * 60_000;

/** A folder that the user just chose in a native picker: that click is the consent, once. */
interface PickedRoot {
  key: string;
  /** `child`: not the folder itself, but a new one right inside it. */
  scope: 'self' | 'child';
  at: number;
}

let picked: PickedRoot | undefined;

/**
 * The resolved path of the new vault, once it may be used. Otherwise throws `invalid`,
 * `universes-root`, `sensitive-vault-root` or `vault-root-declined`.
 */
export async function approveVaultRootChange(
  target: unknown,
  { now = Date.now(), ask = askNativeConsent } = {},
): Promise<string> {
  const path = assertVaultRootAllowed(target, VAULT_ROOT_POLICY);
  if (isDirectUniverseChild(path, VAULT_ROOT_POLICY.universesDir)) return path;
  const key = canonicalVaultKey(path);
  const isVouchedFor = takePicked(path, now) || hasApproval('vaultRoots', key);
  if (!isVouchedFor && !(await ask({ kind: 'vault-root', path }))) {
    throw new Error(VAULT_ROOT_DECLINED_ERROR);
  }
  recordApproval('vaultRoots', key);
  return path;
}

/** True when `next` names another folder. An empty `next` hands the choice back to the start. */
export function isVaultRootChange(current: unknown, next: unknown): boolean {
  const [from, to] = [current, next].map((path) => (typeof path === 'string' ? path.trim() : ''));
  if (!to) return false;
  return !from || canonicalVaultKey(from) !== canonicalVaultKey(to);
}

/** The rules alone, without a question: for the start, the pickers and the recent vaults. */
export function isAllowedVaultRoot(path: unknown): boolean {
  return classifyVaultRoot(path, VAULT_ROOT_POLICY).ok;
}

/** True for a universe, an approved folder, and one that was just picked. Never asks. */
export function isVaultRootApproved(path: string, now = Date.now()): boolean {
  if (isDirectUniverseChild(path, VAULT_ROOT_POLICY.universesDir)) return true;
  const key = canonicalVaultKey(path);
  const isPicked = picked?.scope === 'self' && picked.key === key && isFresh(picked, now);
  return isPicked || hasApproval('vaultRoots', key);
}

/** Two folders are one vault when their keys agree. */
export function canonicalVaultKey(path: string): string {
  return comparablePath(physicalForm(path));
}

export function rememberPickedVaultRoot(path: string, now = Date.now()): void {
  picked = { key: canonicalVaultKey(path), scope: 'self', at: now };
}

export function rememberPickedVaultParent(path: string, now = Date.now()): void {
  picked = { key: canonicalVaultKey(path), scope: 'child', at: now };
}

/** The new folder inside the picked one now stands: the click counts for it, not for others. */
export function notePickedChildCreated(
  path: string,
  existedBefore: boolean,
  now = Date.now(),
): void {
  if (existedBefore || !picked || picked.scope !== 'child' || !isFresh(picked, now)) return;
  if (picked.key !== keyOfParent(path)) return;
  picked = { key: canonicalVaultKey(path), scope: 'self', at: picked.at };
}

function takePicked(path: string, now: number): boolean {
  if (!picked || !isFresh(picked, now)) return false;
  const isMeant =
    picked.scope === 'self'
      ? picked.key === canonicalVaultKey(path)
      : picked.key === keyOfParent(path) && !existsSync(path);
  if (isMeant) picked = undefined;
  return isMeant;
}

function isFresh({ at }: PickedRoot, now: number): boolean {
  return now - at <= PICKED_ROOT_TTL_MS;
}

function keyOfParent(path: string): string {
  return canonicalVaultKey(dirname(resolve(path)));
}
