// A week of someone who reads: a book becomes notes, cards and a drawing, and what it said comes back.

import { readFile, utimes, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { localDateIso } from '#base/common/local-date.ts';
import { makePdf } from '#features/extraction/main/pdf/testing-pdf.ts';
import {
  openAIAnswer,
  openAIDelta,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { type LaunchedOrvane, launchOrvane } from './launch.ts';

const DAY = 86_400_000;
const BOOK = '01. Knowledge/Bibliothèque/Claire Morand/Dormir mieux';
const FILLER = ' Quarante dormeurs furent suivis chez eux pendant neuf semaines.'.repeat(5);
const QUOTES = [
  'Le sommeil profond consolide les souvenirs pendant la nuit.',
  'Une sieste de vingt minutes rend la memoire plus vive.',
];
const FIGURES = 'Sans sieste, on retient 12 mots ; avec une sieste, 45 mots.';
const idea = (titre: string, evidence: string) => ({
  titre,
  evidence,
  tags: ['sommeil'],
  corps: `${titre}. `.repeat(6),
});
const concept = (title: string, at: number) => ({
  id: `new-${at}`,
  title,
  aliases: [],
  claimIds: [`c${at}`],
  family: null,
  sections: [],
  relations: [],
  ambiguities: [],
});
const point = (text: string, raw: string) => ({ label: { text }, value: Number(raw), raw });
const CHART = {
  type: 'chart',
  kind: 'bar',
  title: { text: 'Mots retenus' },
  series: [{ points: [point('Sans sieste', '12'), point('avec une sieste', '45')] }],
};

/** What the stand-in says to those who ask with these words. */
const ANSWERS: readonly (readonly [RegExp, unknown])[] = [
  [/^Tu classes une SOURCE/m, { type: 'book' }],
  [
    /^AUTHOR:/m,
    [
      idea('La nuit range les souvenirs du jour', QUOTES[0]!),
      idea('Une courte sieste ravive la mémoire', QUOTES[1]!),
    ],
  ],
  [
    /INGEST_CONCEPT_PLAN_V1/,
    { concepts: [concept('Nuit utile', 1), concept('Sieste courte', 2)], exclusions: [] },
  ],
  [/^Tu reçois PLUSIEURS idées/m, `# Note\n\n${FIGURES}\n\nVoir [[Mémoire]].${FILLER}${FILLER}`],
  [/flashcards atomiques/, { cards: [{ front: 'Que fait la nuit ?', back: 'Elle trie.' }] }],
  [/"candidates":\[SPEC/, { candidates: [CHART] }],
  [/tension réelle.*Sieste brève.*Sieste longue/s, { tension: true, reason: 'Deux durées' }],
  [/tension réelle/, { tension: false, reason: '' }],
  [/^Tu fusionnes deux notes/m, 'Vingt minutes le jour, deux heures après une nuit blanche.'],
  [/^Tu incarnes Claire Morand/m, 'Vingt minutes me suffisent [1].'],
  [/single-word classifier/, 'synthesize'],
  [/croise les sources/, 'La nuit trie [1], la sieste ravive [2].'],
];

const LOCAL = ['qwen-local'];
const ROUTING = { quick: LOCAL, synthesis: LOCAL, reasoning: LOCAL, artifact: LOCAL };
const COFFEE = `# Café du matin\n\nLe café du matin réveille et donne de l’énergie pour la première heure de travail.\n\n- Attendre une heure après le réveil\n`;

let app: LaunchedOrvane;
let provider: Awaited<ReturnType<typeof startStandInProvider>>;

beforeAll(async () => {
  provider = await startStandInProvider(({ body }, response) => {
    const texts: string[] = body?.messages.map(({ content }: { content: string }) => content) ?? [];
    const asked = texts.join('\n');
    const answer = ANSWERS.find(([words]) => words.test(asked))?.[1] ?? '';
    const text = typeof answer === 'string' ? answer : JSON.stringify(answer);
    if (!body?.stream) return sendJson(response, openAIAnswer(text));
    sendEvents(response, openAIDelta(text), '[DONE]');
    response.end();
  });
  const soon = localDateIso(new Date(Date.now() + DAY));
  const old = Array.from({ length: 12 }, (_, at) => `Carnets/Jour ${at}.md`);
  app = await launchOrvane({
    files: {
      ...Object.fromEntries(old.map((path, at) => [path, `Au jour ${at}, il a plu.\n`])),
      'Notes/Mémoire.md': 'Ma mémoire flanche.\n',
      'Notes/Tomates.md': `---\ncreated: ${localDateIso(new Date(Date.now() - DAY))}\n---\n# Tomates\n\nLes tomates demandent six heures de soleil chaque jour. Un paillage épais garde la terre humide pendant les semaines sèches. Tailler les gourmands nourrit les fruits.\n`,
      'Notes/Café du matin.md': COFFEE,
      'Notes/Le café le matin.md': COFFEE,
      'Décisions/Café.md': `---\nreview: ${soon}\ntags: [décision]\n---\n# Café\n\nPlus de café après seize heures.\n`,
    },
    settings: {
      qwenLocal: { url: provider.url },
      routing: ROUTING,
      behavior: { autoBriefingOnLaunch: false },
    },
  });
  const before = new Date(Date.now() - 60 * DAY);
  for (const path of old) await utimes(join(app.folders.vault, path), before, before);
});
afterAll(async () => {
  await app?.close();
  await provider.close();
});

const disk = (path: string) => readFile(join(app.folders.vault, path), 'utf8').catch(() => '');

/** As one does by hand: the command bar finds it, Enter opens it. */
async function command(words: string, row: string): Promise<void> {
  const { page } = app;
  await page.keyboard.press('Control+k');
  await page.locator('#cmdbar-input:focus, .cmdbar-input:focus, [role="combobox"]:focus').waitFor();
  await page.keyboard.insertText(words);
  await page
    .locator('#cmdbar-listbox [role="option"][aria-selected="true"]', { hasText: row })
    .waitFor();
  await page.keyboard.press('Enter');
}

test('a book becomes linked notes with quotes and pages', async () => {
  const { page } = app;
  const pages = QUOTES.map((quote) => ({ text: quote + FILLER, side: 4000 }));
  await page.locator('.vault-hub').waitFor();
  await page.evaluate((bytes) => {
    const file = new File(
      [Uint8Array.from(atob(bytes), (char) => char.charCodeAt(0))],
      'Dormir mieux.pdf',
    );
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(file);
    document.body.dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
  }, makePdf({ pages }).toString('base64'));
  await page.locator('#drop-choice.on [data-act="ok"]').press('Enter');
  await page.locator('#pi-author:focus').waitFor();
  await page.keyboard.insertText('Claire Morand');
  await page.keyboard.press('Enter');
  await page.getByText('Ingestion terminée').waitFor();
  const note = await disk(`${BOOK}/Sieste courte.md`);
  expect(note).toContain('[[Mémoire]]');
  expect(note).toContain(`> [!quote] Dormir mieux — Claire Morand · p. 2\n> ${QUOTES[1]}`);
});

test('a passage becomes a drawing', async () => {
  const { page } = app;
  await page.locator('.pi-sum-name', { hasText: 'Sieste courte' }).click();
  await page.locator('#note-reader .zr-edit').click();
  await page.locator('#note-reader .cm-content').getByText(FIGURES).click({ clickCount: 3 });
  await page.locator('#note-reader [data-visualize]').click();
  await page.locator('.zv-candidate').click();
  await page.locator('.zv-insert-block').click();
  await expect
    .poll(() => disk(`${BOOK}/Sieste courte.md`))
    .toMatch(/45 mots\.\n\n!\[\[mots-retenus-/);
  await page.locator('#note-reader .zv-figure img').first().waitFor();
});

test('its cards come back two days later, with a recall and a decision, and no model', async () => {
  const { page } = app;
  await command('révision', 'Révision');
  for (let times = 0; times < 2; times++) {
    await page.locator('.fr-reveal:focus').waitFor();
    await page.keyboard.press('Space');
    await page.locator('.fr-card-back').waitFor();
    await page.keyboard.press('3');
  }
  await page.locator('.fr-summary[data-mode="completed"]').waitFor();
  await app.ask((orvane) => orvane.settings.write({ routing: { quick: [], synthesis: [] } }));

  // Not tomorrow: in America the notes of this evening are dated so.
  await page.clock.setFixedTime(new Date(Date.now() + 2 * DAY + 3_600_000));
  await page.reload();
  await page.locator('.vault-hub').waitFor();
  await page.keyboard.press('Control+Alt+r');
  const card = page.locator('.dr-card:not([class*="dr-card-e"])');
  await expect.poll(() => page.locator('.dr-dot').count()).toBe(4);
  for (const kind of ['recall', 'past-self', 'srs-due', 'review-due']) {
    await expect.poll(() => card.getAttribute('data-kind')).toBe(kind);
    if (kind === 'recall') {
      await page.locator('[data-rc-input]').fill('Du soleil et un paillage');
      await page.keyboard.press('Control+Enter');
      await page.locator('[data-rc="remembered"]').click();
      await page.locator('[data-rc-return]').waitFor();
    }
    await page.keyboard.press('ArrowRight');
  }
  await page.locator('.dr-recap [data-act="close"]').press('Enter');
});

test('two notes that say the same become one, and two again', async () => {
  const { page } = app;
  await app.ask((orvane, routing) => orvane.settings.write({ routing }), ROUTING);
  await command('revue', 'Revue des propositions');
  const pair = page.locator('#review .rv-row', { hasText: 'Café du matin' });
  await pair.click();
  await page.click('#review [data-mwb="apply"]:enabled');
  await expect.poll(() => disk('Notes/Le café le matin.md')).toBe('');
  await page.click('#review [data-rv="undo"]');
  await expect.poll(() => disk('Notes/Le café le matin.md')).toBe(COFFEE);
  await page.keyboard.press('Escape');
});

test('a contradiction is found, and settled in one note', async () => {
  const { page } = app;
  const notes = join(app.folders.vault, 'Notes');
  await writeFile(join(notes, 'Sieste brève.md'), 'Une sieste de vingt minutes aide la mémoire.\n');
  await writeFile(join(notes, 'Sieste longue.md'), 'Une sieste de deux heures aide la mémoire.\n');
  await page.locator('#folder-tree [data-path="Notes"] ', { hasText: '6' }).waitFor();
  await command('tensions', 'Tensions');
  await page.locator('.tn-modal [data-slot="scan"]').press('Enter');
  await page.locator('.tn-modal').getByText('Deux durées').hover();
  await page.locator('.tn-modal [data-do="merge"]').click();
  await page.getByRole('button', { name: 'Écrire la note' }).click();
  await expect
    .poll(() => disk('Notes/Sieste brève ∪ Sieste longue.md'))
    .toContain('deux heures après une nuit blanche');
  await expect.poll(() => disk('Notes/Sieste longue.md')).toBe('');
  await page.keyboard.press('Escape');
});

test('the author answers from the book, and a synthesis cites two notes', async () => {
  const { page } = app;
  await command('bibliothèque', 'Bibliothèque');
  const library = page.locator('#bibliotheque');
  await library.getByRole('tab', { name: 'Auteurs' }).click();
  await library.getByText('Galerie', { exact: true }).click();
  await library.getByText('Claire Morand').first().click();
  await library.locator('[data-act="author-persona"]').click();
  await library.locator('[data-slot="persona-input"]').fill('Que vaut une sieste courte ?');
  await page.keyboard.press('Enter');
  await library.getByText('Vingt minutes me suffisent').waitFor();
  await library
    .locator('.biblio-persona')
    .getByText(/^(?:Sieste courte|Nuit utile)$/)
    .waitFor();
  await page.keyboard.press('Escape');

  await command('synthèse : pourquoi une sieste aide-t-elle la mémoire ?', 'Synthèse : synthèse');
  await page.locator('.syr').getByText('la sieste ravive').waitFor();
  await expect.poll(() => page.locator('.syr-src').count()).toBeGreaterThan(1);
});
