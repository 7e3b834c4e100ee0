// Keeps what a web research found as notes, with cards and links like those of any other source.

import { utcDateIso } from '#base/common/local-date.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { notesBehind } from '#features/thinking/page/handed-texts.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { changeNote } from '#vault/page/change-note.ts';
import { privacyOfNew } from '#vault/page/private-sources.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import type { CreatedNote } from '../common/progress.ts';
import { buildResearchNotes, type Research, researchFolderName } from '../common/research-notes.ts';
import { type AutoAtomizeDeps, autoAtomizeAfterIngest } from './run/follow-up.ts';
import { ensureVaultRoot } from './run/gate.ts';

/**
 * Counts what was really written, not what was planned. The folder is empty only when the research
 * gave nothing to keep.
 */
export interface KeptResearch {
  notes: number;
  cards: number;
  folder: string;
}

/** Rejects when no note could be written. */
export async function atomizeResearch(
  research: Research,
  { auto, learnNotes }: { auto: AutoAtomizeDeps; learnNotes(paths: readonly string[]): void },
): Promise<KeptResearch> {
  const { outputLanguage: lang } = readProfilePreferences();
  const notes = buildResearchNotes(research, {
    date: utcDateIso(),
    say: (label) => translateIn(lang, `crawler.atomize.label.${label}`),
  });
  // Nothing to keep is no failure: it answers before the vault is asked for, with no toast and no
  // call of learnNotes.
  if (notes.length === 0) return { notes: 0, cards: 0, folder: '' };
  const vaultId = await ensureVaultRoot();
  const vault = getOrvane()!.vault!;
  const madeFrom = notesBehind(research.question); // each says what was looked for
  // Serves both the first write and the later changes by the follow-up, so that both name the same
  // notes in madeFrom.
  const contextFor = (path: string) =>
    buildWriteContext('kivo', 'crawler-atomize', [path], {
      madeFrom,
      ...({ origin: 'ai', role: 'resource', confirmed: true } as const),
    });
  const notesCreated: CreatedNote[] = [];
  // One refused note does not stop the others: of five with two refused, three go on to the cards,
  // the toast and the counts.
  for (const { path, title, content } of notes) {
    try {
      await vault.createNote!(path, content, contextFor(path), { vaultId });
      notesCreated.push({ path, title });
    } catch (error) {
      console.warn('[crawler] createNote refused', path, error);
    }
  }
  // Thrown only after each note was tried; the single reasons stand in the console.
  if (notesCreated.length === 0) throw new Error('nothing_written');
  // Comes before the follow-up, so the written notes are made known even if that rejects.
  learnNotes(notesCreated.map(({ path }) => path));

  const name = researchFolderName(research.question);
  // The deck's id comes from the research's id, so another run on the same research names the same
  // deck.
  const { cards } = await autoAtomizeAfterIngest({
    notesCreated,
    author: name,
    source: name,
    deckTitle: name,
    auto,
    lang,
    deckId: `crawler:${research.researchId}`,
    readNote: async (path) => vault.readSafe?.(path),
    changeNote: (path, change) => changeNote(path, change, contextFor(path)),
    async queryIndex(query, limit) {
      // Without a query function, or without an answer from it, there are simply no hits.
      const hits = (await vault.queryContext?.(query, limit)) ?? [];
      return hits.map(({ path, content }) => ({ path, snippet: content }));
    },
  });
  // Taken from the first note that was written, which may not be the first that was planned.
  const folder = parentPath(notesCreated[0]!.path);
  const message = translate('crawler.toast.atomized', { notes: notesCreated.length, folder });
  const paths = notesCreated.map(({ path }) => path);
  eventBus.emit('toast:success', { message, ...(await privacyOfNew(paths)) });
  return { notes: notesCreated.length, cards, folder };
}
