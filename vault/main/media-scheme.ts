// Images, audio and video of the vault, for the pages: `orvane-vault://v/` and the file's path.

import { stat } from 'node:fs/promises';
import { extname } from 'node:path';
import { mediaTypeOf } from '#base/main/media-types.ts';
import type { PageRequest, PageResponse } from '#shell/types.ts';
import { safeVaultPath } from './safe-path.ts';

export const MEDIA_SCHEME = 'orvane-vault';

const NOT_FOUND: PageResponse = { status: 404, body: 'not found' };

/** Answers with the file itself, which the page then reads piece by piece. */
export function serveVaultMedia(vaultRoot: string) {
  return async ({ url }: Pick<PageRequest, 'url'>): Promise<PageResponse> => {
    try {
      const path = decodeURIComponent(new URL(url).pathname.replace(/^\/+/, ''));
      if (path === '') return NOT_FOUND;
      const file = safeVaultPath(vaultRoot, path);
      if (!(await stat(file)).isFile()) throw new Error('not a regular file');
      return { status: 200, headers: mediaHeaders(file), body: { file } };
    } catch (error) {
      console.warn('[orvane-vault] resolve failed:', url, (error as Error).message);
      return NOT_FOUND;
    }
  };
}

/** What is no media is a heap of bytes: no file of the vault ever runs as a script or a style. */
function mediaHeaders(file: string): Record<string, string> {
  const type = mediaTypeOf(extname(file));
  return {
    'Content-Type': /^(?:image|audio|video)\//.test(type) ? type : 'application/octet-stream',
    'X-Content-Type-Options': 'nosniff',
  };
}
