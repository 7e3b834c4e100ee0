// The points of a request, as its own words divide it: "un bilan : santé, finances et projets".

import { oneLine } from '#base/common/prose/cuts.ts';
import { foldForMatch } from '#base/common/prose/fold.ts';
import { labelFromText } from '../request/labels.ts';
import { enumerationItems, splitRequests } from '../request/lexicon.ts';
import { phrases } from '../request/phrases.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import { scopeTerms } from '../request/terms.ts';

export type Aspect = Pick<ScopeItem, 'label' | 'kind'>;

const LONGEST_ITEM_WORDS = 8;
/** What leads from the demand to its first item: "un bilan de". */
const LEAD = /^.*(?: (?:sur|de|du|des|en|on|about|of|sobre|del) | [dl]'|:)/;

/** Words that say how to answer, and nothing of what is asked. */
const MANNER = new RegExp(
  `^(?:${phrases(`
    synthesi[sz]e, synthetise[rz]?, synthese, synthesis, sintetiza, sintesis, summari[sz]e, summary, resume[nrz]?,
    combine[rz]?, combina, compare[rz]?, compara, answer, repond[sz]?, repondez, responde, reply, write, ecris,
    escribe, redige[rz]?, cite[rz]?, cita, quote[sd]?, quotations?, citations?, sources?, fuentes?, references?,
    referencias?, both, two, three, deux, trois, dos, tres, ambos, ambas, together, ensemble, juntos, brief, briefly,
    brievement, breve, brevemente, bref, concise, concis, conciso, short, court, corto, long, longer, detail(?:s|ed|le)?,
    detallado, precise, precis, preciso, clear, clair, clearly, clairement, simple, simply, simplement, words?, mots?,
    palabras?, lines?, lignes?, lineas?, sentences?, phrases?, frases?, paragraphs?, paragraphes?, parrafos?, points?,
    puntos?, bullets?, tables?, tableaux?, tabla, list, liste, lista, french, francais, frances, english, anglais,
    ingles, spanish, espagnol, espanol, please, each, chaque, cada, structured?, structure[rz]?, \\d+`)})$`,
);

/** `perimeters`: into how many parts of the vault the request divides it. */
export function extractAspects(request: string, perimeters: number): Aspect[] {
  const segments = splitRequests(oneLine(foldForMatch(request))).filter(asksSomething);
  const label = (text: string) => labelFromText(text, request) ?? '';
  const aspects = segments.flatMap((segment): Aspect[] => {
    const listed = labelsOf(itemsAfterColon(segment));
    const items = listed.length >= 2 ? listed : labelsOf(enumeratedItems(segment));
    const colon = segment.lastIndexOf(':');
    const isDivided = listed.length >= 2 && perimeters >= 2 && colon > 0;
    const domains = isDivided ? labelsOf(enumeratedItems(segment.slice(0, colon))) : [];
    if (items.length >= 2) return [...as('aspect', items), ...as('domain', domains)];
    if (segments.length < 2) return [];
    const [clause = ''] = segment.replace(/^[\s,;]+/, '').split(/[,;]/, 1);
    return as('subquestion', [label(clause) || label(segment)].filter(Boolean));
  });
  const isOneQuestion = aspects.length < 2 && aspects.every(({ kind }) => kind === 'subquestion');
  return isOneQuestion ? [] : aspects;

  function labelsOf(items: readonly string[]): string[] {
    return items.map(label).filter(Boolean);
  }
}

/** "Synthesize both.", "Réponds en français." only say how to answer. */
function asksSomething(segment: string): boolean {
  const terms = scopeTerms(segment);
  return terms.length === 0 || !terms.every((term) => MANNER.test(term));
}

function as(kind: ScopeItem['kind'], labels: readonly string[]): Aspect[] {
  return labels.map((label) => ({ label, kind }));
}

function itemsAfterColon(segment: string): string[] {
  const colon = segment.lastIndexOf(':');
  if (colon === -1) return [];
  const parts = segment
    .slice(colon + 1)
    .replace(/[.?!;\s]+$/, '')
    .split(',');
  const last = parts.pop() ?? '';
  const items = [...parts, ...last.split(/ (?:et|and|y|ou|or|o) /)]
    .map((item) => item.trim())
    .filter(Boolean);
  const isList = items.length >= 2 && items.every((item) => countWords(item) <= LONGEST_ITEM_WORDS);
  return isList ? items : [];
}

function enumeratedItems(segment: string): string[] {
  const [first, ...others] = enumerationItems(segment);
  if (first === undefined || others.length === 0) return [];
  return [withoutLead(first, Math.max(...others.map(countWords))), ...others];
}

/** The first item of a list still has the demand before it. */
function withoutLead(item: string, usualWords: number): string {
  if (countWords(item) <= usualWords + 1) return item;
  const rest = item.replace(LEAD, '');
  const isItem = rest !== item && scopeTerms(rest).length > 0;
  if (isItem && countWords(rest) <= LONGEST_ITEM_WORDS) return rest;
  return item.split(' ').slice(-usualWords).join(' ');
}

function countWords(text: string): number {
  return text.match(/[a-z0-9]+/g)?.length ?? 0;
}
