import { isRecord, type UnknownRecord } from './records.ts';

/** Undefined for what is no JSON. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

/** Undefined for what is no JSON, and for JSON that is no record. */
export function parseRecord(text: string | null | undefined): UnknownRecord | undefined {
  const value = parseJson(text);
  return isRecord(value) ? value : undefined;
}
