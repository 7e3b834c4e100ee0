// Which notes are never published, whatever is asked for: told by where they lie and what they are.

import { isPublishRefusal } from '../header/fields.ts';
import { type HeaderMap, isNoteRole, resolveRole } from '../header/provenance.ts';
import { baseName, folderNames, normalizePath } from '../paths/entries.ts';
import { stripFolderPrefix } from './names.ts';
import { folderRoleOf } from './roles.ts';

/** Some names are private by themselves. */
const PRIVATE_NAMES =
  /^(?:identity|identit[ée]|studio|pages|journal|memory|private|priv[ée]e?s?|privad[oa]s?)$/i;
const IDENTITY_NAMES = /^(?:identit(?:y|é|e)|identidad)(?:$|\W|_)/i;

/** `header`: keys in lower case. */
export function isNeverPublished(path: string, header: HeaderMap): boolean {
  return (
    isPublishRefusal(header.publish ?? '') ||
    forbiddenPath(path) ||
    isSourcesLog(path, header) ||
    ['work', 'system'].includes(resolveRole(path, header))
  );
}

/** The name, of a folder on the way or its own, that keeps a note out of every site. */
export function privateNameIn(path: string, { role }: HeaderMap = {}): string | undefined {
  const isPrivate = (folder: string) => {
    const inside = `${folder}/-.md`;
    const isOfNoNote = !isNoteRole(role) && ['work', 'system'].includes(resolveRole(inside));
    return strictPath(inside) || chatsPath(inside) || isOfNoNote;
  };
  const own = baseName(normalizePath(path));
  return folderNames(normalizePath(path)).find(isPrivate) ?? (strictPath(own) ? own : undefined);
}

/** What was analysed and when, also of private documents. */
function isSourcesLog(path: string, { origin = 'human' }: HeaderMap): boolean {
  return origin !== 'human' && /(?:^|\/)Sources\/log\.md$/.test(normalizePath(path));
}

export function forbiddenPath(path: string): boolean {
  return strictPath(path) || chatsPath(path) || agentEntryPath(path);
}

export function strictPath(path: string): boolean {
  return (
    foldersOf(path).some((name) => folderRoleOf(name) === 'journal') ||
    [...segmentsOf(path), ...foldersOf(path)].some(
      (name) => /^[._]/.test(name) || PRIVATE_NAMES.test(name) || IDENTITY_NAMES.test(name),
    )
  );
}

export function chatsPath(path: string): boolean {
  return [...segmentsOf(path), ...foldersOf(path)].some((name) => /^chats?$/i.test(name));
}

/** Instructions for assistants that write code: no notes. */
export function agentEntryPath(path: string): boolean {
  return /^(?:agents|claude)\.md$/i.test(normalizePath(path));
}

/** Without their numbers, and without what the tree adds to the name of a copy. */
function foldersOf(path: string): string[] {
  return folderNames(normalizePath(path)).map((name) =>
    stripFolderPrefix(name).replace(/(?: \(copie(?: \d+)?\))+$/, ''),
  );
}

function segmentsOf(path: string): string[] {
  return normalizePath(path).split('/');
}
