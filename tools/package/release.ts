// What announces a release: its channel file, and the maker's signature of that text.

import { createHash, createPrivateKey, createPublicKey, type KeyObject, sign } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { stringify } from 'yaml';

export interface ReleaseKey {
  private: KeyObject;
  /** What a package carries, to know its successors by. */
  publicPem: string;
}

/** `pem` is the private key. */
export function openReleaseKey(pem: string): ReleaseKey {
  const key = createPrivateKey(pem);
  if (key.asymmetricKeyType !== 'ed25519') throw new Error('Releases are signed by an Ed25519 key');
  const publicPem = createPublicKey(key).export({ type: 'spki', format: 'pem' }).toString();
  return { private: key, publicPem };
}

/** Writes both files beside the archive. */
export function announceRelease(archive: string, version: string, key: ReleaseKey): void {
  const bytes = readFileSync(archive);
  const sha512 = createHash('sha512').update(bytes).digest('base64');
  const files = [{ url: basename(archive), size: bytes.length, sha512 }];
  const text = stringify({ version, files }, { lineWidth: 0 });
  const channel = join(dirname(archive), 'latest-linux.yml');
  writeFileSync(channel, text);
  writeFileSync(`${channel}.sig`, sign(null, Buffer.from(text), key.private).toString('base64'));
}
