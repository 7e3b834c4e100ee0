// What a file of the assistant's memory, or a page, gives where a text or a number is expected.

/** A time or a number of things; 0 for anything else. */
export function countOf(value: unknown): number {
  return Number.isFinite(value) && (value as number) >= 0 ? (value as number) : 0;
}

/** From 0 to 1. */
export function confidenceOf(value: unknown): number {
  return Math.min(1, countOf(value));
}

export function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : [];
}
