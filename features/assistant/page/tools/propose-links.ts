// Prepares links from a note to others for the user to look at.

import { cutText } from '#base/common/prose/cuts.ts';
import { detectLanguage } from '#base/common/prose/language.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import { formatConnectionLine } from '#features/ingest/common/connection-lines.ts';
import { addLinksToNote, newLinkSuggestions } from '#features/ingest/common/connections.ts';
import {
  type LinkTarget,
  selectLinkTargets,
  suggestLinksForNote,
} from '#features/ingest/page/links/suggest.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';
import { noteHash } from './note-hash.ts';
import { safeNotePath } from './note-paths.ts';
import { noteNamed } from './stored-path.ts';
import type { ToolSet } from './tool-set.ts';
import { givenPath, isSource } from './vault-tools.ts';

export async function proposeLinks({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const path = givenPath('propose_links', values.path);
  if (!isSource({ path }))
    refuse(`not_a_source:${path} — ceci n'est pas une note de l'utilisateur`);
  const content = await tools.readNote(path);
  if (content === null)
    refuse(`not_found:${path} — cette note n'existe pas ; relance search_vault`);
  const note = { path, title: basenameTitle(path), content };
  const complete = tools.complete ?? refuse('unavailable:propose_links');
  const scope = await linkScope(path, values, tools);
  const suggested = scope
    ? await selectLinkTargets(note, scope, { complete })
    : await suggestLinksForNote(note, {
        complete,
        queryIndex: async (query, limit) =>
          (await tools.searchVault(query, limit)).filter(isSource),
      });
  const links = newLinkSuggestions(content, suggested);
  if (links.length === 0) {
    refuse(`no_links:${path} — aucune note du vault ne partage un concept franc`);
  }
  const { title } = note;
  return proposed(`${links.length} lien(s) pour ${path}`, {
    id,
    kind: 'links',
    title,
    target: { kind: 'vault', path },
    summary: links.map((link) => `[[${link.title}]]`).join(' · '),
    preview: links.map(formatConnectionLine).join('\n'),
    content: addLinksToNote(content, links, detectLanguage(content) ?? 'fr'),
    baseHash: noteHash(content),
    madeFrom: links.flatMap(({ title, reason }) => (reason && noteNamed(title)) || []),
  });
}

/** The notes among which the links are chosen; undefined when the user named none. */
async function linkScope(
  path: string,
  values: ToolRun['values'],
  tools: ToolSet,
): Promise<{ targets: LinkTarget[]; explicit: boolean } | undefined> {
  const [named, query] = [textOf(values, 'targets'), textOf(values, 'query')];
  if (!named && !query) return undefined;
  const most = TOOL_LIMITS.linkTargetsMax;
  const found: readonly LinkTarget[] = named
    ? named.split(/[|,\n]/).map((target) => ({ path: noteNamed(target) ?? target.trim() }))
    : await tools.searchVault(query, most + 1);
  const targets = found
    .filter((target) => safeNotePath(target.path) !== null && isSource(target))
    .filter((target) => target.path !== path)
    .slice(0, most);
  if (targets.length === 0) {
    refuse(
      `no_targets:${path} — aucune note cible trouvée pour « ${cutText(named || query, 80)} »`,
    );
  }
  return { targets, explicit: named !== '' };
}
