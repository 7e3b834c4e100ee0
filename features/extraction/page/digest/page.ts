// The morning page itself: one document that runs nothing and loads nothing.

import type { Language } from '#contract/texts/languages.ts';
import type { OnlinePart } from './briefing.ts';
import type { OfflineSections, ResurfaceCard } from './select.ts';
import { DIGEST_STYLE } from './style.ts';

export interface DigestLabels {
  title: string;
  dateLabel: string;
  resurface: string;
  tensions: string;
  flashcards: string;
  connections: string;
  ingested: string;
  cards: string;
  online: string;
  /** Stands where there is nothing. */
  empty: string;
  lang: Language;
  overdue(days: number): string;
  untouched(days: number): string;
}

export interface DigestContent {
  offline: OfflineSections;
  online?: OnlinePart | undefined;
  labels: DigestLabels;
}

export function renderDigestPage({ offline, online, labels }: DigestContent): string {
  const list = (title: string, items: readonly string[]) =>
    sectionHtml(title, listHtml(items) || `<p class="empty">${escapeDigestHtml(labels.empty)}</p>`);
  const sections = [
    list(
      labels.resurface,
      offline.resurface.flatMap((card) => resurfaceItem(card, labels) ?? []),
    ),
    list(
      labels.tensions,
      offline.tensions.map(({ aPath, bPath, reason }) => {
        return `${codeHtml(aPath)} ↔ ${codeHtml(bPath)}${reason && ` — ${escapeDigestHtml(reason)}`}`;
      }),
    ),
    list(
      labels.flashcards,
      offline.flashcardsDue.map(({ question }) => escapeDigestHtml(question)),
    ),
    list(labels.connections, offline.newConnections.map(connectionItem)),
    list(
      labels.ingested,
      offline.ingestedYesterday.map(({ title }) => escapeDigestHtml(title)),
    ),
    list(
      labels.cards,
      offline.cardsToRun.map(({ title, trigger }) => {
        return `${escapeDigestHtml(title)} · <em>${escapeDigestHtml(trigger)}</em>`;
      }),
    ),
    ...(online ? [sectionHtml(labels.online, onlineHtml(online))] : []),
  ];
  const title = escapeDigestHtml(labels.title);
  return `<!doctype html>
<html lang="${labels.lang}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>${DIGEST_STYLE}</style>
</head>
<body>
<header><h1>${title}</h1><div class="date">${escapeDigestHtml(labels.dateLabel)}</div></header>
<main>
${sections.join('\n')}
</main>
</body>
</html>
`;
}

/** Undefined for a card of which there is nothing today. */
function resurfaceItem(card: ResurfaceCard, labels: DigestLabels): string | undefined {
  if (card.empty) return undefined;
  switch (card.kind) {
    case 'past-self':
      return `${escapeDigestHtml(card.noteTitle)} · ${codeHtml(card.notePath)}`;
    case 'tension':
      return `${codeHtml(card.aPath)} ↔ ${codeHtml(card.bPath)}`;
    case 'srs-due':
      return `${escapeDigestHtml(card.question)} · ${labels.overdue(card.daysOverdue)}`;
    case 'new-connection':
      return connectionItem(card);
    case 'blindspot':
      return `${escapeDigestHtml(card.cluster)} · ${labels.untouched(card.daysSince)}`;
  }
}

function connectionItem({ fromPath, toPath }: { fromPath: string; toPath: string }): string {
  return `${codeHtml(fromPath)} → ${codeHtml(toPath)}`;
}

/** Addresses stand there to be read: the Studio keeps no page that could load something. */
function onlineHtml({ briefing, searches }: OnlinePart): string {
  const paragraphs = escapeDigestHtml(briefing)
    .split(/\n{2,}/)
    .map((paragraph) => `<p>${paragraph.replaceAll('\n', '<br>')}</p>`);
  const found = searches.map(({ query, results }) => {
    const items = results.map(({ title, url }) => `${escapeDigestHtml(title)} — ${codeHtml(url)}`);
    return `<h3>${escapeDigestHtml(query)}</h3>${listHtml(items) || '<ul></ul>'}`;
  });
  return [...paragraphs, ...found].join('').replace(/\bhttps?:\/\//gi, '');
}

function sectionHtml(title: string, body: string): string {
  return `<section><h2>${escapeDigestHtml(title)}</h2>${body}</section>`;
}

/** Empty without items. */
function listHtml(items: readonly string[]): string {
  return items.length > 0 ? `<ul>${items.map((item) => `<li>${item}</li>`).join('')}</ul>` : '';
}

function codeHtml(text: string): string {
  return `<code>${escapeDigestHtml(text)}</code>`;
}

/** For text between tags: apostrophes stay readable in the file. */
function escapeDigestHtml(text: string): string {
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;');
}
