// How each family of programming languages is coloured: its patterns, in order, and its words.

import { wordSet } from '#base/common/prose/word-lists.ts';

export type TokenClass =
  | 'tok-comment'
  | 'tok-string'
  | 'tok-number'
  | 'tok-keyword'
  | 'tok-typeName'
  | 'tok-bool'
  | 'tok-atom'
  | 'tok-propertyName'
  | 'tok-function'
  | 'tok-className'
  | 'tok-variableName'
  | 'tok-meta'
  | 'tok-tagName'
  | 'tok-attributeName'
  | 'tok-inserted'
  | 'tok-deleted'
  | 'tok-heading';

/** The class of what the pattern matches; null consumes it uncoloured. `depth` counts open braces. */
export type CodeRule = readonly [
  pattern: RegExp,
  tokenClass: TokenClass | ((depth: number) => TokenClass | null),
];

export interface CodeRuleSet {
  /** Tried in this order at each place, before words. They capture nothing. */
  rules: readonly CodeRule[];
  word: RegExp;
  keywords?: ReadonlySet<string>;
  types?: ReadonlySet<string>;
  bools?: ReadonlySet<string>;
  atoms?: ReadonlySet<string>;
  /** The word behind one of these is being defined. */
  defs?: ReadonlySet<string>;
  /** A word before a parenthesis is a call, a capitalised one a class. */
  calls?: boolean;
  /** Words are properties by their place, nothing else. */
  cssProps?: boolean;
  /** Capitals make no difference; the sets hold small letters. */
  ignoreCase?: boolean;
}

const LINE_COMMENT: CodeRule = [/\/\/[^\n]*/, 'tok-comment'];
const BLOCK_COMMENT: CodeRule = [/\/\*.*?(?:\*\/|$)/s, 'tok-comment'];
const HASH_COMMENT: CodeRule = [/#[^\n]*/, 'tok-comment'];
const SPACED_HASH_COMMENT: CodeRule = [/(?<!\S)#[^\n]*/, 'tok-comment'];
const DOUBLE_QUOTED: CodeRule = [/"[^"\\\n]*(?:\\.[^"\\\n]*)*"?/s, 'tok-string'];
const SINGLE_QUOTED: CodeRule = [/'[^'\\\n]*(?:\\.[^'\\\n]*)*'?/s, 'tok-string'];
const TEMPLATE: CodeRule = [/`[^`\\]*(?:\\.[^`\\]*)*`?/s, 'tok-string'];
const NUMBER: CodeRule = [
  /(?:0[xX][\da-fA-F_]+|0[bB][01_]+|\d[\d_]*(?:\.\d[\d_]*)?(?:[eE][+-]?\d+)?)[a-zA-Z]*/,
  'tok-number',
];
const PLAIN_NUMBER: CodeRule = [/(?:-|(?<!\d))\d+(?:\.\d+)?\b/, 'tok-number'];
const DECORATOR: CodeRule = [/@[a-zA-Z_][\w.]*/, 'tok-meta'];

// People also name things in their own language.
const IDENTIFIER = /[a-zA-Z_$À-ɏ][\w$À-ɏ]*/;
const PLAIN_WORD = /[a-zA-Z_À-ɏ][\wÀ-ɏ]*/;
const DASHED_WORD = /[a-zA-Z_À-ɏ][\wÀ-ɏ-]*/;

export const CODE_RULE_SETS: Readonly<Record<string, CodeRuleSet>> = {
  js: {
    rules: [
      ...[LINE_COMMENT, BLOCK_COMMENT, DOUBLE_QUOTED, SINGLE_QUOTED, TEMPLATE, NUMBER, DECORATOR],
    ],
    word: IDENTIFIER,
    keywords: wordSet(
      'abstract as async await break case catch class const continue debugger declare default delete do else enum export extends finally for from function get if implements import in infer instanceof interface is keyof let namespace new of private protected public readonly return satisfies set static super switch this throw try type typeof var void while with yield',
    ),
    types: wordSet('string number boolean any unknown never object bigint symbol'),
    bools: wordSet('true false'),
    atoms: wordSet('null undefined NaN Infinity'),
    defs: wordSet('function'),
    calls: true,
  },
  json: {
    rules: [
      LINE_COMMENT,
      BLOCK_COMMENT,
      [/"[^"\\\n]*(?:\\[^\n][^"\\\n]*)*"(?=\s*:)/, 'tok-propertyName'],
      DOUBLE_QUOTED,
      [/-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?/, 'tok-number'],
    ],
    word: IDENTIFIER,
    bools: wordSet('true false'),
    atoms: wordSet('null'),
  },
  css: {
    rules: [
      BLOCK_COMMENT,
      [/(?<![:\w])\/\/[^\n]*/, 'tok-comment'],
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      [/@[\w-]+/, 'tok-keyword'],
      [/!important\b/, 'tok-keyword'],
      [/#[\w-]+/, (depth) => (depth > 0 ? 'tok-number' : 'tok-className')],
      [/\.[a-zA-Z_-][\w-]*/, (depth) => (depth > 0 ? null : 'tok-className')],
      [/-?(?:\d+(?:\.\d*)?|\.\d+)(?:%|[a-zA-Z]+)?/, 'tok-number'],
    ],
    word: /-?[a-zA-Z_][\w-]*/,
    cssProps: true,
  },
  python: {
    rules: [
      HASH_COMMENT,
      [/[rbufRBUF]{0,2}(?:""".*?(?:"""|$)|'''.*?(?:'''|$))/s, 'tok-string'],
      [
        /[rbufRBUF]{0,2}(?:"[^"\\\n]*(?:\\[^\n][^"\\\n]*)*"?|'[^'\\\n]*(?:\\[^\n][^'\\\n]*)*'?)/,
        'tok-string',
      ],
      NUMBER,
      DECORATOR,
    ],
    word: PLAIN_WORD,
    keywords: wordSet(
      'and as assert async await break class continue def del elif else except finally for from global if import in is lambda match case nonlocal not or pass raise return try while with yield self',
    ),
    types: wordSet('int float str bool list dict set tuple bytes object'),
    bools: wordSet('True False'),
    atoms: wordSet('None'),
    defs: wordSet('def'),
    calls: true,
  },
  shell: {
    rules: [
      SPACED_HASH_COMMENT,
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      [/\$(?:\{[^}\n]{0,200}\}|[a-zA-Z_]\w*|[\d@#?$!*-])/, 'tok-variableName'],
      [/\b\d+\b/, 'tok-number'],
    ],
    word: DASHED_WORD,
    keywords: wordSet(
      'if then else elif fi for while until do done case esac function in return export local readonly set unset shift source alias echo printf cd exit sudo',
    ),
    bools: wordSet('true false'),
  },
  sql: {
    rules: [[/--[^\n]*/, 'tok-comment'], BLOCK_COMMENT, SINGLE_QUOTED, DOUBLE_QUOTED, NUMBER],
    word: PLAIN_WORD,
    keywords: wordSet(
      'select from where and or not insert into values update set delete create table view index drop alter add column primary key foreign references join left right inner outer full on as group by order having limit offset distinct union all case when then else end is in like between exists returning with default constraint unique',
    ),
    types: wordSet(
      'int integer bigint smallint text varchar char boolean date timestamp numeric real float serial uuid json jsonb',
    ),
    bools: wordSet('true false'),
    atoms: wordSet('null'),
    calls: true,
    ignoreCase: true,
  },
  yaml: {
    rules: [
      SPACED_HASH_COMMENT,
      [/(?<![^\n])[ \t]*(?:- +)?[\w.-]+(?=[ \t]*:(?:\s|$))/, 'tok-propertyName'],
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      PLAIN_NUMBER,
      [/(?<![^\n])(?:---|\.\.\.)(?![^\n])/, 'tok-meta'],
    ],
    word: DASHED_WORD,
    bools: wordSet('true false yes no on off'),
    atoms: wordSet('null'),
  },
  ini: {
    rules: [
      [/(?<![^\n])[ \t]*[#;][^\n]*/, 'tok-comment'],
      [/(?<![^\n])[ \t]*\[[^\]\n]*\]/, 'tok-className'],
      [/(?<![^\n])[ \t]*[\w.-]+(?=[ \t]*=)/, 'tok-propertyName'],
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      PLAIN_NUMBER,
    ],
    word: DASHED_WORD,
    bools: wordSet('true false'),
  },
  clike: {
    rules: [
      LINE_COMMENT,
      BLOCK_COMMENT,
      [/(?<![^\n])[ \t]*#[ \t]*[a-z]+[^\n]*/, 'tok-meta'],
      DOUBLE_QUOTED,
      [/'(?:\\[^\n]|[^'\\\n])'/, 'tok-string'],
      [/`[^`]*`/, 'tok-string'],
      NUMBER,
      DECORATOR,
    ],
    word: PLAIN_WORD,
    keywords: wordSet(
      'abstract as async await break case catch class const continue default defer do else enum export extends final finally fn for foreach func go if impl implements import in interface internal let loop match mod move mut namespace new override package private protected pub public return select sizeof static struct super switch this throw throws trait try type typedef typeof union unsafe use using val var virtual void volatile when where while yield chan map range goto fun object data sealed open lateinit guard extension protocol self Self',
    ),
    types: wordSet(
      'int long short char float double bool boolean byte string String i8 i16 i32 i64 i128 isize u8 u16 u32 u64 u128 usize f32 f64 str Vec Option Result error rune uint uint8 uint16 uint32 uint64 int8 int16 int32 int64 float32 float64 Int Double Float Bool',
    ),
    bools: wordSet('true false'),
    atoms: wordSet('null nil None NULL nullptr undefined'),
    defs: wordSet('fn func fun def'),
    calls: true,
  },
  ruby: {
    rules: [
      HASH_COMMENT,
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      [/:[a-zA-Z_]\w*[?!]?/, 'tok-atom'],
      [/@@?[a-zA-Z_]\w*/, 'tok-variableName'],
      NUMBER,
    ],
    word: /[a-zA-Z_]\w*[?!]?/,
    keywords: wordSet(
      'alias and begin break case class def defined? do else elsif end ensure for if in module next not or redo rescue retry return self super then undef unless until when while yield require require_relative attr_accessor attr_reader private protected public',
    ),
    bools: wordSet('true false'),
    atoms: wordSet('nil'),
    defs: wordSet('def'),
    calls: true,
  },
  php: {
    rules: [
      LINE_COMMENT,
      BLOCK_COMMENT,
      HASH_COMMENT,
      DOUBLE_QUOTED,
      SINGLE_QUOTED,
      [/\$[a-zA-Z_]\w*/, 'tok-variableName'],
      [/<\?php|\?>/, 'tok-meta'],
      NUMBER,
    ],
    word: PLAIN_WORD,
    keywords: wordSet(
      'abstract and array as break case catch class clone const continue declare default do echo else elseif empty enddeclare endfor endforeach endif endswitch endwhile extends final finally fn for foreach function global goto if implements include include_once instanceof insteadof interface isset list match namespace new or print private protected public readonly require require_once return static switch throw trait try unset use var while yield',
    ),
    bools: wordSet('true false TRUE FALSE'),
    atoms: wordSet('null NULL'),
    defs: wordSet('function'),
    calls: true,
  },
};

/** The names that a fence may use for each language. */
const CODE_LANGUAGE_ALIASES: Readonly<Record<string, string>> = {
  js: 'js javascript mjs cjs jsx ts typescript tsx mts cts',
  json: 'json jsonc json5',
  css: 'css scss sass less postcss',
  markup: 'html htm xml svg xhtml vue',
  python: 'py python python3',
  shell: 'sh bash zsh shell console fish',
  sql: 'sql postgres postgresql mysql sqlite',
  yaml: 'yaml yml',
  ini: 'toml ini conf properties env dotenv',
  diff: 'diff patch',
  clike: 'c h cpp c++ hpp cc cs csharp java kotlin kt swift go golang rust rs dart scala',
  ruby: 'rb ruby',
  php: 'php',
  markdown: 'md markdown',
};

const LANGUAGE_OF_NAME = new Map(
  Object.entries(CODE_LANGUAGE_ALIASES).flatMap(([language, names]) =>
    names.split(' ').map((name) => [name, language] as const),
  ),
);

/** The language behind a fence's name; undefined for one that stays uncoloured. */
export function codeLanguageOf(fenceName: string | null | undefined): string | undefined {
  return LANGUAGE_OF_NAME.get((fenceName ?? '').trim().toLowerCase());
}
