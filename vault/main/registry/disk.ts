// The registry's calls to the disk, in one record: tests make each of them fail in turn.

import fs from 'node:fs/promises';

export const disk = { ...fs };
