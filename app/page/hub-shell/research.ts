// Turns a web research into notes, cards and links.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import type { WebResearch } from './chat.ts';
import { autoAtomizeAfterIngest, buildResearchNotes, researchFolderName } from './factories.ts';
import { readSafe } from './ports.ts';
import { fileTitle, type Shell } from './shell.ts';

/** Notes that cannot be made are left out; none at all is an error. */
export async function atomizeResearch(
  shell: Shell,
  research: WebResearch,
): Promise<{ notes: number; cards: number; folder: string }> {
  const bridge = getOrvane();
  const vault = bridge?.vault;
  if (!vault?.createNote) throw new Error('exclusive_create_unavailable');
  const notes = buildResearchNotes(research, {
    date: new Date().toISOString().slice(0, 10),
    labels: {
      extract: translate('crawler.atomize.label.extract'),
      source: translate('crawler.atomize.label.source'),
      query: translate('crawler.atomize.label.query'),
      score: translate('crawler.atomize.label.score'),
    },
  });
  const [first] = notes;
  if (!first) return { notes: 0, cards: 0, folder: '' };
  const vaultId = (await bridge?.app?.info?.())?.vaultRoot;
  if (!vaultId) throw new Error('VAULT_ROOT_MISSING');
  const folder = first.path.slice(0, Math.max(0, first.path.lastIndexOf('/')));

  const created: { path: string; title: string }[] = [];
  for (const { path, content, title } of notes) {
    const context = writeContext(path, { confirmed: true });
    try {
      await vault.createNote(path, content, context, { vaultId });
      created.push({ path, title: title ?? fileTitle(path) });
    } catch (error) {
      console.warn('[crawler] createNote refused', error);
    }
  }
  if (created.length === 0) throw new Error('nothing_written');
  shell.learnNotes(created.map(({ path }) => path));

  const name = researchFolderName(research.question);
  const { cards } = await autoAtomizeAfterIngest({
    notes: created,
    author: name,
    source: name,
    deckTitle: name,
    deckId: `crawler:${research.researchId}`,
    readNote: readSafe,
    writeNote: (path: string, content: string) =>
      vault.writeNote?.(path, content, writeContext(path)),
    async queryIndex(query: string, count: number) {
      const hits = (await vault.queryContext?.(query, count)) ?? [];
      return (hits as { path: string; content: string }[]).map(({ path, content }) => ({
        path,
        snippet: content,
      }));
    },
    auto: shell.ingest._autoAtomizeDeps,
    lang: readProfilePreferences().outputLanguage,
  });
  const message = translate('crawler.toast.atomized', { notes: created.length, folder });
  eventBus.emit('toast:success', { message });
  return { notes: created.length, cards, folder };
}

function writeContext(path: string, extra: { confirmed?: true } = {}) {
  const provenance = { origin: 'ai', role: 'resource' } as const;
  return buildWriteContext('kivo', 'crawler-atomize', [path], { ...provenance, ...extra });
}
