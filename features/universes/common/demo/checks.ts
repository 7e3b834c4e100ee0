// Small checks of the demo's content. A refusal means that its author made a mistake, and says where.

import { isRecord, type UnknownRecord } from '#base/common/records.ts';

export class DemoContentError extends Error {
  override name = 'DemoContentError';

  constructor(detail: string) {
    super(`demo-content: ${detail}`);
  }
}

export function refuse(detail: string): never {
  throw new DemoContentError(detail);
}

/** A record with these keys and no others. */
export function exactRecord(value: unknown, where: string, keys: readonly string[]): UnknownRecord {
  if (!isRecord(value)) refuse(`${where}: object`);
  const [found, expected] = [Object.keys(value), keys].map((names) =>
    JSON.stringify([...names].sort()),
  );
  if (found !== expected) refuse(`${where}: keys ${found} ≠ ${expected}`);
  return value;
}

export function textOf(value: unknown, where: string, longest = 2000): string {
  if (typeof value !== 'string' || value.trim() === '' || value.length > longest) {
    refuse(`${where}: non-empty string`);
  }
  return value;
}

export function integerOf(value: unknown, where: string, min: number, max: number): number {
  if (!Number.isInteger(value) || (value as number) < min || (value as number) > max) {
    refuse(`${where}: integer in [${min}, ${max}]`);
  }
  return value as number;
}
