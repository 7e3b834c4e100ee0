// The desktop layer: everything that an application imports from it.

export { startShell } from './start.ts';
export type * from './types.ts';
