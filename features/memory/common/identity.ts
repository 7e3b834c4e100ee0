// The user's profile as a file of the vault: who they are, and what the assistant has learned.

import { parseRecord } from '#base/common/parse-json.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { recordOf, textOf } from '#base/common/records.ts';
import { REJECTED_MAX_ENTRIES } from './profile-lines.ts';
import { countOf, textsOf } from './stored-values.ts';

export const IDENTITY_PATH = '.orvane/identity.json';
export const IDENTITY_SCHEMA_VERSION = 2;
/** In characters. */
export const IDENTITY_CAPS = { user: 1375, memory: 2200 } as const;

export interface IdentityFile {
  version: typeof IDENTITY_SCHEMA_VERSION;
  /** Here so that the user can read what is sent; never read back. */
  soul: string;
  /** Who the user is, a fact a line. */
  user: string;
  /** What the assistant has learned about the user's world, a fact a line. */
  memory: string;
  meta: IdentityMeta;
}

/** What the last pass that learned from the notes left behind. */
export interface IdentityMeta {
  /** Milliseconds since the epoch; 0: never. */
  lastPassAt: number;
  notesSeenAtLastPass: number;
  /** Lines that the user refused, in the form in which they are compared; the oldest first. */
  rejected: string[];
}

/**
 * Null for a file that this version cannot interpret: nobody may use it, and nobody may write over
 * it. Texts come as they are stored, however long.
 */
export function parseIdentityFile(raw: string): { file: IdentityFile; migrated: boolean } | null {
  const stored = parseRecord(raw);
  const { version = 1, soul, user, memory, meta } = stored ?? {};
  if (!stored || typeof version !== 'number' || version > IDENTITY_SCHEMA_VERSION) return null;
  return {
    file: {
      version: IDENTITY_SCHEMA_VERSION,
      soul: textOf(soul),
      user: textOf(user),
      memory: textOf(memory),
      meta: readIdentityMeta(meta),
    },
    migrated: version < IDENTITY_SCHEMA_VERSION,
  };
}

export function emptyIdentityMeta(): IdentityMeta {
  return readIdentityMeta({});
}

/** With only what is sound in `meta`, of a file or of a page. */
export function readIdentityMeta(meta: unknown): IdentityMeta {
  const { lastPassAt, notesSeenAtLastPass, rejected } = recordOf(meta);
  return {
    lastPassAt: countOf(lastPassAt),
    notesSeenAtLastPass: countOf(notesSeenAtLastPass),
    rejected: textsOf(rejected).slice(-REJECTED_MAX_ENTRIES),
  };
}

/** `truncated` names the texts that were too long. */
export function clampIdentity<Identity extends Pick<IdentityFile, 'user' | 'memory'>>(
  identity: Identity,
): { identity: Identity; truncated: (keyof typeof IDENTITY_CAPS)[] } {
  const { user, memory } = identity;
  return {
    identity: {
      ...identity,
      user: cutText(user, IDENTITY_CAPS.user),
      memory: cutText(memory, IDENTITY_CAPS.memory),
    },
    truncated: (['user', 'memory'] as const).filter(
      (field) => identity[field].length > IDENTITY_CAPS[field],
    ),
  };
}
