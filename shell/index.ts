// What a running application uses of the desktop layer. Its types stand in types.ts.

export { type Behind, BYTES, JsonFile, LISTED } from './json-file.ts';
export { startShell } from './start.ts';
export { openFile, openInBrowser, showInFolder } from './system/open.ts';
export { followHeat, followPowerSource, userIdleSeconds } from './system/power.ts';
export { createSecureStorage } from './system/secure-storage.ts';
export { moveToTrash, removeHalfCopies } from './system/trash.ts';
