// Prepares a note for the user to look at. Nothing is written here.

import { cutText } from '#base/common/prose/cuts.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import { frontmatterEnd, hasFrontmatter } from '#vault/common/header/frontmatter.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';
import { givenPath, isSource } from './vault-tools.ts';

export async function proposeNote({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const path = givenPath('propose_note', values.path);
  if (!isSource({ path })) refuse(`not_a_source:${path} — choisis un autre dossier`);
  const written = String(values.content);
  const body = cutText(written, TOOL_LIMITS.proposalChars);
  if (!body.trim()) refuse('invalid_params:propose_note — « content » vide');
  const existing = await tools.readNote(path);
  const remarks = [
    ...(existing === null ? [] : ['la note existante est REMPLACÉE']),
    ...(body.length < written.length ? [`texte coupé à ${body.length} caractères`] : []),
  ].join(', ');
  const verb = existing === null ? 'Créer' : 'Remplacer';
  const summary = textOf(values, 'summary') || `${verb} ${path}`;
  const content = existing === null ? body : withHeaderOf(existing, body);
  return proposed(`${verb.toLowerCase()} ${path}${remarks && ` (${remarks})`}`, {
    id,
    kind: 'note',
    target: { kind: 'vault', path },
    title: basenameTitle(path),
    summary: summary + (remarks && ` — ${remarks}`),
    preview: content,
    content,
    baseHash: existing === null ? null : contentHash(existing),
  });
}

/** The user's own properties outlive a new text that has none. */
function withHeaderOf(existing: string, body: string): string {
  return hasFrontmatter(body) ? body : existing.slice(0, frontmatterEnd(existing)) + body;
}
