// Whether this machine is on a network at all.

import { networkInterfaces } from 'node:os';

export function hasNetwork(): boolean {
  return Object.values(networkInterfaces()).some((addresses) =>
    addresses?.some(({ internal }) => !internal),
  );
}
