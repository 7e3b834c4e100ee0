// Which files a packaged Orvane runs with: the main process with its threads and worker processes, the
// built pages, and the packages that all of these load.

import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { stripTypeScriptTypes } from 'node:module';
import { dirname, join, posix } from 'node:path';
import { importsOf } from '../imports.ts';

const FIRST_MODULE = 'app/main/start.ts';

/** Beside the modules, whole. */
const FOLDERS = ['dist/pages', 'dist/preload', 'dist-web-reader', 'resources'];

/** Nothing runs it. Licences are none of these. */
const IDLE_FILES = /(?:\.map|\.[cm]?ts|\.tsbuildinfo)$|^(?:test|tests|__tests__|\.github)\//;

/** Of packages that bring the same thing in several forms, the one that is loaded. */
const USED_FILES: Readonly<Record<string, RegExp>> = {
  'pdfjs-dist': /^(?:legacy\/build\/pdf(?:\.worker)?\.mjs$|cmaps|standard_fonts|wasm|iccs)/,
  'tesseract.js': /^src\//,
  'tesseract.js-core': /core(?:-simd|-relaxedsimd)?\.(?:js|wasm)$/,
};
const ALWAYS_USED = /^(?:package\.json$|licen[cs]e|copying|notice)/i;

export interface Contents {
  /** Below the project's folder; they keep their place. */
  files: string[];
  /** All that the modules load by a package's name, such as `yaml` or `undici`. */
  imports: string[];
}

export function packageContents(root: string): Contents {
  const { modules, imports } = followImports(root);
  const packages = followPackages(root, imports);
  return {
    files: [
      ...modules,
      ...FOLDERS.flatMap((folder) => filesBelow(root, folder)),
      ...packages.flatMap((folder) => {
        const used = USED_FILES[folder.replace(/^.*node_modules\//, '')];
        return filesBelow(root, folder).filter((path) => {
          const name = path.slice(folder.length + 1);
          if (name.startsWith('node_modules/')) return false; // packages of their own
          return ALWAYS_USED.test(name) || (used ? used.test(name) : !IDLE_FILES.test(name));
        });
      }),
    ],
    imports,
  };
}

/** Folder names do not tell what the main process needs: it hands some modules on to the pages. */
function followImports(root: string) {
  const modules = new Set([FIRST_MODULE]);
  const imports = new Set<string>();
  for (const path of modules) {
    if (!/\.m?[jt]s$/.test(path)) continue;
    const code = stripTypeScriptTypes(readFileSync(join(root, path), 'utf8'));
    for (const name of importsOf(code.replace(/^\s*(?:\/\/|\/?\*).*$/gm, ''))) {
      if (name.startsWith('#')) modules.add(name.slice(1));
      else if (name.startsWith('.')) modules.add(posix.join(dirname(path), name));
      else imports.add(name);
    }
  }
  modules.delete('package.json'); // the package has one of its own
  const { dependencies, optionalDependencies } = readManifest(root, '.');
  const known = { ...dependencies, ...optionalDependencies };
  return { modules, imports: [...imports].filter((name) => packageOf(name) in known) };
}

/** The folders of these packages, and of all that they depend on. */
function followPackages(root: string, imports: readonly string[]): string[] {
  const folders = new Set(imports.map((name) => `node_modules/${packageOf(name)}`));
  for (const folder of folders) {
    const { dependencies, optionalDependencies } = readManifest(root, folder);
    for (const name of Object.keys({ ...dependencies, ...optionalDependencies })) {
      const places = [`${folder}/node_modules/${name}`, `node_modules/${name}`];
      const found = places.find((place) => existsSync(join(root, place)));
      if (found) folders.add(found);
      else if (!optionalDependencies?.[name]) throw new Error(`${folder} lacks ${name}`);
    }
  }
  return [...folders];
}

/** `@scope/name/file.js` belongs to `@scope/name`. */
function packageOf(name: string): string {
  return name.split('/', name.startsWith('@') ? 2 : 1).join('/');
}

interface Manifest {
  dependencies?: Record<string, string>;
  optionalDependencies?: Record<string, string>;
}

function readManifest(root: string, folder: string): Manifest {
  return JSON.parse(readFileSync(join(root, folder, 'package.json'), 'utf8'));
}

function filesBelow(root: string, folder: string): string[] {
  return readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => posix.join(entry.parentPath, entry.name).slice(root.length + 1));
}
