// Where the Studio keeps what it shows. Every answer is a value: nothing here rejects.

import { ipcErrorText } from '#base/page/ipc-errors.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import type { Refusal } from '../tools/approval-result.ts';
import { ARTIFACTS_DIR, type ArtifactKey, PAGES_DIR } from './artifacts.ts';
import { currentPageName, rememberPageName } from './page-names.ts';

export type StudioShelf = ReturnType<typeof createStudioShelf>;

export function createStudioShelf() {
  const pages = () => getOrvane()?.kivoPages;
  const context = buildWriteContext('kivo', 'kivo', [PAGES_DIR, ARTIFACTS_DIR], {
    confirmed: true,
    role: 'work',
    origin: 'ai',
  });
  async function readPage(slug: string): Promise<string | undefined> {
    const page = await answerOf(() => pages()?.open?.(slug));
    return page.ok ? page.html : undefined;
  }

  return {
    save: (slug: string, html: string) => saveKivoPage(pages(), slug, html),
    /** The page or the code itself; undefined when it cannot be had. */
    async read({ kind, id }: ArtifactKey): Promise<string | undefined> {
      if (kind === 'page') return readPage(id);
      const file = await answerOf(() => pages()?.openCode?.(id));
      return file.ok ? file.code : undefined;
    },
    /** By the name it has, or had when a conversation made it. */
    async findPage(name: string): Promise<{ slug: string; html: string } | undefined> {
      for (const slug of new Set([name, currentPageName(name)])) {
        const html = await readPage(slug);
        if (html !== undefined) return { slug, html };
      }
      return undefined;
    },
    list: () => answerOf(() => pages()?.list?.()),
    async rename(from: string, to: string) {
      const answer = await answerOf(() => pages()?.rename?.({ from, to }, context));
      if (answer.ok) rememberPageName(from, to);
      return answer;
    },
    remove: (slug: string) => answerOf(() => pages()?.delete?.(slug, context)),
    saveCode: (filename: string, code: string) =>
      answerOf(() => pages()?.saveCode?.({ filename, code }, context)),
    listCode: () => answerOf(() => pages()?.listCode?.()),
    /** Shows a file of the vault in the system's file manager. */
    reveal: (path: string) => answerOf(() => getOrvane()?.vault?.reveal?.(path)),
  };
}

/** Takes the place of the page that has this slug. */
export function saveKivoPage(pages: PageBridge['kivoPages'], slug: string, html: string) {
  const context = buildWriteContext('kivo', 'kivo', [PAGES_DIR], { role: 'work', origin: 'ai' });
  return answerOf(() => pages?.save?.({ slug, html }, context));
}

async function answerOf<Answer>(ask: () => Promise<Answer> | undefined): Promise<Answer | Refusal> {
  try {
    return (await ask()) ?? { ok: false, error: 'no_bridge' };
  } catch (error) {
    return { ok: false, error: ipcErrorText(error) };
  }
}
