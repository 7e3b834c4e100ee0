// The compiled wiki of this page: there while its setting is on, and a map of the vault for whoever
// looks for notes.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import {
  findWikiPages,
  formatWikiPages,
  type WikiHit,
  wikiMemberHits,
} from '../../common/wiki/lookup.ts';
import type { WikiCompiler, WikiVault } from './compiler.ts';

/** The start of the page has more urgent things to do. */
const FIRST_MS = 20_000;
const RETRY_MS = 30_000;
const MOST_TRIES = 6;
const QUERY_CHARS = 120;

let compiler: WikiCompiler | undefined;

/** Once for each page. `budgetOk` tells whether models may still be asked. */
export async function startCompiledWiki(budgetOk: () => boolean): Promise<void> {
  const { vault, settings } = getOrvane() ?? {};
  const { readSafe, writeNote, deleteNote } = vault ?? {};
  if (!readSafe || !writeNote || !deleteNote || !settings?.read) return;
  const calls: WikiVault = { readSafe, writeNote, deleteNote };
  let first: ReturnType<typeof setTimeout> | undefined;

  let isOn = false;

  async function follow({ compiledWiki }: Pick<Settings, 'compiledWiki'>): Promise<void> {
    const wasOn = isOn;
    isOn = compiledWiki?.enabled === true;
    if (isOn === wasOn) return;
    clearTimeout(first);
    compiler?.dispose();
    compiler = undefined;
    if (!isOn) return;
    const { createWikiCompiler } = await import('./compiler.ts'); // most people do without
    if (!isOn || compiler) return; // turned off meanwhile, or off and on
    compiler = createWikiCompiler(calls, budgetOk);
    first = setTimeout(begin, FIRST_MS, 1);
  }

  /** The index of a large vault takes its time. */
  function begin(tries: number): void {
    if (getNoteIndexManifest()) {
      const current = compiler;
      void current?.compile('compile').then(() => current.lint());
    } else if (tries < MOST_TRIES) {
      first = setTimeout(begin, RETRY_MS, tries + 1);
    }
  }

  onVaultChange(({ paths }) => compiler?.noteVaultChanged(paths));
  settings.onChanged?.((news) => void follow(news.settings).catch(warn));
  await settings.read().then(follow).catch(warn); // off, as far as anybody can tell
}

function warn(error: unknown): void {
  console.warn('[wiki]', error);
}

/** Null when no page speaks of it. */
export function wikiHits(query: string): { context: string; hits: WikiHit[] } | null {
  const pages = compiler ? findWikiPages(compiler.pages(), query) : [];
  if (pages.length === 0) return null;
  const titles = pages.map(({ title }) => title).join(' · ');
  compiler?.logQuery(`« ${cutText(oneLine(query), QUERY_CHARS)} » → ${titles}`);
  return { context: formatWikiPages(pages), hits: wikiMemberHits(pages, getNoteIndexManifest()) };
}
