// Names for the parts of a request, in the words of whoever asked.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { foldForMatch } from '#base/common/prose/fold.ts';
import { scopeTerms } from './terms.ts';

const MOST_CHARS = 70;
const LEAST_CUT = 20;
/** Between a sentence and what it is about. */
const ABOUT = /\s(?:about|on|sur|sobre)\s/gi;

const MARKS = `\\s,;:.!?«»"'()-`;
const LEADING_WORDS = `
  et, and, y, puis, ensuite, then, luego, ou, or, o, mais, but, pero,
  dis[- ]moi, donne-moi, explique-moi, montre-moi, tell me, show me, give me, dime, dame, muestrame,
  explicame, trouve, cherche, liste, montre, explique, resume, indique, classe, propose, donne, dis,
  find, list, show, explain, summarize, summarise, tell, give, rank, suggest, encuentra, busca, lista,
  muestra, explica, indica,
  toutes les, tous les, toutes, tous, tout le, toute la, all the, all of the, all, todas las, todos los,
  lesquelles, lesquels, laquelle, lequel, quelles, quels, quelle, quel, which, cuales, cual,
  les, le, la, mes, mon, ma, tes, the, my, los, las, el, mis,
  de la, du, des, de, of, on, about, sur, sobre`;

const LEADING = new RegExp(
  `^(?:[${MARKS}]|(?:${LEADING_WORDS.trim().split(/,\s+/).join('|')})\\s|[ld]')+`,
);

/** Null when nothing is named. `request` is the text from which the folded `piece` comes. */
export function labelFromText(piece: string, request = ''): string | null {
  const line = oneLine(piece);
  const label = line.replace(LEADING, '').replace(new RegExp(`(?<![${MARKS}])[${MARKS}]+$`), '');
  if (scopeTerms(label).length === 0) return null;
  const written = asWritten(label, oneLine(request));
  return shortened(written.charAt(0).toLocaleUpperCase() + written.slice(1));
}

/** With the accents and capitals that folding took away. */
function asWritten(label: string, request: string): string {
  const composed = request.normalize('NFC');
  const folded = foldForMatch(composed);
  const at = folded.length === composed.length ? folded.indexOf(label) : -1;
  return at === -1 ? label : composed.slice(at, at + label.length);
}

/** A clause, or what the sentence is about: never half of either while there is a whole one. */
function shortened(label: string): string {
  if (label.length <= MOST_CHARS) return label;
  const [clause = ''] = label.split(/[,;:(–—]/, 1);
  const subjects = Array.from(label.matchAll(ABOUT), ({ 0: word, index }) =>
    label.slice(index + word.length),
  );
  const whole = [clause.trim(), ...subjects].find(
    (text) =>
      text.length > LEAST_CUT / 2 && text.length <= MOST_CHARS && scopeTerms(text).length > 0,
  );
  if (whole) return whole.charAt(0).toLocaleUpperCase() + whole.slice(1);
  if (label.length <= 2 * MOST_CHARS) return label;
  const cut = cutText(label, MOST_CHARS);
  const blank = cut.lastIndexOf(' ');
  return (blank > LEAST_CUT ? cut.slice(0, blank) : cut).trim();
}
