import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import type { ChatMode } from '../chat/frame.ts';
import { languageFromFilename, slugifyPageName } from './artifacts.ts';
import { createKivoPagesPanel } from './panel.ts';
import { createStudioShelf } from './shelf.ts';

const page = (title: string) => `<html><head><title>${title}</title></head><body></body></html>`;

/** The vault's pages and scripts, by name. */
let pages: Map<string, string>;
let code: Map<string, string>;
let isRefusing: boolean;
let chatMode: ChatMode | null;
let studio: ReturnType<typeof createKivoPagesPanel>;
const toasts = vi.fn();
const reveal = vi.fn(async () => ({ ok: true }));
eventBus.on('toast:success', ({ message }) => toasts(message));
eventBus.on('toast:error', ({ message }) => toasts(message));

beforeEach(() => {
  pages = new Map();
  code = new Map();
  isRefusing = false;
  chatMode = null;
  const kept = async (work: () => unknown) => (isRefusing ? { ok: false, error: 'no' } : work());
  const kivoPages = {
    save: ({ slug, html }: { slug: string; html: string }) =>
      kept(() => ({ ok: pages.set(slug, html).has(slug) })),
    open: async (slug: string) => ({ ok: pages.has(slug), html: pages.get(slug) }),
    list: () =>
      kept(() => ({
        ok: true,
        pages: [...pages.keys()].map((slug) => ({ slug, title: '', mtime: 0, bytes: 1 })),
      })),
    rename: async ({ from, to }: { from: string; to: string }) => {
      if (pages.has(to)) return { ok: false, error: 'slug_taken' };
      pages.set(to, pages.get(from)!);
      pages.delete(from);
      return { ok: true, slug: to };
    },
    delete: async (slug: string) => ({ ok: pages.delete(slug) }),
    saveCode: ({ filename, code: text }: { filename: string; code: string }) =>
      kept(() => ({ ok: code.set(filename, text).has(filename) })),
    openCode: async (name: string) => ({ ok: code.has(name), code: code.get(name) }),
    listCode: async () => ({
      ok: true,
      artifacts: [...code.keys()].map((filename) => ({ filename, mtime: 1, bytes: 1 })),
    }),
  };
  globalThis.orvane = { kivoPages, vault: { reveal } } as unknown as typeof globalThis.orvane;
  studio = createKivoPagesPanel({
    shelf: createStudioShelf(),
    chat: {
      isOpen: () => chatMode !== null,
      mode: () => chatMode!,
      setMode(mode) {
        chatMode = mode;
      },
    },
    askText: async () => 'Mon Été 2025!',
  });
});
afterEach(() => {
  studio.destroy();
  globalThis.orvane = undefined;
  toasts.mockReset();
});

const find = <Kind extends HTMLElement>(name: string) =>
  studio.el.querySelector<Kind>(`.np-${name}`)!;
const cards = () =>
  [...studio.el.querySelectorAll<HTMLElement>('.np-list .np-card')].map(
    ({ dataset }) => dataset.id,
  );

async function choose(id: string, action: string): Promise<void> {
  await expect.poll(cards).toContain(id);
  studio.el.querySelector<HTMLElement>(`.np-list [data-id="${id}"] .np-card-more`)!.click();
  document.querySelector<HTMLElement>(`.np-menu [data-act="${action}"]`)!.click();
}

test('a page that arrives is kept, and shares the screen with the chat until it is closed', async () => {
  chatMode = 'modal';
  studio.show(page('Le &amp; la'), 'le-la');
  expect(find('title').textContent).toBe('Le & la');
  expect([chatMode, document.body.classList.contains('studio-split')]).toEqual(['dock', true]);
  await expect.poll(cards).toEqual(['le-la']);
  expect(find('saved').hidden).toBe(false);
  studio.close();
  expect([chatMode, document.body.classList.contains('studio-split')]).toEqual(['modal', false]);

  chatMode = 'embed';
  studio.show(page('Deux'), 'deux');
  expect([chatMode, document.body.classList.contains('studio-split')]).toEqual(['embed', false]);
});

test('a page of a conversation that is gone is not mistaken for the one in view', async () => {
  studio.show(page('Un'), 'un');
  await studio.reopen({ slug: 'partie' });
  expect(find('open-warn').textContent).toContain('partie');
  await studio.reopen({ slug: 'un' });
  expect(find('open-warn').hidden).toBe(true);
  expect(find('saved').hidden).toBe(true); // looking at it changes nothing
});

test('what cannot be kept is shown all the same, and can be tried again', async () => {
  isRefusing = true;
  studio.show(page('Un'), 'un');
  await expect.poll(() => find('warn').hidden).toBe(false);
  isRefusing = false;
  find('warn').querySelector('button')!.click();
  await expect.poll(() => find('warn').hidden).toBe(true);
  expect(pages.has('un')).toBe(true);

  studio.showCode({ code: 'print(1)', filename: 'un.py' });
  expect(find('code-lang').textContent).toBe('python');
  isRefusing = true;
  find('save-code').click();
  await expect.poll(() => find('warn').hidden).toBe(false);
  isRefusing = false;
  find('warn').querySelector('button')!.click();
  await expect.poll(() => code.get('un.py')).toBe('print(1)');
});

test('a page is renamed unless another has the name, and goes only after a yes', async () => {
  pages.set('mon-ete-2025', page('Autre'));
  studio.show(page('Un'), 'un');
  await choose('un', 'rename');
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Une page porte déjà ce nom.']);
  pages.delete('mon-ete-2025');
  await choose('un', 'rename');
  await expect.poll(() => find('slugline').textContent).toBe('mon-ete-2025.html');
  pages.set('deux', page('Deux'));
  await studio.reopen({ slug: 'deux' });
  await studio.reopen({ slug: 'un' }); // as its conversation still calls it
  expect(find('slugline').textContent).toBe('mon-ete-2025.html');
  pages.delete('deux');

  const press = async (focus: string) => {
    await choose('mon-ete-2025', 'delete');
    const button = document.querySelector<HTMLElement>(`.np-confirm ${focus}`)!;
    await expect.poll(() => document.activeElement?.closest('.np-confirm')).toBeTruthy();
    button.focus();
    button.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  };
  await press('.btn-secondary');
  expect(pages.size).toBe(1);
  await press('.btn-danger');
  await expect.poll(() => pages.size).toBe(0);
  await expect.poll(() => document.activeElement).toBe(studio.el); // its card is gone
  expect(toasts).not.toHaveBeenCalledWith('Impossible de supprimer.'); // once was enough
  await expect.poll(() => studio.el.classList.contains('np-empty')).toBe(true);
});

test('where there is no file to show, the text is copied', async () => {
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  studio.showCode({ code: 'print(1)', filename: 'un.py' });
  find('export').click();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Fichier révélé']);
  reveal.mockRejectedValueOnce(new Error('NOT_FOUND'));
  find('export').click();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Copié']);
  expect(copied).toHaveBeenCalledWith('print(1)');
});

test.each([
  ['Mon Été 2025!', 'mon-ete-2025'],
  ['…', ''],
  [`${'a'.repeat(63)} b`, 'a'.repeat(63)],
])('the page "%s" is kept as "%s"', (name, slug) => {
  expect(slugifyPageName(name)).toBe(slug);
});

test('a language is known by the ending', () => {
  expect(['a.PY', 'b.yml', 'c.rs'].map(languageFromFilename)).toEqual(['python', 'yaml', 'rs']);
});
