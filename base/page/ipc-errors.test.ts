import { expect, test } from 'vitest';
import { stripIpcErrorPrefix } from '#contract/error-codes.ts';
import { extractIpcErrorCode, ipcErrorMessage } from './ipc-errors.ts';

const prefix = "Error invoking remote method 'vault:write':";

test.each([
  [
    'a code field, whatever the text says',
    { code: 'WRITE_CONFLICT', error: 'NOT_FOUND' },
    'WRITE_CONFLICT',
  ],
  [
    'a code behind the prefix of the channel',
    new Error(`${prefix} Error: WRITE_TARGET_EXISTS`),
    'WRITE_TARGET_EXISTS',
  ],
  ['a code that ends like another', 'cannot: UNDO_NOT_FOUND (again)', 'UNDO_NOT_FOUND'],
  ['a missing file', new Error('ENOENT: no such file'), 'NOT_FOUND'],
  ['a read-only disk', 'EROFS: read-only file system', 'PERMISSION'],
  ['another system failure', 'EBUSY: resource busy', 'UNKNOWN'],
  ['a path of this computer', 'cannot open /Users/me/note.md', 'UNKNOWN'],
  ['a Windows path', 'cannot open C:\\Notes', 'UNKNOWN'],
  ['a refusal in words', "C'est déjà le vault primaire", null],
  ['no failure at all', null, null],
  ['a number', 3, null],
])('%s', (_case, failure, code) => {
  expect(extractIpcErrorCode(failure)).toBe(code);
});

test('the user reads the refusal, else words for the code, else a fallback', () => {
  expect(ipcErrorMessage({ ok: false, error: 'Ce vault est déjà connecté' })).toBe(
    'Ce vault est déjà connecté',
  );
  expect(ipcErrorMessage('NOT_FOUND')).toBe('Fichier introuvable — réessaie.');
  const silent =
    'Secure storage unavailable. No credentials were saved. Unlock your system keychain.';
  expect(ipcErrorMessage(new Error(silent))).toContain('Le trousseau de ton système');
  const locked = 'Saved credentials are locked. Unlock the system keychain and restart Orvane.';
  expect(ipcErrorMessage(new Error(`${prefix} Error: ${locked}`))).toContain(
    'clés sont verrouillées',
  );
  expect(ipcErrorMessage(new Error(''), 'Rien à lire')).toBe('Rien à lire');
  expect(ipcErrorMessage(undefined)).toBe("L'opération a échoué — réessaie.");
  expect(stripIpcErrorPrefix(`${prefix} TypeError: no`)).toBe('no');
});
