// Colours code without parsing it: patterns and words, so that unfinished code is coloured too.

import { escapeHtml } from '#base/common/escape-html.ts';
import {
  CODE_RULE_SETS,
  type CodeRuleSet,
  codeLanguageOf,
  type TokenClass,
} from './code-languages.ts';

/** A coloured range of a listing. Ranges come in order and never overlap. */
export interface CodeToken {
  from: number;
  to: number;
  cls: TokenClass;
}

/** `language` is what a fence calls it. An unknown one has no tokens. */
export function highlightCode(language: string | null | undefined, code: string): CodeToken[] {
  const known = codeLanguageOf(language);
  if (known === undefined) return [];
  if (known === 'markup') return tokenizeMarkup(code);
  if (known === 'diff') return tokenizeLines(code, DIFF_LINES);
  if (known === 'markdown') return tokenizeLines(code, MARKDOWN_LINES);
  return tokenizeByRules(CODE_RULE_SETS[known]!, code);
}

/** The escaped code, each token in a `span` of its class. */
export function highlightCodeHtml(code: string, language: string | null | undefined): string {
  let html = '';
  let done = 0;
  for (const { from, to, cls } of highlightCode(language, code)) {
    const token = `<span class="${cls}">${escapeHtml(code.slice(from, to))}</span>`;
    html += escapeHtml(code.slice(done, from)) + token;
    done = to;
  }
  return html + escapeHtml(code.slice(done));
}

function tokenizeByRules(set: CodeRuleSet, code: string): CodeToken[] {
  const tokens: CodeToken[] = [];
  let depth = 0;
  let previousWord = '';
  for (const match of code.matchAll(patternOf(set))) {
    const [text] = match;
    const from = match.index;
    const to = from + text.length;
    const group = match.findIndex((found, index) => index > 0 && found !== undefined);
    const rule = set.rules[group - 1];
    let cls: TokenClass | null = null;
    if (rule) cls = typeof rule[1] === 'function' ? rule[1](depth) : rule[1];
    else if (group > 0) {
      const word = set.ignoreCase ? text.toLowerCase() : text;
      cls = wordClass(set, word, text, code.slice(to, to + 40), depth, previousWord);
      previousWord = word;
    } else if (text.trim() !== '') {
      previousWord = '';
      if (text === '{') depth++;
      else if (text === '}') depth = Math.max(0, depth - 1);
    }
    if (cls) tokens.push({ from, to, cls });
  }
  return tokens;
}

const patterns = new Map<CodeRuleSet, RegExp>();

/** All rules of a language in one pattern that matches everywhere: a group for each, one for words. */
function patternOf(set: CodeRuleSet): RegExp {
  let pattern = patterns.get(set);
  if (!pattern) {
    const groups = [...set.rules.map(([rule]) => rule), set.word].map(
      ({ source }) => `(${source})`,
    );
    pattern = new RegExp(`${groups.join('|')}|\\n|[^\\S\\n]+|.`, 'gs');
    patterns.set(set, pattern);
  }
  return pattern;
}

function wordClass(
  set: CodeRuleSet,
  word: string,
  written: string,
  after: string,
  depth: number,
  previousWord: string,
): TokenClass | null {
  if (set.bools?.has(word)) return 'tok-bool';
  if (set.atoms?.has(word)) return 'tok-atom';
  if (set.keywords?.has(word)) return 'tok-keyword';
  if (set.types?.has(word)) return 'tok-typeName';
  if (set.cssProps) return depth > 0 && /^\s*:(?!:)/.test(after) ? 'tok-propertyName' : null;
  if (set.defs?.has(previousWord)) return 'tok-function';
  if (!set.calls) return null;
  if (/^\s{0,7}\(/.test(after)) return 'tok-function';
  return /^[A-Z][a-z0-9]/.test(written) ? 'tok-className' : null;
}

const ATTRIBUTE = /([^\s=>/"']+)(?:(\s*=\s*)("[^"]*"?|'[^']*'?|[^\s>"']+)?)?/y;

function tokenizeMarkup(code: string): CodeToken[] {
  const tokens: CodeToken[] = [];
  const add = (from: number, length: number, cls: TokenClass) =>
    tokens.push({ from, to: from + length, cls });
  const marks =
    /(<!--.*?(?:-->|$))|(&(?:[a-zA-Z]+|#\d+|#x[\da-fA-F]+);)|<(\/?)([a-zA-Z][\w:.-]*)/gs;
  for (let mark = marks.exec(code); mark; mark = marks.exec(code)) {
    const [text, comment, entity, slash, name] = mark;
    if (comment || entity) {
      add(mark.index, text.length, comment ? 'tok-comment' : 'tok-atom');
      continue;
    }
    let at = marks.lastIndex;
    add(at - name!.length, name!.length, 'tok-tagName');
    while (at < code.length && code[at] !== '>') {
      ATTRIBUTE.lastIndex = at;
      const [whole, key, equals, value] = ATTRIBUTE.exec(code) ?? [];
      if (key) add(at, key.length, 'tok-attributeName');
      if (value) add(at + key!.length + equals!.length, value.length, 'tok-string');
      at += whole?.length ?? 1;
    }
    // What stands in these elements is no markup.
    const isRaw = slash === '' && /^(?:script|style)$/i.test(name!);
    marks.lastIndex = isRaw ? endOfRaw(code, at, name!) : at;
  }
  return tokens;
}

function endOfRaw(code: string, from: number, name: string): number {
  const close = new RegExp(`</${name}`, 'gi');
  close.lastIndex = from;
  return close.exec(code)?.index ?? code.length;
}

type LineClasses = readonly (readonly [pattern: RegExp, cls: TokenClass])[];

const DIFF_LINES: LineClasses = [
  [/^(?:\+\+\+|---|@@|diff |index )/, 'tok-meta'],
  [/^\+/, 'tok-inserted'],
  [/^-/, 'tok-deleted'],
];

const MARKDOWN_LINES: LineClasses = [
  [/^#{1,6}\s/, 'tok-heading'],
  [/^\s*>/, 'tok-comment'],
  [/^\s*(?:[-*+]|\d+\.)\s/, 'tok-keyword'],
];

/** One token for each line that is of a known kind. */
function tokenizeLines(code: string, classes: LineClasses): CodeToken[] {
  const tokens: CodeToken[] = [];
  let from = 0;
  for (const line of code.split('\n')) {
    const cls = classes.find(([pattern]) => pattern.test(line))?.[1];
    if (cls) tokens.push({ from, to: from + line.length, cls });
    from += line.length + 1;
  }
  return tokens;
}
