// Writes the map of a folder anew: a note that leads to the others. A map that a person wrote is
// never touched.

import { utcDateIso } from '#base/common/local-date.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { baseName, joinPath, noteBaseName, parentPath } from '#vault/common/paths/entries.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { GENERATED_MOC_MARKER } from '../common/moc-texts.ts';
import { MOC_NAME, regenerateMoc } from './moc.ts';

export interface MocWriterOptions {
  selectedNote(): string | null;
  openNote(path: string): void;
  /** A map may be a new note. */
  onWritten(): void;
}

/** Answers what writes the map of a folder: that of the selected note unless one is named. */
export function createMocWriter({ selectedNote, openNote, onWritten }: MocWriterOptions) {
  return (folder?: string): void => {
    if (folder !== undefined) {
      void write(folder);
      return;
    }
    const selected = selectedNote();
    if (selected?.endsWith('.md') && selected.includes('/')) {
      void write(parentPath(selected));
      return;
    }
    eventBus.emit('toast:info', {
      message: translate('moc.regen.noSelTitle'),
      sub: translate('moc.regen.noSelSub'),
    });
  };

  async function write(folder: string): Promise<void> {
    const vault = getOrvane()?.vault;
    if (!vault) return;
    const name = baseName(folder) || 'Corpus';
    eventBus.emit('toast:info', { message: translate('moc.regen.progress'), sub: name });
    const result = await generate(vault, folder, name).catch((error) => {
      console.error('[moc] regen failed:', error);
    });
    if (!result) {
      eventBus.emit('toast:error', {
        message: translate('moc.regen.failTitle'),
        sub: translate('moc.regen.failSub'),
      });
      return;
    }
    const file = baseName(result.mocPath);
    eventBus.emit('toast:success', {
      message: translate('moc.regen.doneTitle'),
      sub: translatePlural('moc.regen.doneSub', result.noteCount, { file }),
    });
    openNote(result.mocPath);
    onWritten();
  }
}

async function generate(vault: NonNullable<PageBridge['vault']>, folder: string, name: string) {
  const existing = await findGeneratedMoc(vault, folder);
  const mocPath = existing ?? joinPath(folder, `MOC — ${name}.md`);
  return regenerateMoc(
    {
      folder,
      mocPath,
      author: name,
      sourceTitle: name,
      date: utcDateIso(),
      lang: currentLanguage(),
    },
    {
      async complete({ system, user }) {
        const answer = await getOrvane()?.llm?.complete?.({
          origin: 'user',
          tier: 'synthesis',
          messages: [
            { role: 'system', content: system },
            { role: 'user', content: user },
          ],
          temperature: 0.4,
        });
        return answer?.ok && !answer.code ? answer.text : ''; // half a map would miss notes
      },
      listNotes: async (path) => vault.listNotes?.(path),
      readNote: async (path) => vault.readSafe?.(path),
      /** Over a map of ours, else only where nothing stands yet. */
      async writeNote(path, content) {
        const context = buildWriteContext('kivo', 'moc', [path], {
          origin: 'ai',
          role: 'resource',
        });
        if (path === existing) return vault.writeNote?.(path, content, context);
        const vaultId = (await getOrvane()?.app?.info?.())?.vaultRoot;
        return vault.createNote?.(path, content, context, vaultId ? { vaultId } : null);
      },
    },
  );
}

/** The map that was written here before. One beside the folder is that of another. */
async function findGeneratedMoc(
  vault: NonNullable<PageBridge['vault']>,
  folder: string,
): Promise<string | undefined> {
  for (const { name, isDir } of await listFolder(folder)) {
    if (isDir || !MOC_NAME.test(noteBaseName(name))) continue;
    const path = joinPath(folder, name);
    const text = await vault.readSafe?.(path);
    if (text?.includes(GENERATED_MOC_MARKER)) return path;
  }
  return undefined;
}

interface FolderEntry {
  name: string;
  path: string;
  isDir: boolean;
}

/** A folder that cannot be read holds nothing. */
async function listFolder(folder: string): Promise<FolderEntry[]> {
  const entries = await getOrvane()
    ?.vault?.listNotes?.(folder)
    .catch(() => []);
  return (entries ?? []) as FolderEntry[];
}
