// The LaTeX that the editor proposes, from the most to the least common of each kind.

import { foldLetters } from '#base/common/prose/letters.ts';
import type { Language } from '#contract/texts/languages.ts';
import { LATEX_WORDS } from './latex-words.ts';

export interface LatexCommand {
  /** What the list shows, and what `LATEX_FOLLOW_UPS` calls it. */
  command: string;
  /** What is inserted: `#{x}` is a field that holds x. */
  template: string;
  /** Typeset beside the list. */
  example: string;
  /** From 0 to 1. */
  weight: number;
  label: Readonly<Record<Language, string>>;
  /** Words that find it, in any language, as `foldLetters` gives them. */
  keywords: readonly string[];
  /** The first sign of its template, by which its use in a note is counted. */
  usageKey: string;
}

/** Command, weight, example and, where it is not the command itself, the template. */
const ROWS = [
  ['\\frac', 1, '\\frac{a}{b}', '\\frac{#{a}}{#{b}}'],
  ['\\sqrt', 0.9, '\\sqrt{x}', '\\sqrt{#{x}}'],
  ['\\sqrt[n]', 0.4, '\\sqrt[n]{x}', '\\sqrt[#{n}]{#{x}}'],
  ['^', 0.95, 'x^{n}', '^{#{n}}'],
  ['_', 0.9, 'x_{i}', '_{#{i}}'],
  ['\\sum', 0.8, '\\sum_{i=1}^{n}', '\\sum_{#{i=1}}^{#{n}} #{}'],
  ['\\prod', 0.4, '\\prod_{i=1}^{n}', '\\prod_{#{i=1}}^{#{n}} #{}'],
  ['\\int', 0.85, '\\int_a^b f(x)\\,\\mathrm{d}x', '\\int_{#{a}}^{#{b}} #{f(x)}\\,\\mathrm{d}#{x}'],
  ['\\iint', 0.2, '\\iint_D f\\,\\mathrm{d}A', '\\iint_{#{D}} #{f}\\,\\mathrm{d}#{A}'],
  ['\\oint', 0.15, '\\oint_C', '\\oint_{#{C}} #{}'],
  ['\\lim', 0.75, '\\lim_{x \\to a}', '\\lim_{#{x} \\to #{a}} #{}'],
  ['\\binom', 0.35, '\\binom{n}{k}', '\\binom{#{n}}{#{k}}'],
  ['\\left(', 0.5, '\\left(\\frac{a}{b}\\right)', '\\left( #{} \\right)'],
  ['\\left|', 0.4, '\\left| x \\right|', '\\left| #{x} \\right|'],
  ['\\|', 0.3, '\\| v \\|', '\\| #{v} \\|'],
  [
    '\\begin{pmatrix}',
    0.35,
    '\\begin{pmatrix} a & b \\\\ c & d \\end{pmatrix}',
    '\\begin{pmatrix} #{a} & #{b} \\\\ #{c} & #{d} \\end{pmatrix}',
  ],
  [
    '\\begin{cases}',
    0.3,
    'f(x)=\\begin{cases} a & x>0 \\\\ b & \\text{sinon} \\end{cases}',
    '\\begin{cases} #{a} & \\text{si } #{x>0} \\\\ #{b} & \\text{sinon} \\end{cases}',
  ],
  [
    '\\begin{aligned}',
    0.3,
    '\\begin{aligned} a &= b \\\\ &= c \\end{aligned}',
    '\\begin{aligned} #{a} &= #{b} \\\\ &= #{c} \\end{aligned}',
  ],
  ['\\text', 0.45, 'x \\text{ si } y', '\\text{#{texte}}'],
  ['\\overline', 0.25, '\\overline{z}', '\\overline{#{z}}'],
  ['\\vec', 0.6, '\\vec{v}', '\\vec{#{v}}'],
  ['\\hat', 0.3, '\\hat{x}', '\\hat{#{x}}'],
  ['\\bar', 0.35, '\\bar{x}', '\\bar{#{x}}'],
  ['\\dot', 0.25, '\\dot{x}', '\\dot{#{x}}'],
  ['\\times', 0.7, 'a \\times b'],
  ['\\cdot', 0.6, 'a \\cdot b'],
  ['\\div', 0.2, 'a \\div b'],
  ['\\pm', 0.45, '\\pm'],
  ['\\partial', 0.55, '\\frac{\\partial f}{\\partial x}'],
  [
    '\\frac{d}{dx}',
    0.5,
    '\\frac{\\mathrm{d}f}{\\mathrm{d}x}',
    '\\frac{\\mathrm{d}#{f}}{\\mathrm{d}#{x}}',
  ],
  ['\\nabla', 0.25, '\\nabla f'],
  ['\\infty', 0.7, '\\infty'],
  ['\\circ', 0.3, '90^\\circ', '^\\circ'],
  ['\\%', 0.2, '50\\%'],
  ['\\,\\mathrm{d}x', 0.3, '\\int f\\,\\mathrm{d}x', '\\,\\mathrm{d}#{x}'],
  ['\\neq', 0.55, 'a \\neq b'],
  ['\\approx', 0.5, 'a \\approx b'],
  ['\\leq', 0.55, 'a \\leq b'],
  ['\\geq', 0.55, 'a \\geq b'],
  ['\\ll', 0.15, 'a \\ll b'],
  ['\\equiv', 0.25, 'a \\equiv b'],
  ['\\propto', 0.2, 'a \\propto b'],
  ['\\sim', 0.2, 'X \\sim \\mathcal{N}(0,1)'],
  ['\\to', 0.6, 'x \\to a'],
  ['\\Rightarrow', 0.45, 'A \\Rightarrow B'],
  ['\\Leftrightarrow', 0.4, 'A \\Leftrightarrow B'],
  ['\\mapsto', 0.25, 'x \\mapsto x^2'],
  ['\\forall', 0.4, '\\forall x'],
  ['\\exists', 0.35, '\\exists x'],
  ['\\in', 0.55, 'x \\in E'],
  ['\\notin', 0.2, 'x \\notin E'],
  ['\\subset', 0.3, 'A \\subset B'],
  ['\\cup', 0.3, 'A \\cup B'],
  ['\\cap', 0.3, 'A \\cap B'],
  ['\\emptyset', 0.2, '\\emptyset'],
  ['\\mathbb{R}', 0.5, '\\mathbb{R}'],
  ['\\mathbb{N}', 0.35, '\\mathbb{N}'],
  ['\\mathbb{Z}', 0.3, '\\mathbb{Z}'],
  ['\\mathbb{Q}', 0.2, '\\mathbb{Q}'],
  ['\\mathbb{C}', 0.25, '\\mathbb{C}'],
  ['\\sin', 0.55, '\\sin x'],
  ['\\cos', 0.55, '\\cos x'],
  ['\\tan', 0.35, '\\tan x'],
  ['\\ln', 0.5, '\\ln x'],
  ['\\log', 0.4, '\\log x'],
  ['\\exp', 0.35, '\\exp(x)'],
  ['\\max', 0.25, '\\max_x f'],
  ['\\min', 0.25, '\\min_x f'],
  ['\\ce', 0.6, '\\ce{H2O}', '\\ce{#{H2O}}'],
  ['\\ce{->}', 0.35, '\\ce{A -> B}', '\\ce{#{A} -> #{B}}'],
  ['\\ce{<=>}', 0.3, '\\ce{A <=> B}', '\\ce{#{A} <=> #{B}}'],
] as const satisfies readonly (readonly [string, number, string, string?])[];

const GREEK = [
  ['alpha', 0.5, 'alpha', 'alpha', 'alfa'],
  ['beta', 0.5, 'bêta|beta', 'beta', 'beta'],
  ['gamma', 0.3, 'gamma', 'gamma', 'gamma'],
  ['delta', 0.3, 'delta|variation', 'delta', 'delta'],
  ['epsilon', 0.3, 'epsilon', 'epsilon', 'épsilon'],
  ['theta', 0.5, 'thêta|theta|angle', 'theta|angle', 'theta|ángulo'],
  ['lambda', 0.5, 'lambda|longueur d’onde', 'lambda|wavelength', 'lambda|longitud de onda'],
  ['mu', 0.5, 'mu|micro', 'mu|micro', 'mu|micro'],
  ['pi', 0.5, 'pi', 'pi', 'pi'],
  ['rho', 0.3, 'rho|masse volumique', 'rho|density', 'rho|densidad'],
  ['sigma', 0.5, 'sigma|écart-type', 'sigma|standard deviation', 'sigma|desviación'],
  ['tau', 0.3, 'tau', 'tau', 'tau'],
  ['phi', 0.3, 'phi', 'phi', 'fi'],
  ['omega', 0.3, 'oméga|omega|pulsation', 'omega|angular frequency', 'omega'],
  ['Delta', 0.5, 'Delta majuscule|grand delta', 'capital delta', 'delta mayúscula'],
  ['Sigma', 0.3, 'Sigma majuscule', 'capital sigma', 'sigma mayúscula'],
  ['Omega', 0.3, 'Oméga majuscule|ohm', 'capital omega|ohm', 'omega mayúscula|ohmio'],
] as const;

let commands: readonly LatexCommand[] | undefined;

/** Of two equally likely commands, the earlier one is offered first. */
export function latexCommands(): readonly LatexCommand[] {
  commands ??= ROWS.flatMap(([command, weight, example, template = command]) => {
    const words = LATEX_WORDS[command].map((text) => text.split(': '));
    const [fr = '', en = '', es = ''] = words.map(([name = '']) => name);
    const keywords = words.map(([, found = '']) => found).join('|');
    const own = latexCommand({ command, weight, example, template }, { fr, en, es }, keywords);
    return command === '\\dot' ? [own, ...greekLetterTable()] : [own];
  });
  return commands;
}

function greekLetterTable(): LatexCommand[] {
  return GREEK.map(([name, weight, ...keywords]) => {
    const command = `\\${name}`;
    const label = {
      fr: `Lettre grecque ${name}`,
      en: `Greek letter ${name}`,
      es: `Letra griega ${name}`,
    };
    return latexCommand(
      { command, weight, example: command, template: command },
      label,
      keywords.join('|'),
    );
  });
}

function latexCommand(
  row: Pick<LatexCommand, 'command' | 'weight' | 'example' | 'template'>,
  label: LatexCommand['label'],
  keywords: string,
): LatexCommand {
  const usageKey = latexTokens(row.template)[0] ?? row.command;
  return { ...row, label, keywords: foldLetters(keywords).split('|'), usageKey };
}

/** Commands, indices and exponents, in the order in which they stand. */
export function latexTokens(tex: string): string[] {
  return tex.match(/\\mathbb\{[A-Z]\}|\\[A-Za-z]+|\\[,;!|%]|[\^_]/g) ?? [];
}
