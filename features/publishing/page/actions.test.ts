import { beforeEach, expect, test, vi } from 'vitest';
import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import type { HostedPublishResult } from '#contract/channels/hosted-sites.ts';
import type { PublishTarget } from '#contract/channels/publish.ts';
import { publishStatusOf, runOneClickPublish, runPublishAction } from './actions.ts';

const oneClick = vi.fn<(request: { slug?: string }) => Promise<HostedPublishResult>>();
const hostedStatus = vi.fn<() => Promise<unknown>>();
const hostedList = vi.fn<() => Promise<unknown>>();
const askText = vi.fn(
  async (_question: { title: string; value?: string }) => null as string | null,
);
const note: PublishTarget = { kind: 'note', path: 'Jardin/A.md' };
const site = { slug: 'jardin', url: 'https://jardin.test/', kind: 'folder' };
const published: HostedPublishResult = {
  status: 'published',
  slug: 'jardin',
  url: 'https://jardin.test/',
  updated: false,
  published: 1,
  excluded: [],
};
let toasts: Toast[] = [];

eventBus.on('toast:success', (toast) => void toasts.push(toast));
eventBus.on('toast:error', (toast) => void toasts.push(toast));

beforeEach(() => {
  vi.resetAllMocks();
  toasts = [];
  Object.assign(window, { orvane: { publish: { oneClick, hostedStatus, hostedList } } });
});

test('whoever wants another address is asked until one is free', async () => {
  oneClick
    .mockResolvedValueOnce({ status: 'edit-slug', proposedSlug: 'a', published: 1, excluded: [] })
    .mockResolvedValueOnce({ status: 'error', error: 'slug-taken' })
    .mockResolvedValueOnce(published);
  askText.mockResolvedValueOnce(' Pris ').mockResolvedValueOnce('libre');
  await runOneClickPublish(note, askText);
  expect(oneClick.mock.calls.map(([{ slug }]) => slug)).toEqual([undefined, 'pris', 'libre']);
  expect(askText.mock.calls.map(([{ title, value }]) => [title, value])).toEqual([
    [expect.stringMatching(/^Adresse du site/), 'a'],
    ['Cette adresse est déjà prise. Choisis-en une autre.', 'pris'],
  ]);
  expect(toasts).toMatchObject([{ message: 'Site publié — lien copié', sub: published.url }]);
});

test('notes that were all left out are named', async () => {
  const excluded = ['A', 'B', 'C', 'D'].map((name) => ({
    path: `Jardin/${name}.md`,
    reason: '',
    motive: { rule: 'title', term: 'Lune', tier: 'private' } as const,
  }));
  oneClick.mockResolvedValueOnce({ status: 'error', error: 'nothing-to-publish', excluded });
  await runOneClickPublish(note, askText);
  const [toast] = toasts;
  expect(toast?.sub).toMatch(/A — .*Lune.* · .*B — .* · \+1$/);
});

test('a note in a folder that is online is published, and updated with its folder', async () => {
  hostedStatus.mockResolvedValue({ [note.path]: site });
  const status = await publishStatusOf(note);
  expect(status).toEqual({ kind: 'published', slug: 'jardin', url: site.url });
  const folder = { kind: 'folder', path: 'Jardin' };
  hostedList.mockResolvedValue({ sites: [{ ...site, target: folder }] });
  oneClick.mockResolvedValue({ status: 'cancelled' });
  await runPublishAction('publishUpdate', note, status, askText);
  expect(oneClick.mock.lastCall?.[0]).toMatchObject({ target: folder });

  const both = { kind: 'selection', paths: [note.path] } as const;
  expect(await publishStatusOf(both)).toEqual({ kind: 'unpublished' });
  hostedStatus.mockReturnValue(new Promise(() => {}));
  expect(await publishStatusOf(note)).toEqual({ kind: 'unpublished' });
});

test('whoever withdrew the last note of a site hears that the site is still there', async () => {
  oneClick.mockResolvedValue({ status: 'error', error: 'nothing-to-publish' });
  hostedStatus.mockResolvedValue({ [note.path]: site });
  await runOneClickPublish(note, askText);
  expect(toasts).toMatchObject([
    { sub: 'Ce qui était en ligne y reste.', action: { label: 'Dépublier' } },
  ]);
});

test('an update that is cut off never says that nothing is public', async () => {
  oneClick.mockResolvedValue({ status: 'error', error: 'offline' });
  hostedStatus.mockResolvedValue({});
  await runOneClickPublish(note, askText);
  hostedStatus.mockResolvedValue({ [note.path]: site });
  await runOneClickPublish(note, askText);
  expect(toasts.map(({ sub }) => sub)).toEqual([
    expect.stringContaining('Le service de publication ne répond pas.'),
    expect.stringContaining('Ton site reste en ligne'),
  ]);
  const opened = vi.fn();
  window.addEventListener('orvane:settings-open', opened, { once: true });
  toasts[0]!.action!.onClick();
  expect(opened.mock.lastCall?.[0]).toMatchObject({ detail: { anchor: 'publish' } });
});

test('notes that are private by themselves are never told as something that was found', async () => {
  const kept = { path: 'B.md', reason: 'reste privée' };
  const motive = { rule: 'title', term: 't', tier: 'private' } as const;
  oneClick.mockResolvedValueOnce({ ...published, excluded: [kept] } as HostedPublishResult);
  oneClick.mockResolvedValueOnce({ ...published, excluded: [{ ...kept, motive }] });
  await runOneClickPublish(note, askText);
  await runOneClickPublish(note, askText);
  expect(toasts.map(({ sub }) => sub)).toEqual([
    `${site.url} · 1 exclue`,
    `${site.url} · 1 note exclue (motif privé)`,
  ]);
});
