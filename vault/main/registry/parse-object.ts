// JSON that should hold an object: a list counts as one, which then lacks every field.

/** Undefined for a text that is torn or holds a plain value. */
export function parseObject(text: string): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' && value !== null ? { ...value } : undefined;
  } catch {
    return undefined;
  }
}
