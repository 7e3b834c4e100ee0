// Whether a universe is still young, which is to say how many of its notes its user wrote; and what
// a first capture takes in.

import type { NoteIndexManifest } from './note-index/model.ts';
import { baseName, isMd, parentPath } from './paths/entries.ts';
import { isIndexInfra } from './paths/index-infra.ts';
import { folderRoleOf } from './structure/roles.ts';
import { isInfrastructureFolderPath, isInfrastructureNote } from './structure/system-notes.ts';

/** With fewer notes of their own, somebody has only begun. */
const YOUNG_VAULT_NOTES = 20;

export const DUMP_MIN_CHARS = 20;
export const DUMP_PDF_MAX_BYTES = 50 * 1024 * 1024;
export const DUMP_TITLE_MAX_CHARS = 80;

/** Seven notes that a new universe may begin with, in a folder at its root. */
const STARTER_GUIDE_FOLDER = 'Orvane — Guide';

const TEMPLATE = /^_(?:modèle|model|template|modelo) *[—–-] *.+\.md$/i;
const WELCOME_NOTE = /^(?:bienvenue|welcome|bienvenida)\.md$/i;
const INGEST_INDEX = /^index — [a-z0-9]+(?: ?\(\d+\))?\.md$/i;
const METRICS_MIRROR = /^tasks\/metrics\/\d{4}-\d{2}\.md$/;

/** Orvane's own models of notes, such as "_Modèle — Projets". */
export function isOwnTemplatePath(path: string): boolean {
  return TEMPLATE.test(baseName(path));
}

/** Notes that came with the application: its guide, models of notes, the welcome. */
export function isStarterOrTemplatePath(path: string): boolean {
  const clean = path.replaceAll('\\', '/');
  return (
    clean.split('/', 1)[0] === STARTER_GUIDE_FOLDER ||
    isOwnTemplatePath(clean) ||
    isWelcomeNotePath(clean)
  );
}

/** The figures of a month, which Orvane writes anew whenever they change. */
export function isMetricsNotePath(path: string): boolean {
  return METRICS_MIRROR.test(path);
}

/** The note that greets the user of a new universe. */
export function isWelcomeNotePath(path: string): boolean {
  return WELCOME_NOTE.test(baseName(path)) && folderRoleOf(parentPath(path)) === 'inbox';
}

export function isUserNotePath(path: string): boolean {
  const clean = path.replaceAll('\\', '/').replace(/^\.\//, '');
  return (
    isMd(clean) &&
    !isIndexInfra(clean) &&
    !isStarterOrTemplatePath(clean) &&
    !INGEST_INDEX.test(baseName(clean)) &&
    !isMetricsNotePath(clean) &&
    !isInfrastructureFolderPath(clean) &&
    !isInfrastructureNote(clean)
  );
}

/** Undefined: not known yet, ask again after the next change of the index. */
export function isYoungVault(
  manifest: Partial<Pick<NoteIndexManifest, 'entries'>> | null | undefined,
  threshold = YOUNG_VAULT_NOTES,
): boolean | undefined {
  if (!manifest?.entries) return undefined;
  let count = 0;
  for (const { path } of Object.values(manifest.entries)) {
    if (isUserNotePath(path)) count++;
    if (count >= threshold) return false; // a large vault is not looked through
  }
  return count < threshold;
}
