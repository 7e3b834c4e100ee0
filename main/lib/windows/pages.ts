// The application's own pages: their addresses, and the built files behind them.

import { stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { PageRequest, PageResponse } from '../../../shell/types.ts';
import { APP_FOLDER } from '../application.ts';
import { mediaTypeOf } from '../media-types.ts';

/** Never changes between versions: what pages have stored hangs on it. */
export const APP_ORIGIN = 'https://app.orvane.invalid';

export const PAGES_FOLDER = join(APP_FOLDER, 'dist/pages');

/** The two documents that may talk to the main process. */
export interface AppDocuments {
  main: string;
  onboarding: string;
}

export function appDocuments(base = APP_ORIGIN): AppDocuments {
  return {
    main: new URL('/index.html', base).href,
    onboarding: new URL('/onboarding.html', base).href,
  };
}

/** Answers from the folder of built pages, each answer under the page policy. */
export function servePages(policy: string) {
  return async ({ method, url }: PageRequest): Promise<PageResponse> => {
    const path = decodePath(url);
    const file = path && join(PAGES_FOLDER, path); // a URL's path cannot climb
    const isFile = file && method === 'GET' && (await stat(file).catch(() => undefined))?.isFile();
    if (!isFile) return { status: 404, headers: pageHeaders(policy, '.txt'), body: 'not found' };
    return { status: 200, headers: pageHeaders(policy, extname(file)), body: { file } };
  };
}

function pageHeaders(policy: string, extension: string): Record<string, string> {
  return {
    'Content-Security-Policy': policy,
    'Content-Type': mediaTypeOf(extension),
    'X-Content-Type-Options': 'nosniff',
  };
}

function decodePath(url: string): string | undefined {
  try {
    const path = decodeURIComponent(new URL(url).pathname);
    return path.split(/[/\\]/).includes('..') ? undefined : path;
  } catch {
    return undefined;
  }
}
