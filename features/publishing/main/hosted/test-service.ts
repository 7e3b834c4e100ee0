// For tests: the hosted service, on this computer. It keeps its sites in memory and serves each of them at
// `<slug>.localhost`.

import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';

type Reply = { status?: number; body?: object } | 'hang up' | undefined;

export type TestService = Awaited<ReturnType<typeof openTestService>>;

export async function openTestService() {
  const sites = new Map<string, Map<string, Buffer>>();
  const calls: string[] = [];
  let port = 0;
  const service = {
    sites,
    /** Method and path of each call, oldest first. */
    calls,
    /** Answers instead of the service, which has done its work by then; undefined leaves it to it. */
    reply: (_call: string): Reply => undefined,
    /** Forgets uploads instead of keeping them. */
    keeps: true,
    address: '',
    close() {
      server.closeAllConnections();
      server.close();
    },
  };

  async function answer(request: IncomingMessage, call: string): Promise<object> {
    const slug = call.split('/').at(-1)!;
    if (call.startsWith('GET /v1/slugs/'))
      return sites.has(slug)
        ? { slug, available: false, reason: 'taken' }
        : { slug, available: true };
    if (call === 'GET /v1/sites') {
      return { sites: Array.from(sites.keys(), (slug) => ({ slug, status: 'live' })) };
    }
    if (call.startsWith('DELETE')) {
      sites.delete(slug);
      return {};
    }
    const files = unpack(await buffer(request));
    if (service.keeps) sites.set(slug, files);
    return { slug, url: `http://${slug}.localhost:${port}/`, created: true };
  }

  const server = createServer(async (request, response) => {
    const [, slug] = /^([^.]+)\.localhost/.exec(request.headers.host ?? '') ?? [];
    const path = request.url!.slice(1).replace(/(^|\/)$/, '$1index.html');
    if (slug) {
      const file = sites.get(slug)?.get(path);
      if (path.endsWith('.html')) response.setHeader('content-type', 'text/html; charset=utf-8');
      if (path.endsWith('.js')) response.setHeader('content-type', 'text/javascript');
      if (path.endsWith('.css')) response.setHeader('content-type', 'text/css');
      response.writeHead(file ? 200 : 404).end(file);
      return;
    }
    const call = `${request.method} ${request.url}`;
    calls.push(call);
    const body = await answer(request, call);
    const reply = service.reply(call);
    if (reply === 'hang up') request.socket.destroy();
    else response.writeHead(reply?.status ?? 200).end(JSON.stringify(reply?.body ?? body));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  port = (server.address() as AddressInfo).port;
  service.address = `http://localhost:${port}`;
  return service;
}

function unpack(archive: Buffer): Map<string, Buffer> {
  const start = 8 + archive.readUInt32BE(4);
  const { files } = JSON.parse(archive.toString('utf8', 8, start)) as {
    files: { path: string; size: number }[];
  };
  let at = start;
  return new Map(files.map(({ path, size }) => [path, archive.subarray(at, (at += size))]));
}
