// How a drawing is refused: with the first reason found, as a stable code that is no text for people.

export type SanitizeResult = { ok: true; svg: string } | { ok: false; reason: string };

class Refusal extends Error {}

export function refuse(reason: string): never {
  throw new Refusal(reason);
}

export function orRefusal(makeSvg: () => string): SanitizeResult {
  try {
    return { ok: true, svg: makeSvg() };
  } catch (error) {
    if (error instanceof Refusal) return { ok: false, reason: error.message };
    throw error;
  }
}
