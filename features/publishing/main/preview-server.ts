// Shows a site to the browsers of this computer, before anybody else can see it.

import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import type { FileContent } from './scan/types.ts';

/** By the end of a file's name. */
const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.md': 'text/markdown; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.woff2': 'font/woff2',
  '.png': 'image/png',
};

export interface Preview {
  url: string;
  /** From then on the address answers nobody, not even on a connection that is still open. */
  close(): void;
}

/** The files stay in memory. Only who knows the address, which is new each time, gets them. */
export async function openPreview(files: ReadonlyMap<string, FileContent>): Promise<Preview> {
  const root = `/${randomBytes(20).toString('hex')}/`;
  const server = createServer(({ url = '' }, response) => {
    const path = decodePath(url);
    if (path === undefined) return response.writeHead(400).end();
    const file =
      path.startsWith(root) && path.slice(root.length).replace(/(^|\/)$/, '$1index.html');
    const content = file ? files.get(file) : undefined;
    if (!file || content === undefined) return response.writeHead(404).end();
    response.writeHead(200, {
      'Content-Type': contentType(file),
      'X-Content-Type-Options': 'nosniff',
      'Cache-Control': 'no-store',
    });
    response.end(content);
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(0, '127.0.0.1', resolve);
  });
  const address = server.address();
  if (address === null || typeof address === 'string') {
    server.close();
    throw new Error('Aperçu local indisponible');
  }
  return {
    url: `http://127.0.0.1:${address.port}${root}`,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}

/** Undefined when it is not encoded as paths are. */
function decodePath(url: string): string | undefined {
  try {
    return decodeURIComponent(url.split('?', 1)[0]!);
  } catch {
    return undefined;
  }
}

function contentType(file: string): string {
  return TYPES[/\.[^./]*$/.exec(file)?.[0] ?? ''] ?? 'application/octet-stream';
}
