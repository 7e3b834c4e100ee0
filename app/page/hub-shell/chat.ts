// What the assistant's chat can reach in this window, and the pages and scripts that it made.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import {
  createChatTools,
  createMcpCaptureSource,
  dispatchAppAction,
  instrumentWebTools,
  PANEL_ACTION_IDS,
  saveKivoPage,
} from './factories.ts';
import type { Opener } from './open.ts';
import { noteTitle, type Shell } from './shell.ts';

export function createChatHooks(shell: Shell, opener: Opener) {
  return {
    openNote: (path: string) => opener.note(path),
    openGraph: () => dispatchAppAction('map.open', {}, { surface: 'kivo' }),
    openSettings: (anchor?: string) => shell.settings.open(anchor),
    openStudio: () => shell.pages.open(),
    async openPanel(name: string): Promise<void> {
      const action = Object.hasOwn(PANEL_ACTION_IDS, name) && PANEL_ACTION_IDS[name];
      if (action) await dispatchAppAction(action, {}, { surface: 'kivo' });
    },
    creation: shell.artifacts,
    noteDraft: (path: string) => shell.reader.getDraft(path),
    currentNote(): { path: string; title: string } | null {
      const path = shell.reader.isOpen() ? shell.reader.getCurrentId() : null;
      return path ? { path, title: noteTitle(shell, path) } : null;
    },
    applyNoteEdit: (path: string, before: string, after: string) =>
      shell.reader.applyExternalEdit(path, before, after),
    refreshNote: (path: string) => shell.reader.refreshIfShown(path),
    flushNote: (path: string) => shell.reader.flushIfShown(path),
    webAllowed: () => shell.webAllowed,
    reopenArtifact: (kind: string, ref: ArtifactRef) => reopenArtifact(shell, kind, ref),
    openCrawler: (researchId?: string) => shell.crawler.open(researchId, { reveal: true }),
  };
}

export interface ArtifactRef {
  slug?: string;
  filename?: string;
}

/** Shows a page or a script again; one that is gone leaves the panel on its list. */
async function reopenArtifact(shell: Shell, kind: string, ref: ArtifactRef): Promise<void> {
  const store = getOrvane()?.kivoPages;
  if (!store) return;
  if (kind === 'page' && ref.slug) {
    const page = (await store.open?.(ref.slug).catch(() => null)) as {
      ok?: boolean;
      html?: string;
    };
    if (page?.ok && page.html) shell.pages.show(page.html, ref.slug);
    else shell.pages.open();
  }
  if (kind === 'code' && ref.filename) {
    const answer = await store.openCode?.(ref.filename).catch(() => null);
    const script = answer as { ok?: boolean; code?: string } | null;
    if (!script?.ok || script.code === undefined) {
      shell.pages.open();
      return;
    }
    const unknown = { language: '', explanation: '', citations: [] };
    shell.pages.showCode({ ok: true, code: script.code, ...unknown, filename: ref.filename });
  }
}

/** Where the studio's panel keeps what the assistant makes. */
export function createPagesPort(shell: Shell, opener: Opener) {
  const context = buildWriteContext('kivo', 'kivo', ['.orvane/pages', '.orvane/artifacts'], {
    confirmed: true,
    role: 'work',
    origin: 'ai',
  });
  type Store = NonNullable<NonNullable<ReturnType<typeof getOrvane>>['kivoPages']>;
  const ask = async (call: (store: Store) => Promise<unknown> | undefined): Promise<unknown> => {
    const store = getOrvane()?.kivoPages;
    return (store && (await call(store))) ?? { ok: false, error: 'no_bridge' };
  };
  return {
    save: (html: string, slug?: string) => ask((pages) => saveKivoPage({ pages, html, slug })),
    open: (slug: string) => ask((pages) => pages.open?.(slug)),
    list: () => ask((pages) => pages.list?.()),
    saveCode: (filename: string, code: string) =>
      ask((pages) => pages.saveCode?.({ filename, code }, context)),
    openCode: (filename: string) => ask((pages) => pages.openCode?.(filename)),
    listCode: () => ask((pages) => pages.listCode?.()),
    rename: (from: string, to: string) => ask((pages) => pages.rename?.({ from, to }, context)),
    remove: (slug: string) => ask((pages) => pages.delete?.(slug, context)),
    reveal: async (path: string) => (await getOrvane()?.vault?.reveal?.(path)) ?? { ok: true },
    chat: {
      isOpen: () => shell.chat.isOpen(),
      mode: () => shell.chat.mode(),
      setMode: (mode: string) => opener.chat(null, undefined, { mode, resume: true }),
    },
  };
}

/** Accepts one item that an outside assistant left; false when it is gone. */
export async function applyCapture(id: string): Promise<boolean> {
  const source = createMcpCaptureSource();
  const { ok, items } = await source.load();
  const item = ok && items.find((candidate) => candidate.id === id);
  if (!item) return false;
  return (await source.accept([item])).done.includes(id);
}

export interface WebResearch {
  question: string;
  lang: string;
  researchId: string;
}

/** Reads a source of a web research again. */
export async function retrySource(
  { chatHooks }: Shell,
  { question, lang, researchId }: WebResearch,
  source: { url: string },
): Promise<unknown> {
  const options = { question, lang, researchId };
  return instrumentWebTools(createChatTools(chatHooks), options).tools.webFetch(source.url);
}
