// The home page as its user finds it again after a start.

import { readdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { type LaunchOptions, launchOrvane } from './launch.ts';

type Stored = Record<string, unknown>;

/** Open on the home page of somebody who knows it; `stored` is what their universe keeps. */
async function openHome(options: LaunchOptions & { stored?: Stored } = {}) {
  const { stored = {}, ...launch } = options;
  const app = await launchOrvane({
    ...launch,
    settings: { behavior: { autoBriefingOnLaunch: false }, ...launch.settings },
  });
  onTestFinished(app.close);
  const { page } = app;
  await page.locator('.dash-card').first().waitFor();
  const put = async (values: Stored) => {
    await page.evaluate((entries) => {
      const [universe] = Object.keys(localStorage)
        .find((key) => key.startsWith('u_'))!
        .split(':');
      for (const [key, value] of Object.entries(entries)) {
        localStorage[`${universe}:orvane.${key}`] = JSON.stringify(value);
      }
      localStorage['orvane.tour.seen.v1'] = localStorage['orvane.onboarding.completed.v1'] = '1';
    }, values);
    await page.reload();
    await page.locator('.dash-root').waitFor();
  };
  const get = (key: string) =>
    page.evaluate((name) => {
      const found = Object.keys(localStorage).find(
        (stored) => stored.startsWith('u_') && stored.endsWith(`:orvane.${name}`),
      );
      return found ? JSON.parse(localStorage[found]) : null;
    }, key);
  await put(stored);
  return { app, page, put, get };
}

const english = { general: { uiLanguage: 'en' } };

test('a universe begins with the cards it was made for, and a decision is written down at once', async () => {
  const universe = JSON.stringify({
    version: 1,
    presetId: 'build',
    wallpaperId: 'halo',
    source: 'onboarding',
    modules: ['decisions', 'firmware', 'projects', 'resurface', 'tensions', 'activity'],
    createdAt: '2025-01-05T10:00:00.000Z',
  });
  const { app, page, get } = await openHome({ files: { '.orvane/universe.json': universe } });
  const [{ widgets }] = (await get('dashboard.layout.v1')).tabs;
  expect(widgets.map(({ id, x, y, w, h }: Stored) => `${id} ${x},${y},${w},${h}`)).toEqual([
    ...['decisions 0,0,12,6', 'firmware 12,0,6,6', 'projects 0,6,12,6'],
    ...['resurface 18,0,6,6', 'tensions 12,6,6,6', 'activity 18,6,6,6'],
  ]);
  expect(await page.locator('.dash-card').count()).toBe(6);
  expect(await page.evaluate(() => document.documentElement.dataset.wallpaper)).toBe('uni');
  expect(await readFile(join(app.folders.vault, '.orvane/universe.json'), 'utf8')).toBe(universe);

  const folder = join(app.folders.vault, 'Décisions');
  const notes = async () =>
    (await readdir(folder).catch(() => [])).filter((name) => !name.startsWith('.')); // half written
  const decide = async () => {
    await page.locator('.dash-m-decisions [data-act="new"]').click();
    await page.locator('#note-reader .zr-title-editing:focus').waitFor();
  };
  await decide();
  expect(await notes()).toEqual(['Nouvelle décision.md']);
  await page.locator('.vh-rail [data-view="dashboard"]').click();
  await expect.poll(notes).toEqual([]); // nothing was written in it
  await decide();
  await page.keyboard.type('Vendre');
  await page.keyboard.press('Enter');
  await expect.poll(notes).toEqual(['Vendre.md']);
  await page.locator('.vh-rail [data-view="dashboard"]').click();
  await expect
    .poll(() => page.locator('.dash-m-decisions [data-act="open:0"]').textContent())
    .toBe('Vendre');
  expect(await readFile(join(folder, 'Vendre.md'), 'utf8')).toMatch(
    /type: decision[\s\S]*confidence_min: 60[\s\S]*## Contexte[\s\S]*## Options considérées/,
  );
});

test('cards are added where there is room, and keep their place', async () => {
  const { page, get } = await openHome();
  const add = (kind: string) => page.locator(`[data-add="${kind}"]`).click();
  const cards = () => page.locator('.dash-card').count();
  const heightOf = async (id: string) =>
    (await page.locator(`.dash-card[data-widget="${id}"]`).boundingBox())!.height;
  await expect.poll(() => heightOf('tensions')).toBeLessThan(170); // it has nothing to say yet
  await page.locator('[data-act="toggle-arrange"]').click();
  expect(await heightOf('tensions')).toBe(256);
  await page.locator('[data-act="add-widget"]').click();
  await add('image');
  await add('image');
  await add('weather');
  expect(await cards()).toBe(6);
  expect(await page.locator('[data-add="weather"]').getAttribute('class')).toContain('is-arming');
  await add('weather');
  expect(await cards()).toBe(7);
  const places = async () =>
    ((await get('dashboard.layout.v1'))?.tabs[0].widgets ?? [])
      .slice(4)
      .map(({ id, x, y, w, h }: Stored) => `${id} ${x},${y},${w},${h}`);
  await expect.poll(places).toEqual(['image 0,21,8,8', 'image#2 8,21,8,8', 'weather 16,21,8,4']);
  expect(await page.locator('[data-add="flashcards"]').isDisabled()).toBe(true);
  for (let i = 0; i < 5; i++) await add('image');
  expect(await cards()).toBe(12);
  expect(await page.locator('.dash-picker-item:enabled').count()).toBe(0);
});

test('an old look, the rail and what was stored show as they were meant', async () => {
  const files = Object.fromEntries(
    ['n1', 'n2', 'n3', 'n4', 'n5', 'n6', 'd1/n', 'd2/n', 'd3/n', 'd4/n', 'd5/n'].map((name) => [
      `Projets/${name}.md`,
      'text',
    ]),
  );
  const pair = (i: number) => ({ a: `Projets/n${i}.md`, b: 'Projets/n6.md', reason: 'r' });
  const at = Date.now();
  const { page } = await openHome({
    files,
    settings: english,
    stored: {
      'dashboard.appearance.v1': {
        cardOpacity: 40,
        blur: 10,
        userName: 'Ada',
        boards: { home: { header: { align: 'left' } } },
        header: { align: 'center', logoSize: '200' },
      },
      'rail.addedTools.v1': ['inbox', 'weave', 'firmware', 3, 'flashcards'],
      'contradictions.found.v1': [1, 2, 3, 4, 5].map((i) => ({
        ...pair(i),
        detectedAt: i,
        resolved: i === 5,
      })),
      'dashboard.weather.v1': {
        q: 'lyon',
        lat: 45.76,
        lon: 4.84,
        place: 'Lyon, France',
        at,
        tempC: -0.4,
        code: 3,
      },
      'dashboard.layout.v1': {
        v: 2,
        activeId: 'home',
        tabs: [
          {
            id: 'home',
            name: '',
            widgets: [
              { id: 'tensions', x: 0, y: 0, w: 12, h: 8 },
              { id: 'weather', x: 12, y: 0, w: 6, h: 4, cfg: { place: '  LYON ' } },
              { id: 'folder-card', x: 0, y: 8, w: 8, h: 9, cfg: { folder: '/Projets/' } },
            ],
          },
        ],
      },
    },
  });
  const textOf = (id: string) => page.locator(`.dash-card[data-widget="${id}"]`).innerText();
  const variable = (selector: string, name: string) =>
    page
      .locator(selector)
      .evaluate((element, key) => getComputedStyle(element).getPropertyValue(key).trim(), name);
  expect(await variable('.dash-root', '--dash-card-opacity')).toBe('0.4');
  expect(await variable('.dash-root', '--dash-card-blur')).toBe('26px');
  expect(await variable('#vault-hub', '--dash-logo-size')).toBe('96px');
  expect(await variable('#vault-hub', '--dash-title-align')).toBe('flex-start');
  await expect.poll(() => textOf('tensions')).toMatch(/^Tensions\s+4[\s\S]*\+ 1 more$/);
  await expect.poll(() => textOf('weather')).toMatch(/\n0°[\s\S]*Cloudy/);
  await expect.poll(() => textOf('folder-card')).toMatch(/05[\s\S]*subfolders[\s\S]*11 notes/);
  await page.locator('[data-widget="folder-card"] .dash-card-body button').first().click();
  await expect.poll(() => textOf('folder-card')).toContain('and 3 more');

  const tools = () =>
    page
      .locator('[data-rail-tool]')
      .evaluateAll((all) => all.map((tool) => (tool as HTMLElement).dataset.railTool));
  expect(await tools()).toEqual(['review', 'firmware']);
  await page.locator('.dash-pill-add').click();
  expect(await variable('#vault-hub', '--dash-title-align')).toBe('center');
});

test('what waits is told until it is done or put aside', async () => {
  const names = ['1', '2', '3', '4', '5'].map((name) => `00. Inbox/${name}.md`);
  const { app, page } = await openHome({
    files: { 'Doc.pdf': 'x', ...Object.fromEntries(names.map((name) => [name, 'text'])) },
  });
  const pill = page.locator('#session-pill');
  const step = () => pill.getAttribute('data-step');
  await expect.poll(step).toBe('inbox-pile');
  await rm(join(app.folders.vault, names[0]!));
  await expect.poll(step).toBe('inbox');

  const setup = page.locator('.setup-card-count');
  await expect.poll(() => setup.innerText()).toMatch(/^1\s?\/\s?4$/);
  await page.locator('.setup-card-dismiss').click();
  const waiting = page.locator('[data-act="doc-dismiss"][data-doc="Doc.pdf"]');
  await waiting.click();
  await page.reload();
  await expect.poll(step).toBe('inbox');
  expect(await setup.isVisible()).toBe(false);
  expect(await waiting.isVisible()).toBe(false);
});

test('the card and the title bar count the same notes to sort', async () => {
  const { app, page } = await openHome({
    settings: english,
    files: {
      'Inbox/One.md': 'text',
      'Inbox/Two.md': 'text',
      'Inbox/Aside.md': 'text',
      'Inbox/Gone.md': '---\ntags: [Discarded]\n---\n',
      'Inbox/Kept/Note.md': 'text',
    },
    stored: {
      'review.dismissed.v1': {
        v: 1,
        items: { 'classer:Inbox/Aside.md': { kind: 'classer', at: 1 } },
      },
      'dashboard.layout.v1': {
        v: 2,
        activeId: 'home',
        tabs: [{ id: 'home', name: '', widgets: [{ id: 'capture', x: 0, y: 0, w: 8, h: 8 }] }],
      },
    },
  });
  const card = page.locator('.dash-card[data-widget="capture"]');
  const pill = page.locator('#session-pill');
  await expect.poll(() => card.innerText()).toMatch(/\b2\s+to sort/);
  await expect.poll(() => pill.innerText()).toContain('2 notes to sort');
  await rm(join(app.folders.vault, 'Inbox/One.md'));
  await expect.poll(() => card.innerText()).toMatch(/\b1\s+to sort/);
  await expect.poll(() => pill.innerText()).toContain('One note to sort');
});

test('who lets the system choose the colours reads dark on light, though the theme is dark', async () => {
  const { page } = await openHome();
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'light' });
  const ground = (selector: string) =>
    page.locator(selector).evaluate((element) => getComputedStyle(element).backgroundColor);
  expect(await ground('.vault-hub')).toBe('rgb(255, 255, 255)');
  await page.keyboard.press('Control+,');
  await page.locator('#settings-panel.on').waitFor();
  expect(await ground('#settings-panel [role="dialog"]')).toBe('rgb(255, 255, 255)');
});
