// Moves files and folders to the system's trash. When that fails they stay where they are.

import { lstat, mkdir, open, realpath, rename, rm } from 'node:fs/promises';
import { homedir } from 'node:os';
import { basename, dirname, extname, join, relative, resolve } from 'node:path';
import { appleScriptCommand, powerShellCommand, runCommand } from './program.ts';

export async function moveToTrash(path: string): Promise<void> {
  const target = resolve(path);
  await lstat(target); // a missing entry fails here, with its own code
  if (process.platform === 'darwin')
    return throwUnless(await runCommand(appleScriptCommand(MAC, target)));
  if (process.platform === 'win32')
    return throwUnless(await runCommand(powerShellCommand(WINDOWS, target)));
  await moveToDesktopTrash(target);
}

function throwUnless(finished: { code: number | null } | undefined): void {
  if (finished?.code !== 0) throw new Error('The system’s trash did not take it');
}

const MAC = `function run([path]) {
  ObjC.import('Foundation');
  const url = $.NSURL.fileURLWithPath(path);
  const moved = $.NSFileManager.defaultManager.trashItemAtURLResultingItemURLError(url, null, null);
  if (!moved) throw new Error('refused');
}`;

// Disks without a recycle bin delete for good, and do not say so.
const WINDOWS = `
  if ($data.StartsWith('\\\\')) { exit 3 }
  if (([IO.DriveInfo]$data.Substring(0, 1)).DriveType -ne 'Fixed') { exit 3 }
  Add-Type -AssemblyName Microsoft.VisualBasic
  $io = [Microsoft.VisualBasic.FileIO.FileSystem]
  if ([IO.Directory]::Exists($data)) {
    $io::DeleteDirectory($data, 'OnlyErrorDialogs', 'SendToRecycleBin', 'ThrowException')
  } else {
    $io::DeleteFile($data, 'OnlyErrorDialogs', 'SendToRecycleBin', 'ThrowException')
  }`;

/** A trash folder, and how it names the place from which an entry came. */
interface Trash {
  folder: string;
  origin: string;
}

/** In bytes: leaves room for a number and for `.trashinfo` in the 255 that a disk takes. */
const LONGEST_NAME = 240;

/** The trash that Linux desktops share: the entry in `files`, its origin in `info`. */
async function moveToDesktopTrash(path: string): Promise<void> {
  const { folder, origin } = await trashFor(path);
  await mkdir(join(folder, 'files'), { recursive: true, mode: 0o700 });
  await mkdir(join(folder, 'info'), { recursive: true, mode: 0o700 });
  const where = origin.split('/').map(encodeURIComponent).join('/');
  const text = `[Trash Info]\nPath=${where}\nDeletionDate=${localTime(new Date())}\n`;
  const { name, info } = await reserveName(folder, basename(path), text);
  try {
    await rename(path, join(folder, 'files', name));
  } catch (error) {
    await rm(info, { force: true });
    throw error;
  }
}

/** The user's own trash, or that of the disk on which the entry lies. */
async function trashFor(path: string): Promise<Trash> {
  const real = join(await realpath(dirname(path)), basename(path));
  const data = process.env.XDG_DATA_HOME || join(homedir(), '.local/share');
  const home = join(data, 'Trash');
  await mkdir(home, { recursive: true, mode: 0o700 });
  const { dev } = await lstat(real);
  if ((await lstat(home)).dev === dev) return { folder: home, origin: real };

  let top = dirname(real);
  while (dirname(top) !== top && (await lstat(dirname(top))).dev === dev) top = dirname(top);
  const user = process.getuid?.() ?? 0;
  const shared = await lstat(join(top, '.Trash')).catch(() => undefined);
  const isShared = shared?.isDirectory() && (shared.mode & 0o1000) !== 0;
  const folder = isShared ? join(top, '.Trash', String(user)) : join(top, `.Trash-${user}`);
  return { folder, origin: relative(top, real) };
}

/** Writing the info file takes the name: two entries of one name may come at the same time. */
async function reserveName(folder: string, wanted: string, text: string) {
  const ending = extname(wanted);
  const letters = [...basename(wanted, ending)];
  const isTooLong = () => Buffer.byteLength(letters.join('') + ending) > LONGEST_NAME;
  while (letters.length > 0 && isTooLong()) letters.pop();
  const stem = letters.join('');
  for (let count = 1; ; count++) {
    const name = count === 1 ? stem + ending : `${stem}.${count}${ending}`;
    const info = join(folder, 'info', `${name}.trashinfo`);
    try {
      const file = await open(info, 'wx', 0o600);
      await file.writeFile(text).finally(() => file.close());
      if (!(await lstat(join(folder, 'files', name)).catch(() => undefined))) return { name, info };
      await rm(info); // an entry without its info stands there
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    }
  }
}

function localTime(date: Date): string {
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 19);
}
