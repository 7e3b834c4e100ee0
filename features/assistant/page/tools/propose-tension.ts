// Prepares a note in which two others that contradict each other can be reconciled. Nothing is written
// here.

import { clipText } from '#base/common/prose/cuts.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { joinVaultPath } from '#vault/common/links/media-paths.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { tensionNoteBody } from '#vault/common/tensions.ts';
import { linkNameOf } from '#vault/page/link-names.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun } from './answers.ts';
import { givenPath, missingNote } from './vault-tools.ts';

/** Two of them have to fit into the name of a file. */
const MOST_NAME_CHARS = 80;

export async function proposeTensionNote({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const a = givenPath('propose_tension_note', values.a);
  const b = givenPath('propose_tension_note', values.b);
  if (a === b) refuse('no_tension:une note ne se contredit pas avec elle-même — nomme DEUX notes');
  for (const path of [a, b]) if ((await tools.readNote(path)) === null) refuse(missingNote(path));
  const pair = [a, b].map((path) => clipText(basenameTitle(path), MOST_NAME_CHARS)).join(' ↔ ');
  const path = joinVaultPath(parentPath(a), `Tension — ${pair}.md`);
  if ((await tools.readNote(path)) !== null) {
    refuse(`already_exists:${path} — cette note existe déjà ; lis-la, ou modifie-la`);
  }
  const content = tensionNoteBody(a, b, readProfilePreferences().outputLanguage, linkNameOf);
  return proposed(`note de tension ${path}`, {
    id,
    kind: 'tension',
    target: { kind: 'vault', path },
    title: basenameTitle(path),
    summary: pair,
    preview: content,
    content,
    baseHash: null,
    madeFrom: [a, b],
  });
}
