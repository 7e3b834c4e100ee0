// Proves that a site holds no title, path or passage of a private note, before anything of it gets out.

import { createHash } from 'node:crypto';
import { clipText } from '#base/common/prose/cuts.ts';
import { joinWords } from '#base/common/prose/unparted.ts';
import type { Language } from '#contract/texts/languages.ts';
import { type TextValues, textIn } from '#contract/texts/lookup.ts';
import { isBlockingLevel, type PrivateFinding } from '../../common/leaks.ts';
import { FINDING_TEXTS } from '../../texts/findings.ts';
import { createScanCache, type ScanCache } from './cache.ts';
import { type Candidate, createCandidateFinder } from './candidates.ts';
import { findPassages, type SiteText } from './passages.ts';
import { createExemptions, createPublicWords } from './public-words.ts';
import { type Reading, readBytes, readText } from './readings.ts';
import { jsonStrings, visibleHtmlText } from './text.ts';
import type { AuditProof, DerivedPart, FileContent, PrivateNote, ScanContext } from './types.ts';

export { createScanCache };

const LONGEST_TERM = 120;

/** For the user's eyes only: never written into a site. */
export function findingLabel(
  { notePath, rule, term }: PrivateFinding,
  language: Language = 'fr',
): string {
  const say = (key: keyof typeof FINDING_TEXTS, values: TextValues) =>
    textIn(language, FINDING_TEXTS, key, values);
  const what = say(`publish.finding.${rule}`, { n: term.split(' ').length });
  return say('publish.finding', { place: notePath, what });
}

/** The same with the notes in which it was found, and its words: whoever may change them has to find them. */
export function placedFindingLabel(finding: PrivateFinding, language: Language = 'fr'): string {
  return textIn(language, FINDING_TEXTS, 'publish.finding.in', {
    finding: findingLabel(finding, language),
    places: finding.where.join(', '),
    term: clipText(writtenTogether(finding), LONGEST_TERM),
  });
}

/** Without the blanks that a script does not have: its words are looked for as they stand. */
function writtenTogether({ rule, term }: PrivateFinding): string {
  return rule === 'passage' ? joinWords(term) : term;
}

/** What of the private notes stands in these files, note by note. */
export function scanParts(
  files: ReadonlyMap<string, readonly DerivedPart[]>,
  privateNotes: readonly PrivateNote[],
  context: ScanContext = {},
): PrivateFinding[] {
  const cache = context.cache ?? createScanCache();
  const corpus = context.corpus ?? privateNotes;
  const publicWords = createPublicWords(context, cache);
  const isExempt = createExemptions(context, corpus, cache);
  const site: SiteText[] = Array.from(files).flatMap(([file, parts]) =>
    parts.flatMap((part) => textsOf(file, part, cache)),
  );
  const { publishedTitles = [], publishedIds = [] } = context;
  const names = [...publishedTitles, ...publishedIds].flatMap(cache.textReadings);

  const candidates = new Map<PrivateNote, Candidate[]>();
  for (const note of privateNotes) {
    const all = cache.candidatesOf(note.source, note.path);
    candidates.set(
      note,
      all.filter(({ words }) => !publicWords.coverTerm(words)),
    );
  }
  const find = createCandidateFinder([...candidates.values()].flat());
  const published = new Set(names.flatMap((reading) => [...find(reading)]));
  const places = new Map<Candidate, SiteText[]>();
  for (const text of site) {
    for (const candidate of find(text.reading)) {
      if (text.verbatim) published.add(candidate);
      const texts = places.get(candidate);
      if (texts) texts.push(text);
      else places.set(candidate, [text]);
    }
  }

  function namesOf(note: PrivateNote): PrivateFinding[] {
    const { path, level = 'strict' } = note;
    return candidates.get(note)!.flatMap((candidate) => {
      if (!isBlockingLevel(level) && published.has(candidate)) return [];
      const texts = (places.get(candidate) ?? []).filter(
        ({ verbatim }) =>
          (isBlockingLevel(level) || !verbatim) && !isExempt(candidate, verbatim, note),
      );
      const where = [...new Set(texts.map(({ file }) => file))];
      const { text: term, rule } = candidate;
      return where.length === 0 ? [] : [{ notePath: path, term, rule, where, level }];
    });
  }

  const passages = findPassages({ site, privateNotes, names, corpus, context, publicWords, cache });
  return privateNotes.flatMap((note) => [...namesOf(note), ...(passages.get(note) ?? [])]);
}

/** Which of these texts, by their names, may not stand in a published note. */
export function findTelling(
  texts: ReadonlyMap<string, readonly string[]>,
  privateNotes: readonly PrivateNote[],
  context: ScanContext,
): ReadonlySet<string> {
  const parts = Array.from(texts, ([name, values]) => {
    const own = values.map((value) => ({ kind: 'markdown', value, verbatim: true }) as const);
    return [name, own] as const;
  });
  const found = scanParts(new Map(parts), privateNotes, context);
  const blocking = found.filter(({ level }) => isBlockingLevel(level));
  return new Set(blocking.flatMap(({ where }) => where));
}

/** What one can read in a part of a site. */
function textsOf(file: string, part: DerivedPart, cache: ScanCache): SiteText[] {
  const read = (readings: readonly Reading[], verbatim = false) =>
    readings.map((reading) => ({ file, reading, verbatim }));
  const { kind, value } = part;
  if (kind === 'markdown') return read(cache.markdownReadings(value), part.verbatim);
  if (kind === 'bytes') return read(readBytes(value, cache.vocabulary));
  if (kind === 'text') return read(cache.textReadings(value));
  if (kind === 'html') return read([value, visibleHtmlText(value)].flatMap(cache.textReadings));
  // A header is part of its note, wherever it is repeated.
  return [false, true].flatMap((inHeaders) =>
    read(jsonStrings(value, inHeaders).flatMap(cache.textReadings), inHeaders),
  );
}

/** Reads every byte of a site through its proof. Whatever was not proven ends the scan. */
export function scanExportDetails(
  output: ReadonlyMap<string, FileContent>,
  privateNotes: readonly PrivateNote[],
  audit: ReadonlyMap<string, AuditProof>,
  context?: ScanContext,
): PrivateFinding[] {
  if (audit.size !== output.size) throw new Error('Audit de publication incomplet');
  const files = new Map<string, readonly DerivedPart[]>();
  for (const [file, content] of output) {
    const proof = audit.get(file);
    if (proof?.value !== proofValue(content)) throw new Error('Audit de publication divergent');
    files.set(file, proof.derived);
  }
  return scanParts(files, privateNotes, context);
}

/** What a file's content is held against later. */
export function proofValue(content: FileContent): string {
  if (typeof content === 'string') return content;
  return `sha256:${createHash('sha256').update(content).digest('hex')}`;
}

/** Tells whether a text that the export makes would name a private note. */
export function createFabricatedTitleGuard(
  privateNotes: readonly PrivateNote[],
  context: ScanContext = {},
): (text: string) => boolean {
  const cache = context.cache ?? createScanCache();
  const publicWords = createPublicWords(context, cache);
  const isExempt = createExemptions(context, [], cache);
  const owners = new Map<Candidate, PrivateNote>();
  for (const note of privateNotes.filter(({ level }) => isBlockingLevel(level))) {
    for (const candidate of cache.candidatesOf(note.source, note.path)) {
      if (!publicWords.coverTerm(candidate.words)) owners.set(candidate, note);
    }
  }
  const find = createCandidateFinder([...owners.keys()]);
  return (text) => {
    const found = readText(text, cache.vocabulary).flatMap((reading) => [...find(reading)]);
    return found.some((candidate) => !isExempt(candidate, false, owners.get(candidate)!));
  };
}
