// The user's profile and its domains, for the pages that show them and learn new lines.

import { recordOf } from '#base/common/records.ts';
import { answering, isPathDenied, refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { systemWriteContext } from '#vault/common/registry/write-context.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry, sha256 } from '#vault/main/registry/index.ts';
import {
  DEFAULT_DOMAINS,
  DOMAINS_DIR,
  type DomainFile,
  type DomainSlug,
  emptyDomainMeta,
  isDomainSlug,
  makeDomainFile,
  parseDomainFile,
  readDomainMeta,
} from '../common/domains.ts';
import {
  IDENTITY_CAPS,
  IDENTITY_PATH,
  IDENTITY_SCHEMA_VERSION,
  type IdentityFile,
  parseIdentityFile,
  readIdentityMeta,
} from '../common/identity.ts';
import { SOUL_TEXT } from '../common/soul.ts';
import { confidenceOf } from '../common/stored-values.ts';
import { registerCardHandlers } from './card-channels.ts';
import { jsonText, readText, writeJson } from './files.ts';
import { identityVaultRoot } from './identity.ts';

export function registerIdentityHandlers(): void {
  handleTyped('identity:read', async () => {
    const root = identityVaultRoot();
    const stored = root === undefined ? undefined : await readProfile(root);
    if (root !== undefined && stored?.migrated) await keepMigrated(root, stored);
    return { file: stored?.file ?? null, exists: stored !== undefined };
  });
  handleRegisteredWrite('identity:write', async (_event, payload) => {
    const root = identityVaultRoot();
    const { user, memory, meta } = recordOf(payload);
    if (root === undefined) return refusal('no_vault_root');
    if (typeof user !== 'string' || typeof memory !== 'string') return refusal('invalid_payload');
    if (user.length > IDENTITY_CAPS.user) return refusal('user_over_cap');
    if (memory.length > IDENTITY_CAPS.memory) return refusal('memory_over_cap');
    return answering('identity', async () => {
      if ((await readProfile(root)) === null) return refusal('identity_unreadable');
      await writeJson(root, IDENTITY_PATH, {
        version: IDENTITY_SCHEMA_VERSION,
        soul: SOUL_TEXT,
        user,
        memory,
        meta: readIdentityMeta(meta),
      } satisfies IdentityFile);
      return { ok: true };
    });
  });
  handleTyped('domain:read', async () => {
    const root = identityVaultRoot();
    if (root === undefined) return [];
    return Promise.all(DEFAULT_DOMAINS.map(({ slug }) => readDomain(root, slug)));
  });
  handleRegisteredWrite('domain:write', async (_event, payload) => {
    const root = identityVaultRoot();
    const { slug, content, meta } = recordOf(payload);
    if (!isDomainSlug(slug)) return refusal('invalid_slug');
    if (root === undefined) return refusal('no_vault_root');
    if (typeof content !== 'string') return refusal('invalid_payload');
    const sound = readDomainMeta(meta);
    const confidence = confidenceOf(sound.confidence);
    const file = makeDomainFile(slug, content, { ...sound, confidence });
    return answering('domain', async () => {
      await writeJson(root, domainPath(slug), file);
      return { ok: true };
    });
  });
  registerCardHandlers();
}

/**
 * Undefined when there is none. Null when the file is there and of no use, for now or for this
 * version: it must be left alone.
 */
async function readProfile(root: string): Promise<StoredProfile | null | undefined> {
  try {
    const raw = await readText(root, IDENTITY_PATH);
    const stored = parseIdentityFile(raw ?? '');
    return raw === undefined ? undefined : stored && { ...stored, raw };
  } catch (error) {
    if (isPathDenied(error)) throw error;
    return null;
  }
}

interface StoredProfile {
  raw: string;
  file: IdentityFile;
  /** It has an older form on the disk. */
  migrated: boolean;
}

/** Only over the very text that was read. Should it fail, the old form is still good. */
async function keepMigrated(root: string, { raw, file }: StoredProfile): Promise<void> {
  const context = systemWriteContext('identity-migration', [IDENTITY_PATH]);
  try {
    const registry = getWriteRegistry(root);
    await registry.write(IDENTITY_PATH, jsonText(file), context, { expectedHash: sha256(raw) });
  } catch (error) {
    console.warn('[identity] migration v1→v2 non persistée :', error);
  }
}

/** Only a missing file and one that says nothing are empty: the next line would replace the text. */
async function readDomain(root: string, slug: DomainSlug): Promise<DomainFile> {
  const raw = await readText(root, domainPath(slug));
  return parseDomainFile(raw ?? '') ?? makeDomainFile(slug, '', emptyDomainMeta());
}

function domainPath(slug: DomainSlug): string {
  return `${DOMAINS_DIR}/${slug}.json`;
}
