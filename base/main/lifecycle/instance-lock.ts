// One running application for each data folder: two would write the same journals.

import { createHash } from 'node:crypto';
import { mkdirSync, realpathSync, rmdirSync, rmSync, statSync } from 'node:fs';
import { createConnection, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

const LONGEST_ADDRESS = 100; // bytes: what every system takes as the path of a socket
const CLEARING_TAKES = 5000; // ms at the very most
const PATIENCE = 15_000; // ms: longer than a run takes to end

export interface InstanceLock {
  release(): void;
}

/**
 * Undefined when another process holds the folder: its `onSecondStart` has then come to its end. One
 * that is on its way out is waited for. The lock dies with the process, however that ends.
 */
export async function takeInstanceLock(
  folder: string,
  onSecondStart: () => void | Promise<void>,
): Promise<InstanceLock | undefined> {
  const address = addressFor(realpathSync(folder));
  const server = createServer(async (connection) => {
    connection.on('error', () => {}); // whoever asked has gone
    try {
      await onSecondStart();
      connection.end('shown');
    } catch {
      connection.destroy(); // nothing to show any more: the other one may start
    }
  });
  while (!(await listen(server, address))) {
    if (await hears(address, 'data')) return undefined;
    await clearRemains(address);
    await delay(20);
  }
  const release = () => {
    process.off('exit', release);
    server.close(); // removes the address at once
  };
  process.on('exit', release);
  server.unref();
  return { release };
}

/** False when something stands at the address already. */
function listen(server: Server, address: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const onListening = () => {
      server.off('error', onError);
      resolve(true);
    };
    const onError = (error: NodeJS.ErrnoException) => {
      server.off('listening', onListening); // it tries again
      if (error.code === 'EADDRINUSE') resolve(false);
      else reject(error);
    };
    server.once('error', onError);
    server.once('listening', onListening);
    server.listen(address);
  });
}

/** Whether somebody listens there, or has answered too. One that hangs counts as an answer. */
function hears(address: string, sign: 'connect' | 'data'): Promise<boolean> {
  return new Promise((resolve) => {
    const connection = createConnection(address);
    const answer = () => {
      resolve(true);
      connection.destroy();
    };
    connection.setTimeout(PATIENCE, answer);
    connection.once(sign, answer);
    connection.once('error', () => resolve(false));
    connection.once('close', () => resolve(false));
  });
}

/** Removes the address of a killed process. One start at a time, or it would remove a fresh one. */
async function clearRemains(address: string): Promise<void> {
  const turn = `${address}.clearing`;
  try {
    mkdirSync(turn);
  } catch {
    const since = statSync(turn, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - since > CLEARING_TAKES) rmSync(turn, { recursive: true, force: true });
    return;
  }
  try {
    if (!(await hears(address, 'connect'))) rmSync(address, { force: true });
  } finally {
    rmdirSync(turn);
  }
}

function addressFor(folder: string): string {
  const digest = createHash('sha256').update(folder).digest('hex').slice(0, 24);
  if (process.platform === 'win32') return `\\\\.\\pipe\\orvane-${digest}`;
  const address = join(folder, 'instance.sock');
  return Buffer.byteLength(address) <= LONGEST_ADDRESS
    ? address
    : join(tmpdir(), `orvane-${digest}.sock`);
}
