// The desktop layer: everything that an application imports from it.

export { startShell } from './start.ts';
export { createSecureStorage, type SecureStorage } from './system/secure-storage.ts';
export type * from './types.ts';
