// Makes the archive that people unpack, and the files that announce it as a release.

import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { Resvg } from '@resvg/resvg-js';
import { facetedMarkHtml } from '#base/ui/brand-mark.ts';
import { packageContents } from './contents.ts';
import { announceRelease, type ReleaseKey } from './release.ts';

const ROOT = join(import.meta.dirname, '../..');

export interface PackageOptions {
  /** Where the archive goes. */
  folder: string;
  /** Signs the release. Without one, the package installs no updates. */
  key?: ReleaseKey | undefined;
  /** Where releases are published. */
  feed: string;
  /** Of gzip, from 1 to 9: a low one is quick. Defaults to 6. */
  compression?: number;
}

/** Answers the archive's path. The pages must be built. */
export function makePackage({ folder, key, feed, compression = 6 }: PackageOptions): string {
  const facts = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
  const version: string = facts.version;
  const archive = join(folder, `orvane-${version}-linux-x64.tar.gz`);
  const stage = join(folder, 'unpacked');
  rmSync(stage, { recursive: true, force: true });
  const home = join(stage, 'Orvane');
  const target = join(home, 'versions', version);

  const { files, imports } = packageContents(ROOT);
  const made = new Set<string>();
  for (const file of files) {
    const place = dirname(join(target, file));
    if (!made.has(place)) mkdirSync(place, { recursive: true });
    made.add(place);
    cpSync(join(ROOT, file), join(target, file));
  }
  cpSync(join(ROOT, 'node_modules/node/bin/node'), join(target, 'node'));
  const { name, type, imports: paths } = facts;
  const manifest = { name, version, type, imports: paths, packaged: true };
  writeFileSync(join(target, 'package.json'), JSON.stringify(manifest, null, 2));
  writeFileSync(join(target, 'resources/icon.png'), drawIcon());
  writeFileSync(join(target, 'resources/app-update.yml'), `url: ${feed}\n`);
  if (key) writeFileSync(join(target, 'resources/release-key.pem'), key.publicPem);
  cpSync(join(import.meta.dirname, 'orvane'), join(home, 'orvane'));
  symlinkSync(`versions/${version}`, join(home, 'current'));

  loadEach(target, imports);
  run('tar', [
    ...['--create', '--file', archive, `--use-compress-program=gzip -${compression}`],
    ...['--sort=name', '--owner=0', '--group=0', '--mode=u+w,go-w,a+rX'],
    ...['--directory', stage, 'Orvane'],
  ]);
  rmSync(stage, { recursive: true });
  if (key) announceRelease(archive, version, key);
  return archive;
}

function drawIcon(): Uint8Array {
  const drawing = facetedMarkHtml().replace('<svg', '<svg xmlns="http://www.w3.org/2000/svg"');
  return new Resvg(drawing).render().asPng();
}

/** Many packages load only when somebody needs them: too late to find that a file is missing. */
function loadEach(folder: string, imports: readonly string[]): void {
  const modules = [
    ...imports,
    'pdfjs-dist/legacy/build/pdf.worker.mjs',
    ...['', '-simd', '-relaxedsimd'].map((kind) => `tesseract.js-core/tesseract-core${kind}.js`),
  ];
  const program = `for (const name of ${JSON.stringify(modules)}) await import(name);`;
  run('./node', ['--input-type=module', '--eval', program], folder);
}

function run(program: string, parameters: readonly string[], cwd?: string): void {
  const { status, error } = spawnSync(program, parameters, { cwd, stdio: 'inherit' });
  if (error) throw error;
  if (status !== 0) throw new Error(`${program} has failed`);
}
