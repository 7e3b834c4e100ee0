// Writes the third-party notices: every package that Orvane runs with, and the text of its licence.
// They are those of this system; on another, a few programs come in another build.

import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const ROOT = join(import.meta.dirname, '..');
const NODE = 'node_modules/node/node_modules'; // its installer fetches the program, which no lock names

const { packages } = readJson('package-lock.json') as { packages: Record<string, { dev?: true }> };
const locked = Object.keys(packages).filter((folder) => folder !== '' && !packages[folder]?.dev);
const folders = new Set([
  ...locked,
  ...readdirSync(join(ROOT, NODE)).map((name) => `${NODE}/${name}`),
]);

const namesByText = new Map<string, Set<string>>();
for (const folder of folders) {
  if (!existsSync(join(ROOT, folder, 'package.json'))) continue; // made for another system
  const { name, version, license } = readJson(`${folder}/package.json`) as Record<string, string>;
  const text = licenceIn(join(ROOT, folder)) || 'The package comes without a text of its licence.';
  const label = [name, version, license && `(${license})`].filter(Boolean).join(' ');
  namesByText.set(text, (namesByText.get(text) ?? new Set()).add(label));
}

const title = 'Third-party notices';
const intro =
  'Orvane is built on the work of the people named here. Each text holds for the packages above it.';
const notices = [
  `${title.toUpperCase()}\n\n${intro}\n`,
  ...[...namesByText].map(([text, names]) => `${[...names].join('\n')}\n\n${text}\n`),
];
writeFileSync(
  join(ROOT, 'resources/legal/THIRD-PARTY-NOTICES.md'),
  notices.join(`\n${'-'.repeat(72)}\n\n`),
);

function licenceIn(folder: string): string {
  const files = readdirSync(folder).filter((name) => /^(?:licen[cs]e|copying|notice)/i.test(name));
  return files.map((file) => readFileSync(join(folder, file), 'utf8').trim()).join('\n\n');
}

function readJson(path: string): unknown {
  return JSON.parse(readFileSync(join(ROOT, path), 'utf8'));
}
