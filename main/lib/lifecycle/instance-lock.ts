// One running application for each data folder: two would write the same journals.

import { createHash } from 'node:crypto';
import { realpathSync, rmSync } from 'node:fs';
import { createConnection, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

const LONGEST_ADDRESS = 100; // bytes: what every system takes as the path of a socket
const PATIENCE = 2000; // ms

export interface InstanceLock {
  release(): void;
}

/**
 * Undefined when another process holds the folder: that one has then been told, and calls its
 * `onSecondStart`. The lock dies with the process, however that ends.
 */
export async function takeInstanceLock(
  folder: string,
  onSecondStart: () => void,
): Promise<InstanceLock | undefined> {
  const address = addressFor(realpathSync(folder));
  const name = `orvane ${process.pid}`;
  const server = createServer((connection) => {
    connection.on('error', () => {});
    connection.once('data', (asked) => {
      if (String(asked) !== name) onSecondStart();
    });
    connection.write(name);
  });
  if (!(await listen(server, address))) {
    if (await greet(address, name)) return undefined;
    rmSync(address, { force: true }); // left by a process that was killed
    if (!(await listen(server, address))) return undefined;
    // Another start may have cleared the same remains, and the address with them.
    await delay(50);
    if ((await greet(address, name)) !== name) {
      server.close();
      return undefined;
    }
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
    const onError = (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(false);
      else reject(error);
    };
    server.once('error', onError);
    server.listen(address, () => {
      server.off('error', onError);
      resolve(true);
    });
  });
}

/** The name of whoever answers at the address; undefined when nobody is there. */
function greet(address: string, name: string): Promise<string | undefined> {
  return new Promise((resolve) => {
    const connection = createConnection(address, () => connection.write(name));
    connection.setTimeout(PATIENCE, () => finish('busy')); // hung, but there
    connection.once('data', (answer) => finish(String(answer)));
    connection.once('error', () => finish(undefined));
    function finish(answer: string | undefined) {
      resolve(answer);
      connection.end();
    }
  });
}

function addressFor(folder: string): string {
  const digest = createHash('sha256').update(folder).digest('hex').slice(0, 24);
  if (process.platform === 'win32') return `\\\\.\\pipe\\orvane-${digest}`;
  const address = join(folder, 'instance.sock');
  return Buffer.byteLength(address) <= LONGEST_ADDRESS
    ? address
    : join(tmpdir(), `orvane-${digest}.sock`);
}
