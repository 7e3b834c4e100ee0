// The numbers before folder names: read from some, continued on others.

import type { PlanSeed, RowKey } from './types.ts';

export type NumberingScheme =
  | { kind: 'none' }
  /** `width` is the least number of digits. */
  | { kind: 'num'; sep: string; width: number; step: 1 | 10 };

/** A top folder on its way into the plan. */
export interface LayoutRow {
  /** Its number, or just its place where names bear none. */
  slot: number;
  /** Its name without the number. */
  base: string;
  key: RowKey;
  children: string[];
  seeds: PlanSeed[];
  /** Bears no number among others that do. */
  unnumbered?: true;
}

/** Number, what follows it, and the name proper. */
const NUMBERED_NAME = /^(\d+)(\.?\s+)(.+)$/;

export function stripNumber(name: string): string {
  return NUMBERED_NAME.exec(name)?.[3] ?? name;
}

export function leadingNumber(name: string): number | null {
  const digits = NUMBERED_NAME.exec(name)?.[1];
  return digits === undefined ? null : Number(digits);
}

export function detectNumbering(names: readonly string[]): NumberingScheme {
  const numbered = names.map((name) => NUMBERED_NAME.exec(name)).filter((match) => match !== null);
  if (numbered.length === 0) return { kind: 'none' };
  const digits = numbered.map((match) => match[1]!);
  return {
    kind: 'num',
    sep: numbered[0]![2]!.includes('.') ? '. ' : ' ',
    width: Math.max(2, ...digits.map((number) => number.length)),
    step: digits.every((number) => Number(number) % 10 === 0) ? 10 : 1,
  };
}

export function formatNumbered(scheme: NumberingScheme, number: number, name: string): string {
  if (scheme.kind === 'none') return name;
  return String(number).padStart(scheme.width, '0') + scheme.sep + name;
}

/** The first number from `wanted` on that fits the scheme and no row has. */
export function freeSlot(
  rows: readonly Pick<LayoutRow, 'slot'>[],
  scheme: NumberingScheme,
  wanted: number,
): number {
  if (scheme.kind === 'none') return wanted;
  let slot = Math.ceil(wanted / scheme.step) * scheme.step;
  while (rows.some((row) => row.slot === slot)) slot += scheme.step;
  return slot;
}

export function rowFolderName(scheme: NumberingScheme, row: LayoutRow): string {
  return row.unnumbered ? row.base : formatNumbered(scheme, row.slot, row.base);
}

/** Closes the gaps in a scheme that counts one by one. */
export function renumberConsecutively(rows: readonly LayoutRow[], scheme: NumberingScheme): void {
  if (scheme.kind === 'none' || scheme.step !== 1) return;
  const numbered = rows.filter((row) => !row.unnumbered);
  for (const [slot, row] of numbered.entries()) row.slot = slot;
}

/** Adds a folder inside `row`, numbered after the others if they are; one that is there stays alone. */
export function addNumberedChild({ children }: Pick<LayoutRow, 'children'>, name: string): void {
  if (children.some((child) => stripNumber(child) === name)) return;
  let last = { number: -1, width: 0, sep: '' };
  for (const child of children) {
    const [, digits, sep] = NUMBERED_NAME.exec(child) ?? [];
    if (digits !== undefined && sep !== undefined && Number(digits) > last.number) {
      last = { number: Number(digits), width: digits.length, sep };
    }
  }
  const prefix =
    last.number < 0 ? '' : String(last.number + 1).padStart(last.width, '0') + last.sep;
  children.push(prefix + name);
}
