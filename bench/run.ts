// What Orvane costs on a vault of 10,000 notes: npm run bench [part of a figure's name]

import { mkdir, mkdtemp, readdir, rm } from 'node:fs/promises';
import { availableParallelism, loadavg, tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Figure } from './figure.ts';
import { makeVault } from './make-vault.ts';

const [wanted = ''] = process.argv.slice(2);
const scratch = await mkdtemp(join(tmpdir(), 'orvane-bench-'));
process.once('SIGINT', () => process.exit(130));
try {
  const root = join(scratch, 'vault');
  // Built once and handed to every figure, so what one figure changes in the vault, the later ones
  // find changed.
  const notes = makeVault(root);
  const figures = (await loadFigures()).filter(({ name }) => matches(name));
  // Six is the length of both `Figure` and `Target`, so the headings fit even when no figure was
  // chosen.
  const width = Math.max(6, ...figures.map(({ name }) => name.length));
  const targetWidth = Math.max(6, ...figures.map(({ target }) => target.length));
  const row = (...[name, target, measured]: [string, string, string]) =>
    console.log(`${name.padEnd(width)}  ${target.padEnd(targetWidth)}  ${measured}`);

  row('Figure', 'Target', 'Measured');
  let missed = 0;
  // One after the other, so that figures do not compete for the processor.
  for (const [index, figure] of figures.entries()) {
    const own = join(scratch, String(index));
    await mkdir(own);
    const { value, isMet } = await figure.measure({ root, notes, scratch: own });
    row(figure.name, figure.target, isMet ? value : `${value}  ← missed`);
    if (!isMet) missed++;
  }
  // The average of the last minute, shared among the processors: 6 on 8 of them is 0.75 and brings
  // the warning.
  const load = loadavg()[0]! / availableParallelism();
  if (load > 0.5) console.log(`\nThis machine is busy (load ${load.toFixed(1)} a processor).`);
  // Sets the code without leaving at once, so that `finally` can still remove the scratch folder.
  process.exitCode = missed > 0 ? 1 : 0;
} finally {
  await rm(scratch, { recursive: true, force: true });
}

function matches(name: string): boolean {
  return name.toLowerCase().includes(wanted.toLowerCase());
}

async function loadFigures(): Promise<Figure[]> {
  const folder = join(import.meta.dirname, 'figures');
  // Sorted because `readdir` promises no order; `Promise.all` keeps it, so the table follows the
  // file names.
  const files = (await readdir(folder)).filter((name) => name.endsWith('.ts')).sort();
  const modules = await Promise.all(files.map((name) => import(join(folder, name))));
  // Each module must export an array named `figures`; the cast does not check it.
  return modules.flatMap(({ figures }) => figures as Figure[]);
}
