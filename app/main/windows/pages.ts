// The application's own pages: their addresses, and what answers there.

import { readFile, stat } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { APP_FOLDER } from '#base/main/application.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { mediaTypeOf } from '#base/main/media-types.ts';
import type { PageRequest, PageResponse, ServeRequest, Shell } from '#shell/types.ts';
import { buildContentSecurityPolicy, inlineScriptCspHashes } from './csp.ts';
import { allowNoteFrame, serveNoteFrame } from './note-frame.ts';
import { serveWeather } from './weather.ts';

/** Never changes between versions: what pages have stored hangs on it. */
const APP_ORIGIN = 'https://app.orvane.invalid';

const PAGES_FOLDER = join(APP_FOLDER, 'dist/pages');

/** The two documents that may talk to the main process. */
export interface AppDocuments {
  main: string;
  onboarding: string;
  trusted: readonly string[];
}

/** The built pages, or those of a development server. */
export function servePages(shell: Shell, devServerUrl?: string): AppDocuments {
  const base = devServerUrl ?? APP_ORIGIN;
  const [main, onboarding] = ['/index.html', '/onboarding.html'].map((path) => new URL(path, base));
  if (devServerUrl) {
    const policy = buildContentSecurityPolicy({ isDev: true, devServerUrl });
    shell.serve(new URL(base).origin, answerFromServer(policy));
  } else {
    const inlineHashes = inlineScriptCspHashes(join(PAGES_FOLDER, 'index.html'));
    const policy = buildContentSecurityPolicy({ isDev: false, inlineHashes });
    shell.serve(base, answerFromFolder(policy));
  }
  serveNoteFrame(shell);
  serveWeather(shell);
  const documents = [main!.href, onboarding!.href] as const;
  return {
    main: documents[0],
    onboarding: documents[1],
    trusted: devServerUrl ? [new URL('/', base).href, ...documents] : documents,
  };
}

function answerFromFolder(policy: string): ServeRequest {
  const answer = (path: string, body: string | { file: string }): PageResponse => ({
    status: 200,
    headers: { 'Content-Type': mediaTypeOf(extname(path)), ...pageHeaders(policy) },
    body,
  });
  return async ({ method, url }) => {
    const path = decodeURIComponent(new URL(url).pathname);
    if (path === '/texts.js') return answer(path, await textsScript());
    const file = join(PAGES_FOLDER, path);
    const isOurs = method === 'GET' && file.startsWith(PAGES_FOLDER + sep);
    const isFile = isOurs && (await stat(file).catch(() => undefined))?.isFile();
    return isFile ? answer(path, { file }) : { status: 404, body: 'not found' };
  };
}

/** Runs before a page's own scripts, so that they speak its language from their first line on. */
async function textsScript(): Promise<string> {
  const language = appConsentLang();
  const texts = await readFile(join(PAGES_FOLDER, `texts/${language}.json`), 'utf8');
  // A browser reads thousands of texts faster as JSON than as code.
  return `orvaneTexts = { ${language}: JSON.parse(${JSON.stringify(texts)}) };`;
}

/** Pages reach no network, so the main process asks the server for them. */
function answerFromServer(policy: string): ServeRequest {
  return async ({ method, url, headers }: PageRequest): Promise<PageResponse> => {
    const answer = await fetch(url, { method, headers: { accept: headers.accept ?? '*/*' } });
    const type = answer.headers.get('content-type') ?? 'application/octet-stream';
    return {
      status: answer.status,
      headers: { 'Content-Type': type, ...pageHeaders(policy) },
      body: new Uint8Array(await answer.arrayBuffer()),
    };
  };
}

function pageHeaders(policy: string): Record<string, string> {
  return {
    'Content-Security-Policy': allowNoteFrame(policy),
    'X-Content-Type-Options': 'nosniff',
  };
}
