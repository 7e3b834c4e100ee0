// The bridge object of a published site. Page modules find their notes through it as they do in the
// application; whatever would change something refuses.

import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { ReadOnlyError } from '#features/notes/page/note/read-only-error.ts';
import type { PublishedGraph, PublishedSite } from '#features/publishing/common/site-format.ts';
import { mapsOfContent } from '#vault/common/structure/maps-of-content.ts';

export const WEB_READ_ONLY_METHODS = {
  vault: [
    'writeNote',
    'writeProperties',
    'createFolder',
    'renameNote',
    'deleteNote',
    'writeBinary',
    'pickParentFolder',
    'reveal',
  ],
  llm: ['complete', 'streamStart'],
} as const;

export interface WebBridgeOptions {
  site: PublishedSite;
  graph: PublishedGraph;
  /** The text of a file of the site. */
  fetchText(file: string): Promise<string>;
}

export function createWebBridge({ site, graph, fetchText }: WebBridgeOptions) {
  const fileOf = new Map(site.notes.map(({ id, file }) => [id, file]));
  const texts = new Map<string, Promise<string>>();
  let reads = 0;

  const members = {
    vault: {
      ...refusals('vault'),
      async readNote(id: string): Promise<string> {
        const file = fileOf.get(id);
        if (file === undefined) throw new Error(`ENOENT: ${id}`);
        reads++;
        return readOnce(file);
      },
      async exists(path: string): Promise<boolean> {
        const folder = `${path.replace(/\/+$/, '')}/`;
        return fileOf.has(path) || site.notes.some(({ id }) => id.startsWith(folder));
      },
      async scanMOCs(): Promise<{ path: string; topic: string }[]> {
        return mapsOfContent(site.notes.map(({ id }) => id));
      },
    },
    llm: { ...refusals('llm'), onStreamChunk: subscribeToNothing, onStreamEnd: subscribeToNothing },
    graph: {
      readCache: async () => graph,
      buildLive: async () => graph,
      onBuildProgress: subscribeToNothing,
    },
    app: {
      info: async () => ({
        vaultName: site.title,
        vaultRoot: '',
        platform: 'web',
        version: '',
        uiLanguage: site.lang,
      }),
    },
  };
  return { bridge: members as unknown as PageBridge, reads: () => reads };

  /** Each file is asked for once, and again only after a failure. */
  function readOnce(file: string): Promise<string> {
    let text = texts.get(file);
    if (!text) {
      text = fetchText(file);
      texts.set(file, text);
      text.catch(() => texts.delete(file));
    }
    return text;
  }
}

function refusals(area: keyof typeof WEB_READ_ONLY_METHODS) {
  const refuse = (member: string) => async () => {
    throw new ReadOnlyError(`${area}.${member}`);
  };
  return Object.fromEntries(
    WEB_READ_ONLY_METHODS[area].map((member) => [member, refuse(member)] as const),
  );
}

function subscribeToNothing(): () => void {
  return () => {};
}
