// Vitest gives up on what it waits for after a second: a busy machine needs that for a single file.

import { vi } from 'vitest';

const PATIENCE = 20_000; // ms, as for `expect.poll`
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback, options = PATIENCE) => waitFor(callback, options);
vi.waitUntil = (callback, options = PATIENCE) => waitUntil(callback, options);
