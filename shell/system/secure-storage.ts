// Encrypts small secrets with one random key, which only the system's keychain holds.

import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { setTimeout as delay } from 'node:timers/promises';

export interface SecureStorage {
  encrypt(text: string): Uint8Array;
  /** Throws for what another key encrypted, and for what was changed since. */
  decrypt(bytes: Uint8Array): string;
}

export interface SecureStorageOptions {
  /** Under which the keychain lists the key. */
  service: string;
  /** Lets `ORVANE_E2E_KEY` stand in for the keychain. A packaged application passes false. */
  unpackaged: boolean;
}

/** A question of the keychain that nobody answers counts as a no. */
const PATIENCE_MS = 60_000;

const [KEY_BYTES, NONCE_BYTES, TAG_BYTES] = [32, 12, 16];

/**
 * Gives what opens the storage: undefined while the system has no keychain or keeps it locked.
 * The keychain is asked until it has given the key, and then never again.
 */
export function createSecureStorage({ service, unpackaged }: SecureStorageOptions) {
  let opening: Promise<SecureStorage | undefined> | undefined;

  async function open(): Promise<SecureStorage | undefined> {
    try {
      return storageWith(testKey(unpackaged) ?? (await keychainKey(service)));
    } catch (error) {
      console.warn('[shell] no keychain:', (error as Error).message);
      opening = undefined; // it may be unlocked by the next time
      return undefined;
    }
  }

  return (): Promise<SecureStorage | undefined> => {
    opening ??= open();
    return opening;
  };
}

/** AES-256-GCM: a nonce, the text, and a tag that tells whether it was changed. */
function storageWith(key: Uint8Array): SecureStorage {
  return {
    encrypt(text) {
      const nonce = randomBytes(NONCE_BYTES);
      const cipher = createCipheriv('aes-256-gcm', key, nonce);
      return Buffer.concat([
        nonce,
        cipher.update(text, 'utf8'),
        cipher.final(),
        cipher.getAuthTag(),
      ]);
    },
    decrypt(bytes) {
      const [textAt, tagAt] = [NONCE_BYTES, bytes.length - TAG_BYTES];
      const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, textAt), {
        authTagLength: TAG_BYTES,
      });
      decipher.setAuthTag(bytes.subarray(tagAt));
      const text = decipher.update(bytes.subarray(textAt, tagAt));
      return Buffer.concat([text, decipher.final()]).toString();
    },
  };
}

function testKey(unpackaged: boolean): Uint8Array | undefined {
  const { ORVANE_E2E, ORVANE_E2E_KEY } = process.env;
  if (!unpackaged || ORVANE_E2E !== '1' || !ORVANE_E2E_KEY) return undefined;
  return checkedKey(ORVANE_E2E_KEY);
}

async function keychainKey(service: string): Promise<Uint8Array> {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // Without this, Linux falls back to a store that forgets the key at the next restart.
  const entry = new AsyncEntry(service, 'secrets', { linux: { store: 'secret-service' } });
  const known = await answered(entry.getPassword());
  if (known !== null) return checkedKey(known);
  await answered(entry.setPassword(randomBytes(KEY_BYTES).toString('base64')));
  return checkedKey((await answered(entry.getPassword())) ?? '');
}

function checkedKey(text: string): Uint8Array {
  const key = Buffer.from(text, 'base64');
  if (key.length !== KEY_BYTES) throw new Error('the key is damaged');
  return key;
}

async function answered<Answer>(question: Promise<Answer>): Promise<Answer> {
  const waiting = new AbortController();
  const silence = delay(PATIENCE_MS, undefined, { signal: waiting.signal }).then(() => {
    throw new Error('it does not answer');
  });
  silence.catch(() => {}); // aborted when the answer came first
  try {
    return await Promise.race([question, silence]);
  } finally {
    waiting.abort();
  }
}
