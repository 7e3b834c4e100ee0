// Holds every import against the order of the house. Tests are free.

import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
import { importsOf } from './imports.ts';

/** Each may use those before it. Some only have their place yet. */
const ORDER = [
  'shell',
  'base',
  'vault',
  'features/rendering',
  'features/models',
  'features/editor',
  'features/graph',
  'features/notes',
  'features/tree',
  'features/extraction',
  'features/preview',
  'features/search',
  'features/memory',
  'features/thinking',
  'features/visuals',
  'features/learning',
  'features/ingest',
  'features/review',
  'features/library',
  'features/commands',
  'features/assistant',
  'features/clients',
  'features/cockpit',
  'features/hub',
  'features/publishing',
  'features/universes',
  'features/first-run',
  'features/desktop',
  'features/settings',
  'site',
  'app',
];

/** What code may use by the folder it stands in: some of it runs in pages, some beside them. */
const PURE = ['common', 'contract', 'texts'];
const SIDES: Readonly<Record<string, readonly string[]>> = {
  shell: ['shell'],
  common: PURE,
  contract: PURE,
  texts: PURE,
  main: [...PURE, 'shell', 'main'],
  page: [...PURE, 'shell', 'page', 'ui'],
  ui: [...PURE, 'shell', 'page', 'ui'],
  site: [...PURE, 'page', 'ui', 'site'],
};

const UNIVERSE = 'features/graph/page/';
const UNIVERSE_PANELS = `${UNIVERSE}panels/`;

const root = join(import.meta.dirname, '..');
const faults = ['contract', 'shell', 'base', 'vault', 'features', 'app', 'site'].flatMap((folder) =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .map((path) => posix.join(folder, path.replaceAll('\\', '/')))
    .filter((path) => path.endsWith('.ts') && !path.endsWith('.test.ts'))
    .flatMap((path) =>
      ownImportsOf(path).flatMap((imported) => {
        const fault = faultOf(path, imported);
        return fault ? [`${path} imports ${imported}: ${fault}`] : [];
      }),
    ),
);
for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;

/** As they are written; packages do not count. */
function ownImportsOf(path: string): string[] {
  return importsOf(readFileSync(join(root, path), 'utf8')).filter((name) => /^[#.]/.test(name));
}

function faultOf(path: string, name: string): string | undefined {
  const isFromRoot = name.startsWith('#');
  const imported = isFromRoot ? name.slice(1) : posix.join(dirname(path), name);
  if (!imported.includes('/')) return undefined; // package.json
  const [user, used] = [placeOf(path), placeOf(imported)];
  if (isFromRoot !== (user.part !== used.part)) {
    return 'modules name those of their own part by a relative path, all others from the root';
  }
  if (!SIDES[user.side]?.includes(used.side)) return `${user.side}/ may not use ${used.side}/`;
  if (imported.startsWith(UNIVERSE_PANELS) && isUniverse(path)) {
    return 'a published page shows the universe without its panels';
  }
  if (user.part === 'contract' || used.part === 'contract') return undefined;
  const [from, to] = [ORDER.indexOf(user.part), ORDER.indexOf(used.part)];
  if (from === -1) return `${user.part} needs a place in tools/check-imports.ts`;
  return to > from ? `${used.part} comes after ${user.part}` : undefined;
}

function isUniverse(path: string): boolean {
  return path.startsWith(UNIVERSE) && !path.startsWith(UNIVERSE_PANELS);
}

/** `features/tree/page/menus.ts` is the page's side of `features/tree`. */
function placeOf(path: string): { part: string; side: string } {
  const [first = '', second = '', third = ''] = path.replace(/\.ts$/, '').split('/');
  if (first === 'features') return { part: `${first}/${second}`, side: third };
  const isWhole = first === 'shell' || first === 'contract' || first === 'site';
  return { part: first, side: isWhole ? first : second };
}
