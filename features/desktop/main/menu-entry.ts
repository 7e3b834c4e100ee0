// Enters the installed Orvane in the desktop's menu of applications, for this user alone.

import { mkdir } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { APP_FOLDER, lastingPath } from '#base/main/application.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';

/** Answers the file that it wrote. Whoever moves `installFolder` later calls this again. */
export async function addToMenu(installFolder: string): Promise<string> {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications');
  const file = join(folder, 'orvane.desktop');
  await mkdir(folder, { recursive: true });
  const icon = lastingPath(join(APP_FOLDER, 'resources/icon.png'));
  await atomicWriteText(file, menuEntry(join(installFolder, 'orvane'), icon));
  return file;
}

/** Many desktops refuse an entry whose program has a "%" in its path, so the program is `sh`. */
export function menuEntry(program: string, icon: string): string {
  const quoted = `"${program.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')}"`;
  return `[Desktop Entry]
Type=Application
Name=Orvane
Comment=Your notes as a universe
Comment[fr]=Tes notes, en univers
Comment[es]=Tus notas, como un universo
TryExec=${escaped(program)}
Exec=sh ${escaped(quoted)}
Icon=${escaped(icon)}
StartupWMClass=Orvane
Categories=Office;
Terminal=false
`;
}

function escaped(value: string): string {
  return value.replaceAll('\\', '\\\\').replaceAll('\n', '\\n');
}
