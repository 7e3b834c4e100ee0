// Kills a process that changes a vault, again and again, and looks for what was lost or torn.
// By hand: node bench/kills.ts [kills]

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import type { Message, Notes } from './kill-writer.ts';

export interface KillReport {
  kills: number;
  /** Operations that were told to be done. */
  done: number;
  /** One line for each thing that must never happen. */
  faults: string[];
}

/** Kills each process at most `longestMs` after it has begun to change notes. */
export async function killWriters(kills: number, longestMs = 200): Promise<KillReport> {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-kills-'));
  const [vault, userData] = [join(folder, 'vault'), join(folder, 'data')];
  await mkdir(vault);
  await mkdir(userData);
  const report: KillReport = { kills, done: 0, faults: [] };
  let notes: Notes = {};
  /** The operation that was under way when the last process died. */
  let begun: Record<string, number | null> | undefined;
  let isWhole = true;

  const hear = (message: Message) => {
    if ('found' in message) {
      const { found, leftovers, open } = message;
      const planned = changed(notes, begun ?? {});
      const isPart = !isWhole && isBetween(found, notes, planned);
      if (!isPart && !isSame(notes, found) && !isSame(planned, found)) {
        report.faults.push(`notes ${JSON.stringify({ notes, begun, found })}`);
      }
      if (leftovers.length > 0) report.faults.push(`leftovers ${leftovers}`);
      if (open > 0) report.faults.push(`${open} open actions`);
      notes = found;
      begun = undefined;
    } else if ('begun' in message) {
      ({ begun, isWhole } = message);
    } else {
      report.done++;
      notes = changed(notes, begun ?? {});
      begun = undefined;
    }
  };

  try {
    let startMs = 500;
    for (let seed = 1; seed <= kills + 1; seed++) {
      const spawned = performance.now();
      const writer = spawn(
        process.execPath,
        [join(import.meta.dirname, 'kill-writer.ts'), vault, userData, String(seed)],
        { stdio: ['ignore', 'pipe', 'pipe'] },
      );
      const ended = once(writer, 'close');
      const lines = createInterface(writer.stdout).on('line', (line) => hear(JSON.parse(line)));
      writer.stderr.on('data', (text) => report.faults.push(String(text)));
      // One in five dies while it starts; the last one lives to tell what it found.
      const isEarly = seed <= kills && Math.random() < 0.2;
      await Promise.race([isEarly ? wait(Math.random() * startMs) : once(lines, 'line'), ended]);
      if (!isEarly) startMs = performance.now() - spawned;
      await Promise.race([wait(isEarly ? 0 : Math.random() * longestMs), ended]);
      writer.kill('SIGKILL');
      await ended;
    }
    return report;
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

function changed(notes: Notes, change: Record<string, number | null>): Notes {
  const entries = Object.entries({ ...notes, ...change });
  return Object.fromEntries(
    entries.filter((entry): entry is [string, number] => entry[1] !== null),
  );
}

function isSame(a: Notes, b: Notes): boolean {
  const paths = Object.keys(a);
  return paths.length === Object.keys(b).length && paths.every((path) => a[path] === b[path]);
}

/** Each note as it was or as planned. */
function isBetween(found: Notes, before: Notes, after: Notes): boolean {
  const paths = Object.keys({ ...found, ...before, ...after });
  return paths.every((path) => [before[path], after[path]].includes(found[path]));
}

if (import.meta.main) {
  const report = await killWriters(Number(process.argv[2] ?? 300));
  console.log(`${report.kills} kills, ${report.done} operations done`);
  for (const fault of report.faults) console.log(fault);
  process.exitCode = report.faults.length > 0 ? 1 : 0;
}
