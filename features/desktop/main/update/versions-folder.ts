// The folder of an installed Orvane. Its versions lie side by side, and the program `orvane` starts the
// one that the link `current` names. So one renamed link installs a version, and there is always a whole
// one, whatever ends the process or the machine.

import { existsSync, readlinkSync, renameSync } from 'node:fs';
import {
  access,
  appendFile,
  chmod,
  constants,
  mkdir,
  mkdtemp,
  open,
  readdir,
  readFile,
  readlink,
  rename,
  rm,
  symlink,
  writeFile,
} from 'node:fs/promises';
import { basename, join } from 'node:path';
import { hasFailedTwice, UNTRIED } from './trial.ts';
import { isNewerVersion } from './versions.ts';

export type VersionsFolder = ReturnType<typeof versionsFolder>;

/** `own` is the version that runs. Only one process at a time may change anything here. */
export function versionsFolder(folder: string, own: string) {
  /** For what is on its way in or out: a kill leaves it there, and the next run removes it. */
  const work = join(folder, 'update');
  const prepared = join(work, 'next');
  const refusals = join(folder, 'failed');
  const placeOf = (version: string) => join(folder, 'versions', version);

  return {
    work,

    async isWritable(): Promise<boolean> {
      const places = [folder, join(folder, 'versions')];
      const checks = places.map((place) => access(place, constants.W_OK));
      return (await Promise.allSettled(checks)).every(({ status }) => status === 'fulfilled');
    },

    holds: (version: string) => existsSync(placeOf(version)),

    /** Versions that never showed a window on this machine. */
    async failed(): Promise<string[]> {
      return existsSync(refusals) ? (await readFile(refusals, 'utf8')).split('\n') : [];
    },

    /** When `orvane` started this version in place of a newer one that does not run: its name. */
    async takeOver(): Promise<string | undefined> {
      const current = currentVersion();
      if (current === own || !hasFailedTwice(placeOf(current))) return undefined;
      await appendFile(refusals, `${current}\n`);
      await link(own, join(folder, 'current'));
      return current;
    },

    /**
     * Brings `version` in, and makes all ready for `install`. `unpack` fills an empty folder that
     * bears no name of a version yet.
     */
    async prepare(version: string, unpack: (into: string) => Promise<void>): Promise<void> {
      await mkdir(work, { recursive: true });
      if (!this.holds(version)) {
        const unpacked = await mkdtemp(join(work, 'new-'));
        await chmod(unpacked, 0o755);
        await writeFile(join(unpacked, UNTRIED), '');
        await unpack(unpacked);
        await rename(unpacked, placeOf(version));
        await flush(join(folder, 'versions'));
      }
      await link(own, join(folder, 'former'));
      await link(version, prepared);
    },

    /** Of what was prepared. One step, and the last of a run: it never waits. */
    install(): void {
      renameSync(prepared, join(folder, 'current'));
    },

    /** Removes versions that nobody needs any more. */
    async clearFormer(): Promise<void> {
      const current = currentVersion();
      const [inUse, failed] = await Promise.all([versionsInUse(folder), this.failed()]);
      for (const version of await readdir(join(folder, 'versions'))) {
        if (version === current || version === own || inUse.has(version)) continue;
        // A newer one was unpacked, and only has to be installed.
        if (isNewerVersion(current, version) && !failed.includes(version)) continue;
        await mkdir(work, { recursive: true });
        const leaving = await mkdtemp(join(work, 'old-'));
        await rename(placeOf(version), leaving); // half a version never bears its name
        await rm(leaving, { recursive: true, force: true });
      }
      const former = join(folder, 'former');
      if (!existsSync(former)) await rm(former, { force: true }); // leads nowhere now
    },

    /** Removes what is on its way, but for files named in `kept`. */
    async clearWork(kept: readonly string[] = []): Promise<void> {
      await mkdir(work, { recursive: true });
      for (const name of await readdir(work)) {
        if (kept.includes(name)) continue;
        // A killed run's `tar` may still write there: then the next run gets it.
        await rm(join(work, name), { recursive: true, force: true }).catch(() => {});
      }
    },
  };

  function currentVersion(): string {
    return basename(readlinkSync(join(folder, 'current')));
  }

  async function link(version: string, place: string): Promise<void> {
    const made = join(work, 'link');
    await mkdir(work, { recursive: true });
    await rm(made, { force: true });
    await symlink(`versions/${version}`, made);
    await rename(made, place);
  }
}

/** A server of tools that another program started may run for days after its version was replaced. */
async function versionsInUse(folder: string): Promise<Set<string>> {
  const start = `${join(folder, 'versions')}/`;
  const programs = await Promise.all(
    (await readdir('/proc'))
      .filter((name) => /^\d+$/.test(name))
      .map(
        (id) =>
          readlink(`/proc/${id}/exe`)
            .catch(() => readFile(`/proc/${id}/cmdline`, 'utf8')) // of somebody who shares the folder
            .catch(() => ''), // ended
      ),
  );
  const ours = programs.filter((program) => program.startsWith(start));
  return new Set(ours.map((program) => program.slice(start.length).split('/')[0]!));
}

async function flush(path: string): Promise<void> {
  const folder = await open(path);
  try {
    await folder.sync();
  } finally {
    await folder.close();
  }
}
