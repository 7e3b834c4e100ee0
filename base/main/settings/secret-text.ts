// How one secret is written into a file: encrypted by the system's secure storage.

import { CREDENTIALS_NOT_SAVED } from '#contract/error-codes.ts';
import { ENC_PREFIX } from '../../common/storage/secrets.ts';

/** What the desktop layer offers once the system's keychain is open. */
export interface SecretCipher {
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

/** Without a keychain (no `cipher`) only an empty secret can be written. */
export function encryptKey(secret: string, cipher: SecretCipher | undefined): string {
  if (secret === '') return '';
  if (!cipher) throw new Error(refusal('unavailable'));
  try {
    return ENC_PREFIX + Buffer.from(cipher.encrypt(secret)).toString('base64');
  } catch {
    throw new Error(refusal('failed'));
  }
}

/** Undefined when the secret is locked. A text in clear, as older versions wrote it, is itself. */
export function decryptKey(stored: string, cipher: SecretCipher | undefined): string | undefined {
  if (!stored.startsWith(ENC_PREFIX)) return stored;
  try {
    return cipher?.decrypt(Buffer.from(stored.slice(ENC_PREFIX.length), 'base64'));
  } catch {
    return undefined;
  }
}

function refusal(reason: 'unavailable' | 'failed'): string {
  return `Secure storage ${reason}. ${CREDENTIALS_NOT_SAVED} Unlock your system keychain and try again.`;
}
