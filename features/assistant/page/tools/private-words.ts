// What a proposal has to do with private notes, for the user who decides about it.

import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { findPrivateSource } from '#vault/page/private-sources.ts';

/** Private notes, by their titles. */
export interface ProposalPrivacy {
  /** The new note stays as private as this one, of which it is made. */
  staysPrivateFor?: string;
  /** Words of this one may come to stand in a public note: nothing but the user's eyes keeps them out. */
  mayRepeat?: string;
}

export async function privacyOf({
  target,
  baseHash,
  madeFrom = [],
}: ToolProposal): Promise<ProposalPrivacy> {
  if (target.kind !== 'vault' || madeFrom.length === 0) return {};
  const title = await findPrivateSource(madeFrom);
  if (title === undefined) return {};
  if (baseHash === null) return { staysPrivateFor: title };
  const isPrivate = (await findPrivateSource([target.path])) !== undefined;
  return isPrivate ? {} : { mayRepeat: title };
}

/** What else was read is no secret, and need not be remembered. */
export async function privateAmong(paths: readonly string[]): Promise<string[]> {
  const sources = await Promise.all(paths.map((path) => findPrivateSource([path])));
  return paths.filter((_path, at) => sources[at] !== undefined);
}
