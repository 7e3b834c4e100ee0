// Loads the page that shows published sites, as it comes with the application, and trusts no byte of it
// that its own build has not signed for.

import { createHash } from 'node:crypto';
import { lstatSync, readFileSync, realpathSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { isRecord } from '#base/common/records.ts';
import { TEMPLATE_TOKENS } from '../../common/site-format.ts';
import { scanTechnical } from '../scan/technical.ts';
import { doOverlap } from './folders.ts';

const FILE = /^[A-Za-z0-9._-]+(?:\/[A-Za-z0-9._-]+)*$/;

/** Files that only some sites need. */
export interface ReaderModule {
  name: string;
  files: string[];
}

export interface ReaderBuild {
  /** All but the page, which is the template. */
  files: Map<string, Uint8Array>;
  modules: ReaderModule[];
  template: string;
}

interface Manifest {
  /** The digest of each file. */
  files: Record<string, unknown>;
  modules: ReaderModule[];
}

export function loadReaderBuild(readerRoot: string, vaultRoot: string): ReaderBuild {
  const root = resolve(readerRoot);
  const isOwn = isRealPath(root) && !doOverlap(root, realpathSync(vaultRoot));
  if (!isOwn) throw new Error('Fichiers techniques du reader non indépendants du vault');

  const files = new Map<string, Uint8Array>();
  const manifest = readManifest(root);
  for (const [path, digest] of Object.entries(manifest.files)) {
    if (!FILE.test(path) || path.split('/').includes('..')) {
      throw new Error('Nom de fichier technique inattendu');
    }
    const file = join(root, path);
    if (!lstatSync(file).isFile()) throw new Error('Fichier technique non régulier');
    const bytes = readFileSync(file);
    if (createHash('sha256').update(bytes).digest('hex') !== digest) {
      throw new Error('Fichier technique différent du build vérifié');
    }
    files.set(path, bytes);
  }

  const template = new TextDecoder().decode(files.get('index.html'));
  if (!TEMPLATE_TOKENS.every((token) => template.includes(token))) {
    throw new Error('Gabarit du reader absent ou incomplet');
  }
  const refused = scanTechnical(files, [dirname(root), homedir()]);
  if (refused.length > 0) {
    const findings = refused.map(({ kind, file }) => `${kind} (${file})`);
    throw new Error(`Bundle du reader refusé : ${findings.join(', ')}`);
  }
  files.delete('index.html');
  return { files, template, modules: manifest.modules };
}

function readManifest(root: string): Manifest {
  try {
    const manifest: unknown = JSON.parse(readFileSync(join(root, 'reader-manifest.json'), 'utf8'));
    if (isRecord(manifest) && manifest.v === 1 && Array.isArray(manifest.modules)) {
      if (isRecord(manifest.files)) return manifest as unknown as Manifest;
    }
  } catch {
    // told below, like a manifest of another shape
  }
  throw new Error('Manifeste du reader absent ou mal formé');
}

function isRealPath(path: string): boolean {
  try {
    return realpathSync(path) === path;
  } catch {
    return true; // it is not there: its manifest will be missed
  }
}
