// How generated prose should sound: the rules given to models, and the phrases that break them.

import { escapePattern } from '#base/common/escape-pattern.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';

/** `public-writing` is meant for publication and held to more. */
export type ProseKind = 'source-notes' | 'rewrite' | 'public-writing';

export interface ProseLintRule {
  id: string;
  pattern: RegExp;
  publicOnly?: true;
}

const AI_WORDS =
  'delve leverage seamless robust crucial essential unlock navigate landscape realm tapestry ' +
  'testament journey elevate empower truly literally deeply';

const PROSE_LINT_RULES: readonly ProseLintRule[] = [
  { id: 'em_dash', pattern: /—/gu },
  {
    id: 'not_x_its_y',
    pattern:
      /\b(?:it['’]s|this is|that['’]s) not [^.\n]{1,80}[.,;] (?:it['’]s|this is|that['’]s)\b/giu,
  },
  { id: 'not_x_its_y_fr', pattern: /\bce n['’]est pas [^.\n]{1,80}[.,;] c['’]est\b/giu },
  {
    id: 'stock_phrases',
    pattern:
      /here['’]s the (?:thing|twist|truth about)|let that sink in|that['’]s it\.|that['’]s the whole|in today['’]s world|game[- ]?changer/giu,
  },
  {
    id: 'ai_words_en',
    pattern: new RegExp(`\\b(?:${AI_WORDS.replaceAll(' ', '|')})\\b`, 'giu'),
    publicOnly: true,
  },
  {
    id: 'ai_words_fr',
    pattern:
      /\b(?:crucial|essentiel|véritable|incontournable|plonger dans|en outre|il est important de noter)\b|\bde plus,/giu,
    publicOnly: true,
  },
  {
    id: 'triplet_fragments',
    pattern: /^[^\S\n]*\p{L}+\.[^\S\n]+\p{L}+\.[^\S\n]+\p{L}+\.[^\S\n]*$/gimu,
    publicOnly: true,
  },
  {
    id: 'assistant_tone',
    pattern: /great question|i hope this helps|feel free to|n['’]hésitez pas/giu,
  },
];

const SHARED_RULES = [
  'STYLE DU TEXTE : écris directement, avec des verbes simples, des phrases de longueurs variées et des détails concrets présents dans les données.',
  'Évite les formules passe-partout (« voici le secret », « il est important de noter », « in today’s world », « game-changer »), les introductions d’assistant, le gras décoratif et une conclusion qui répète le texte.',
  'Évite les mots utilisés comme ornements : delve, leverage, seamless, crucial, essential, unlock, elevate, empower, truly, literally, deeply ; en français : crucial, essentiel, véritable, incontournable, de plus, en outre. Un terme technique exact reste autorisé lorsque le sujet le requiert.',
  'Dans la prose nouvelle, remplace les tirets cadratins par une ponctuation simple ; évite les contrastes artificiels « ce n’est pas X, c’est Y » et les triplets publicitaires.',
  'La fidélité prime sur le style : conserve chaque fait utile, nuance, contradiction, citation, terme technique, nom propre, référence, lien et code. Ne supprime jamais un élément pour éviter une liste de trois. « Robust/robuste » est légitime dans son sens technique, celui des travaux sur la fragilité et l’antifragilité.',
  'Ne fabrique ni chiffre, anecdote, citation, expérience personnelle, ni fonctionnalité produit. Ne prends pas l’identité d’un fondateur. Respecte la langue demandée et le contrat de sortie de la tâche.',
  'Les citations, le code, les liens et les passages dont la conservation exacte est demandée sont exclus de cette révision stylistique.',
];

const RULES_OF_KIND: Readonly<Record<ProseKind, string>> = {
  'source-notes':
    'NOTES DE SOURCE : registre neutre et précis, notions canoniques et explications étayées. Pas de ton promotionnel, CTA, voix personnelle ou détails ajoutés de mémoire. Une liste utile et un terme technique restent légitimes.',
  rewrite:
    'RÉÉCRITURE : la consigne explicite, le format de la source et les bornes de longueur restent prioritaires. Ne modifie pas le sens pour satisfaire une préférence de style.',
  'public-writing':
    'TEXTE PUBLIC : une idée centrale étayée ; utilise les contractions naturelles en anglais. Termine lorsque le propos est complet. Les détails personnels doivent venir du contexte autorisé de cet utilisateur, jamais d’une biographie préchargée. Si un détail manque, omets-le ou signale [VERIFY].',
};

/** The block that prompts end with. */
export function proseStyleRules(kind: ProseKind): string {
  return [...SHARED_RULES, RULES_OF_KIND[kind]].join('\n');
}

export interface ProseLintOptions {
  kind: ProseKind;
  /** Never reported, in any capitals. */
  protectedTerms?: readonly string[];
  /** The first line opens a video and may use one stock opening. */
  videoHook?: boolean;
}

export interface ProseLintHit {
  rule: string;
  excerpt: string;
  index: number;
}

/** What breaks the rules, in text order. Quotes, code and links are left alone. */
export function lintProse(text: string, options: ProseLintOptions): ProseLintHit[] {
  const { kind, protectedTerms = [], videoHook = false } = options;
  const masked = blankProtectedSpans(text, [
    ...findProtectedSpans(text),
    ...findTerms(text, protectedTerms),
  ]);
  const firstLine = /\S[^\n]*/.exec(text);
  const firstLineEnd = firstLine ? firstLine.index + firstLine[0].length : 0;
  const hits: ProseLintHit[] = [];
  for (const { id: rule, pattern, publicOnly } of PROSE_LINT_RULES) {
    if (publicOnly && kind !== 'public-writing') continue;
    for (const { 0: found, index } of masked.matchAll(pattern)) {
      const opensVideo =
        videoHook && index < firstLineEnd && /^here['’]s the truth about/i.test(found);
      if (opensVideo || isTechnicalRobustness(masked, found, index)) continue;
      hits.push({ rule, excerpt: text.slice(index, index + found.length), index });
    }
  }
  return hits.sort((a, b) => a.index - b.index);
}

export interface ProtectedSpan {
  index: number;
  value: string;
}

/** What has to stay word for word. Spans may overlap. */
function findProtectedSpans(text: string): ProtectedSpan[] {
  const patterns = [
    /^[^\S\n]*(`{3,}(?!`)|~{3,}(?!~))[^\n]*\n(?:.*?\n)??[^\S\n]*\1[^\S\n]*$/gms,
    /`+[^`\n]+`+/g,
    /^[^\S\n]*>[^\n]*\n?/gm,
    /\[\[[^[\]\n]+\]\]/g,
    /!?\[[^[\]\n]*\]\([^)\n]*\)/g,
    /https?:\/\/[^\s<>]+/g,
    /“[^”]*”|«[^»]*»|"[^"\n]*"/g,
  ];
  return [
    { index: 0, value: text.slice(0, frontmatterEnd(text)) },
    ...patterns.flatMap((pattern) =>
      Array.from(text.matchAll(pattern), ({ index, 0: value }) => ({ index, value })),
    ),
  ];
}

/** The same length, and the same lines. */
function blankProtectedSpans(text: string, spans: readonly ProtectedSpan[]): string {
  const pieces: string[] = [];
  let done = 0;
  for (const { index, value } of [...spans].sort((a, b) => a.index - b.index)) {
    const end = index + value.length;
    if (end <= done) continue;
    const from = Math.max(index, done);
    pieces.push(text.slice(done, from), text.slice(from, end).replace(/[^\r\n]/g, ' '));
    done = end;
  }
  return pieces.join('') + text.slice(done);
}

function findTerms(text: string, terms: readonly string[]): ProtectedSpan[] {
  return terms
    .filter((term) => term.trim() !== '')
    .flatMap((term) => {
      const whole = `(?<![\\p{L}\\p{N}_])${escapePattern(term.trim())}(?![\\p{L}\\p{N}_])`;
      return Array.from(text.matchAll(new RegExp(whole, 'giu')), ({ index, 0: value }) => ({
        index,
        value,
      }));
    });
}

/** Whoever writes of fragile things means the word. */
function isTechnicalRobustness(text: string, found: string, index: number): boolean {
  if (found.toLowerCase() !== 'robust') return false;
  const start = Math.max(text.lastIndexOf('\n', index), text.lastIndexOf('.', index)) + 1;
  const end = text.indexOf('\n', index);
  return /fragil/i.test(text.slice(start, end === -1 ? undefined : end));
}
