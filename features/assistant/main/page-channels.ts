// The pages and the code that the assistant made: kept and shown, never run.

import { recordOf } from '#base/common/records.ts';
import { answering, refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { validateHtml } from '../common/html-rules.ts';
import { readPageTitle } from './page-title.ts';
import { createShelf } from './shelf.ts';

const SCOPE = 'kivo-pages';
const PAGE_ENDING = '.html';
const PAGE_FILE = /^[a-z0-9-]{1,64}\.html$/;
const CODE_FILE = /^[a-z0-9-]{1,64}\.[a-z0-9]{1,10}$/;

export function registerKivoPagesHandlers(vaultRoot: string): void {
  registerPageHandlers(vaultRoot);
  registerCodeHandlers(vaultRoot);
}

function registerPageHandlers(vaultRoot: string): void {
  const pages = createShelf(vaultRoot, '.orvane/pages', PAGE_FILE);
  const fileOf = (slug: string) => slug + PAGE_ENDING;

  handleRegisteredWrite('kivoPages:save', async (_event, payload) => {
    const { slug, html, exclusive, vaultId } = recordOf(payload);
    if (typeof slug !== 'string' || typeof html !== 'string') return refusal('invalid_payload');
    return answering(SCOPE, async () => {
      pages.pathOf(fileOf(slug)); // a name of another form is refused first
      const { ok, violations } = validateHtml(html);
      if (!ok) return refusal(`html_rejected:${violations.join(',')}`);
      const isNew = exclusive !== undefined;
      // A page that was made for one universe must not land in another.
      if (isNew && (exclusive !== true || vaultId !== vaultRoot)) return refusal('INVALID_INPUT');
      const actionId = await pages.write(fileOf(slug), html, { exclusive: isNew });
      return { ok: true, actionId };
    });
  });
  handleTyped('kivoPages:open', async (_event, slug) => {
    if (typeof slug !== 'string') return refusal('invalid_slug');
    const html = await pages.open(fileOf(slug));
    return html === undefined ? refusal('not_found') : { ok: true, html };
  });
  handleTyped('kivoPages:list', () =>
    answering(SCOPE, async () => {
      const files = await pages.list((name) => name.endsWith(PAGE_ENDING));
      const summaries = files.map(async ({ name, path, mtime, bytes }) => ({
        slug: name.slice(0, -PAGE_ENDING.length),
        title: await readPageTitle(path),
        mtime,
        bytes,
      }));
      return { ok: true, pages: await Promise.all(summaries) };
    }),
  );
  handleRegisteredWrite('kivoPages:rename', async (_event, payload) => {
    const { from, to } = recordOf(payload);
    if (typeof from !== 'string' || typeof to !== 'string') return refusal('invalid_payload');
    if (from === to) return { ok: true, slug: to };
    return answering(SCOPE, async () => {
      if (await pages.has(fileOf(to))) return refusal('slug_taken');
      await pages.rename(fileOf(from), fileOf(to));
      return { ok: true, slug: to };
    });
  });
  handleRegisteredWrite('kivoPages:delete', async (_event, slug) => {
    if (typeof slug !== 'string') return refusal('invalid_slug');
    const done = await answering(SCOPE, async () => {
      await pages.remove(fileOf(slug));
      return { ok: true } as const;
    });
    return !done.ok && done.code === 'NOT_FOUND' ? { ...done, error: 'not_found' } : done;
  });
}

function registerCodeHandlers(vaultRoot: string): void {
  const artifacts = createShelf(vaultRoot, '.orvane/artifacts', CODE_FILE);

  handleRegisteredWrite('kivoPages:saveCode', async (_event, payload) => {
    const { filename, code } = recordOf(payload);
    if (typeof filename !== 'string' || typeof code !== 'string') return refusal('invalid_payload');
    return answering(SCOPE, async () => {
      await artifacts.write(filename, code);
      return { ok: true };
    });
  });
  handleTyped('kivoPages:openCode', async (_event, filename) => {
    if (typeof filename !== 'string') return refusal('invalid_filename');
    const code = await artifacts.open(filename);
    return code === undefined ? refusal('not_found') : { ok: true, code };
  });
  handleTyped('kivoPages:listCode', () =>
    answering(SCOPE, async () => {
      const files = await artifacts.list((name) => CODE_FILE.test(name));
      const summaries = files.map(({ name, mtime, bytes }) => ({ filename: name, mtime, bytes }));
      return { ok: true, artifacts: summaries };
    }),
  );
}
