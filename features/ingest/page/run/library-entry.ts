// What makes a source an entry of the library: its sheet with a summary, its cover, a line in the log.

import { oneLine } from '#base/common/prose/cuts.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Language } from '#contract/texts/languages.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { generatedCoverSvg } from '#vault/common/sources/covers.ts';
import {
  SOURCE_NOTE_NAME,
  type SourceMeta,
  sourceNoteMarkdown,
} from '#vault/common/sources/sheets.ts';
import { invalidateVaultConventions } from '#vault/page/conventions.ts';
import { SOURCES_FOLDER_NAME, sourcesLogRoot, type VaultStructure } from '#vault/page/structure.ts';
import { rewrittenNote } from '../../common/rewritten-note.ts';
import { isShortText } from '../../common/short-text.ts';
import { hasSameWords } from '../../common/words-of-note.ts';
import { askForText } from './ask.ts';
import { type RunContext, writeBeside } from './context.ts';
import { summarizeSource } from './summary.ts';

const ORIGIN_TAGS = { pdf: 'PDF', link: 'Lien', text: 'Texte' } as const;

const DESCRIPTIONS: Readonly<Record<Language, (title: string) => string>> = {
  fr: (title) => `Source ingérée : « ${title} ».`,
  en: (title) => `Ingested source: "${title}".`,
  es: (title) => `Fuente ingerida: «${title}».`,
};

/** Never rejects: the log serves nobody but the user. */
export async function logSource(
  { date, label, author }: RunContext,
  created: number,
  structure: VaultStructure,
): Promise<void> {
  const root = await sourcesLogRoot(structure);
  const log = `${root}/${SOURCES_FOLDER_NAME}`;
  const context = buildWriteContext('kivo', 'ingest', [log], { origin: 'ai' });
  const facts = ['ingest', label, author || '—', `${created} notes`].map(oneLine).join(' | ');
  await getOrvane()
    ?.vault?.appendSourcesLog?.(`## [${date}] ${facts}`, root, context)
    .catch(() => {});
}

/**
 * Leaves a sheet alone that says more than a run without a model could. False when there is still no
 * summary, since nobody answered. Rejects when there is no sheet afterwards.
 */
export async function writeSourceSheet(
  context: RunContext,
  { text, coverPng }: { text: string; coverPng?: Uint8Array | undefined },
): Promise<boolean> {
  const { gate, guard, places, lang, author } = context;
  const path = `${places.folder}/${SOURCE_NOTE_NAME}`;
  const known = await gate.read(path);
  const plain = plainSheet(known, context);
  if (known !== null && !hasSameWords(plain, known)) return true;
  const meta = sheetFacts(context);
  let isAnswered = isShortText(text); // it says itself what it says
  const summary = isAnswered
    ? ''
    : await summarizeSource(text, meta.title, author, lang, async (prompt) => {
        await guard();
        const answer = await askForText(context.reach, prompt);
        isAnswered = answer !== undefined;
        return answer ?? '';
      });
  if (!isAnswered) {
    if (known === null) await writePlainSheet(context);
    return false;
  }
  const cover = await writeCover(context, coverPng);
  const { title, origin } = meta;
  const more = { tags: [ORIGIN_TAGS[origin.kind]], description: DESCRIPTIONS[lang](title) };
  const sheet = sourceNoteMarkdown({ ...meta, cover, ...more }, lang, summary);
  if (known === null) await gate.create(path, sheet);
  else await gate.update(path, rewrittenNote(sheet, { before: plain, now: known, lang }), known);
  invalidateVaultConventions();
  return true;
}

/** For notes whose sheet was never written: without cover and summary, since nobody is asked. */
export async function writePlainSheet(context: RunContext): Promise<void> {
  const { gate, places, lang } = context;
  const path = `${places.folder}/${SOURCE_NOTE_NAME}`;
  if ((await gate.read(path)) !== null) return;
  await gate.create(path, sourceNoteMarkdown(sheetFacts(context), lang));
  invalidateVaultConventions();
}

/** As it was written on the day of the sheet that is there. */
function plainSheet(sheet: string | null, context: RunContext): string {
  const created = /^created: (.+)$/m.exec(sheet ?? '')?.[1] ?? '';
  return sourceNoteMarkdown({ ...sheetFacts(context), created }, context.lang);
}

function sheetFacts({ title, label, author, route, date, origin }: RunContext) {
  return {
    title: title || label,
    author,
    kind: route.kind,
    created: date,
    origin,
  } satisfies SourceMeta;
}

async function writeCover(
  context: RunContext,
  png: Uint8Array | undefined,
): Promise<string | undefined> {
  const { places, title, label, author, route } = context;
  const [picture, drawing] = [`${places.cover}.png`, `${places.cover}.svg`];
  try {
    const isWritten =
      png &&
      (await writeBeside(context, picture, (vault, by) => vault.writeBinary?.(picture, png, by)));
    if (isWritten) return picture;
  } catch (error) {
    console.warn('[ingest] couverture réelle échouée, repli SVG:', error);
  }
  const svg = generatedCoverSvg({ title: title || label, author, kind: route.kind });
  const isDrawn = await writeBeside(context, drawing, (vault, by) =>
    vault.writeNote?.(drawing, svg, by),
  );
  return isDrawn ? drawing : undefined;
}
