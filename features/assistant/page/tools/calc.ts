// Sums worked out by code, since language models are bad at them.

import { joinDigitGroups } from '#base/common/prose/digit-groups.ts';

export type ComputedResult = { ok: true; text: string } | { ok: false; error: string };

const MOST_CHARS = 200;
const MOST_NESTING = 32;
const PRECISION = 12;

/** The expression as it was read, " = " and its value. */
export function evaluateExpression(source: string): ComputedResult {
  const expression = normalizeExpression(source);
  try {
    if (expression === '') throw new CalcError('expression vide');
    if (expression.length > MOST_CHARS) throw new CalcError(`plus de ${MOST_CHARS} caractères`);
    if (/[^\d.+\-*/^%()]/.test(expression)) {
      throw new CalcError('seulement des nombres, + - * / ^ %, et des parenthèses');
    }
    const value = evaluate(expression);
    if (!Number.isFinite(value)) throw new CalcError('résultat non fini');
    return { ok: true, text: `${expression} = ${Number(value.toPrecision(PRECISION))}` };
  } catch (error) {
    if (!(error instanceof CalcError)) throw error;
    return { ok: false, error: `invalid_expression — ${error.message}` };
  }
}

/** What the expression says, in French, is addressed to the model. */
class CalcError extends Error {}

/** Numbers as people write them, in one writing: "1 234,5 × 2" is "1234.5*2". */
function normalizeExpression(source: string): string {
  const signs = source
    .replace(/[×xX](?=\s*[\d(])/g, '*')
    .replaceAll('÷', '/')
    .replace(/[−–—]/g, '-');
  return joinDigitGroups(signs)
    .replace(/(?<=\d),(?=\d)/g, '.')
    .replace(/\s+/g, (_blank, at: number, text: string) =>
      /\d/.test(text[at - 1] ?? '') && /^\s+\d/.test(text.slice(at)) ? ' ' : '',
    );
}

/** Reads from left to right; each rule takes what binds tighter than itself from the next one. */
function evaluate(text: string): number {
  let at = 0;
  let nesting = 0;
  const takes = (characters: string) => {
    const isNext = at < text.length && characters.includes(text[at]!);
    return isNext ? text[at++] : undefined;
  };

  function sum(): number {
    let value = product();
    for (let sign = takes('+-'); sign; sign = takes('+-')) {
      value += sign === '+' ? product() : -product();
    }
    return value;
  }

  function product(): number {
    let value = power();
    for (let operator = takes('*/'); operator; operator = takes('*/')) {
      const factor = power();
      if (operator === '/' && factor === 0) throw new CalcError('division par zéro');
      value = operator === '*' ? value * factor : value / factor;
    }
    return value;
  }

  function power(): number {
    const base = signed();
    return takes('^') ? base ** power() : base;
  }

  function signed(): number {
    const sign = takes('+-');
    if (!sign) return percentage();
    return sign === '-' ? -signed() : signed();
  }

  function percentage(): number {
    let value = primary();
    while (takes('%')) value /= 100;
    return value;
  }

  function primary(): number {
    if (!takes('(')) return number();
    if (++nesting > MOST_NESTING) throw new CalcError('trop de parenthèses imbriquées');
    const value = sum();
    if (!takes(')')) throw new CalcError('parenthèse fermante manquante');
    nesting--;
    return value;
  }

  function number(): number {
    const digits = /^(?:\d+(?:\.\d+)?|\.\d+)/.exec(text.slice(at))?.[0];
    if (digits === undefined) throw new CalcError(`nombre attendu à la position ${at + 1}`);
    at += digits.length;
    return Number(digits);
  }

  const value = sum();
  if (at < text.length) throw new CalcError(`caractère inattendu « ${text[at]} »`);
  return value;
}
