// Which LaTeX comes next: what usually follows, and what this note uses already.

import { findMath } from '#features/rendering/common/math-spans.ts';
import { perDocument, textOf } from '../scans.ts';
import { type LatexCommand, latexTokens } from './latex-commands.ts';

/** What usually stands behind a sign, the most likely first. */
export const LATEX_FOLLOW_UPS: Readonly<Record<string, readonly string[]>> = {
  '\\lim': ['\\to', '\\infty', '\\frac'],
  '\\to': ['\\infty', '\\mathbb{R}', '\\frac'],
  '\\int': ['\\,\\mathrm{d}x', '\\frac', '\\infty'],
  '\\sum': ['\\frac', '^', '\\infty'],
  '\\prod': ['\\frac', '^'],
  '\\frac': ['\\partial', '\\frac{d}{dx}', '\\pi', '\\sqrt'],
  '\\partial': ['\\partial', '\\frac'],
  '\\forall': ['\\in', '\\exists', '\\Rightarrow'],
  '\\exists': ['\\in', '\\mathbb{R}'],
  '\\in': ['\\mathbb{R}', '\\mathbb{N}', '\\mathbb{Z}', '\\mathbb{C}'],
  '\\mathbb{R}': ['\\to', '\\times', '\\Rightarrow'],
  '\\sin': ['\\theta', '\\omega', '\\pi', '\\alpha'],
  '\\cos': ['\\theta', '\\omega', '\\pi', '\\alpha'],
  '\\tan': ['\\theta', '\\alpha'],
  '\\vec': ['\\cdot', '\\times', '\\vec'],
  '\\sqrt': ['\\frac', '\\pi'],
  '\\Delta': ['\\neq', '\\geq', '\\leq'],
  '\\approx': ['\\pi', '\\frac'],
  '\\ln': ['\\frac', '\\exp'],
  '\\exp': ['\\frac', '\\infty'],
  '^': ['\\circ', '\\frac', '\\infty'],
  '\\ce': ['\\ce{->}', '\\ce{<=>}'],
};

export interface LatexUsage {
  /** How often each sign stands in the note's formulas. */
  counts: ReadonlyMap<string, number>;
  /** How often one sign follows another, by the earlier one. */
  followers: ReadonlyMap<string, ReadonlyMap<string, number>>;
}

export const latexUsageStats = perDocument((doc): LatexUsage => {
  const counts = new Map<string, number>();
  const followers = new Map<string, Map<string, number>>();
  for (const { tex } of findMath(textOf(doc))) {
    let before: string | undefined;
    for (const token of latexTokens(tex)) {
      countOne(counts, token);
      if (before !== undefined) {
        const next = followers.get(before) ?? new Map<string, number>();
        followers.set(before, next);
        countOne(next, token);
      }
      before = token;
    }
  }
  return { counts, followers };
});

/** The likeliest first. `before` is the sign that stands in front of the cursor, if any. */
export function rankLatex(
  commands: readonly LatexCommand[],
  before: string | undefined,
  { counts, followers }: LatexUsage,
): LatexCommand[] {
  const usual = (before !== undefined && LATEX_FOLLOW_UPS[before]) || [];
  const next = before === undefined ? undefined : followers.get(before);
  const score = ({ command, weight, usageKey }: LatexCommand) => {
    const place = usual.indexOf(command);
    const asUsual = place === -1 ? 0 : 1.5 - 0.25 * place;
    const asHere = 1.2 * (next?.get(usageKey) ?? 0);
    return weight + asUsual + asHere + 0.4 * Math.min(5, counts.get(usageKey) ?? 0);
  };
  return commands
    .map((command) => ({ command, score: score(command) }))
    .sort((a, b) => b.score - a.score)
    .map(({ command }) => command);
}

function countOne(counts: Map<string, number>, token: string): void {
  counts.set(token, (counts.get(token) ?? 0) + 1);
}
