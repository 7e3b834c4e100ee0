import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { isPageActive } from '#base/page/page-activity.ts';
import { createCrawlerAutoOpen } from './auto-open.ts';
import type { ResearchStep } from './events.ts';
import { mountCrawlerPanel } from './panel.ts';

const PAGE = { sourceId: 's-1', url: 'https://www.site.org/a' };
const PLAN: ResearchStep = { type: 'plan', question: 'Et les baleines ?', lang: 'fr' };
const DONE: ResearchStep = { type: 'done', stopped: false };

function tell(researchId: string, ...steps: ResearchStep[]): void {
  for (const step of steps) eventBus.emit('crawler:event', { ...step, researchId, at: Date.now() });
}

let panel: ReturnType<typeof mountCrawlerPanel>;
const retried = vi.fn(async () => {});
function mount() {
  panel = mountCrawlerPanel({ host: document.body, revealHost: () => {}, retrySource: retried });
  const text = (name: string) => panel.el.querySelector(`.crawler-${name}`)?.textContent?.trim();
  return { ...panel, text };
}

beforeEach(() => {
  isPageActive(); // it watches from the first question on
  window.dispatchEvent(new Event('focus'));
});

afterEach(() => {
  panel.destroy();
  document.body.classList.remove('tx-reduce-motion');
  localStorage.clear();
  vi.useRealTimers();
});

test('shows what a research found, and reads a page again', () => {
  const { open, el, text } = mount();
  open();
  const skipped = { type: 'fetch_done', outcome: 'skip', reason: 'empty', ms: 1 } as const;
  tell('r-1', PLAN, { type: 'fetch_start', ...PAGE }, { ...skipped, ...PAGE });
  expect([text('state'), text('count'), text('live')]).toEqual([
    ...['En cours', '0/1 sources', 'ignore site.org — page sans texte'],
  ]);
  el.querySelector<HTMLElement>('.crawler-pill')!.click();
  expect(el.querySelector('.crawler-details')!.checkVisibility()).toBe(true);
  const retry = el.querySelector<HTMLButtonElement>('.crawler-retry')!;
  retry.click();
  retry.click();
  expect(retried).toHaveBeenCalledOnce();
});

test('the small browser goes where the research goes, until somebody looks at a page', () => {
  const { open, el } = mount();
  open();
  const page = () => el.querySelector<HTMLElement>('.crawler-page:not([hidden])')!;
  const chunks = [{ id: 's-1:1', text: 'Baleines <b>pas</b> ?' }];
  const read = { outcome: 'read', title: 'A', score: 1, chunks: 1, ms: 1 } as const;
  tell('r-1', PLAN, { type: 'fetch_start', ...PAGE });
  expect([page().dataset.page, page().querySelectorAll('.crawler-skeleton').length]).toEqual([
    ...['s-1', 7],
  ]);
  tell('r-1', { type: 'fetch_done', ...PAGE, ...read }, { type: 'extract', ...PAGE, chunks });
  expect(page().querySelector('.crawler-chunk')!.textContent).toBe('Baleines <b>pas</b> ?');
  expect(page().querySelector('.crawler-w')!.textContent).toBe('Baleines');
  tell('r-1', { type: 'synth' });
  expect(page().dataset.page).toBe('synth');
  el.querySelector<HTMLElement>('[data-tab="s-1"]')!.click();
  tell('r-1', DONE);
  expect(page().dataset.page).toBe('s-1');
});

test('a robot acts the research out until somebody looks at a page', async () => {
  const { open, el } = mount();
  const robot = () => el.querySelector('.crawler-canvas');
  open();
  tell('r-1', PLAN, { type: 'fetch_start', ...PAGE });
  await expect.poll(robot).not.toBeNull();
  el.querySelector<HTMLElement>('[data-tab="s-1"]')!.click();
  await expect.poll(robot).toBeNull();
  tell('r-1', { type: 'synth' });
  expect(el.querySelector<HTMLElement>('.crawler-page:not([hidden])')!.dataset.page).toBe('s-1');
});

test('there is no robot for those who want stillness', async () => {
  document.body.classList.add('tx-reduce-motion');
  const { open, el } = mount();
  open();
  tell('r-1', PLAN, { type: 'fetch_start', ...PAGE });
  await import('./robot/robot.ts');
  await new Promise(requestAnimationFrame);
  expect(el.querySelector('.crawler-canvas')).toBeNull();
});

test('a link opens web pages only', () => {
  const { open, el } = mount();
  open();
  tell('r-1', PLAN, { type: 'fetch_start', sourceId: 's-2', url: 'javascript:alert(1)' });
  expect(el.querySelector('.crawler-source-title')!.hasAttribute('href')).toBe(false);
});

test('another research takes over only when the shown one is over', () => {
  const { open, text } = mount();
  open();
  const sent = { type: 'query_sent', queryId: 'q-1', limit: 6 } as const;
  tell('r-1', PLAN, { ...sent, query: 'baleines' });
  tell('r-2', PLAN, DONE);
  expect(text('state')).toBe('En cours');
  tell('r-1', DONE);
  tell('r-3', PLAN, { ...sent, query: 'cachalots' }, { type: 'error', message: 'no_candidates' });
  expect([text('query-text'), text('state'), text('error')]).toEqual([
    ...['cachalots', 'Échec', expect.stringContaining('aucune page n’a été trouvée')],
  ]);
});

test('a research opens the panel when it takes long', () => {
  vi.useFakeTimers();
  const { open, isOpen } = mount();
  const { observe, dispose } = createCrawlerAutoOpen({ open, isOpen });
  const unsubscribe = eventBus.on('crawler:event', observe);
  tell('r-1', PLAN, DONE);
  vi.advanceTimersByTime(2500);
  expect(isOpen()).toBe(false);
  tell('r-2', PLAN);
  vi.advanceTimersByTime(1999);
  expect(isOpen()).toBe(false);
  vi.advanceTimersByTime(1);
  expect(isOpen()).toBe(true);
  unsubscribe();
  dispose();
});

test('what a finished research found can be kept, once', async () => {
  const atomize = vi.fn(async () => ({ notes: 1, cards: 2, folder: 'Recherche/Baleines' }));
  const openFolder = vi.fn();
  panel = mountCrawlerPanel({
    host: document.body,
    revealHost: () => {},
    retrySource: retried,
    keeping: { atomize, openFolder },
  });
  panel.open();
  const [keep, note] = panel.el.querySelectorAll<HTMLButtonElement>('.crawler-keep button');
  const read = { outcome: 'read', title: 'A', score: 1, chunks: 1, ms: 1 } as const;
  tell('r-1', PLAN, { type: 'fetch_start', ...PAGE }, { type: 'fetch_done', ...PAGE, ...read });
  tell('r-1', { type: 'extract', ...PAGE, chunks: [{ id: 's-1:1', text: 'Baleines' }] });
  expect(keep!.parentElement!.hidden).toBe(true);
  tell('r-1', DONE);
  expect(note!.textContent).toBe('1 extrait(s) → une note par extrait dans Recherche/…');
  keep!.click();
  await expect.poll(() => keep!.textContent).toBe('Atomisé · 1 note(s)');
  keep!.click();
  expect(atomize).toHaveBeenCalledOnce();
  note!.click();
  expect(openFolder).toHaveBeenCalledWith('Recherche/Baleines');
});
