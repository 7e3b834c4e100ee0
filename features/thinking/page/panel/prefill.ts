// A text that waits for the next mental model that somebody talks with.

let waiting: string | null = null;

/** Takes the place of an earlier one. */
export function setCouncilPrefill(text: string): void {
  waiting = text;
}

/** Only once. */
export function takeCouncilPrefill(): string | null {
  const text = waiting || null;
  waiting = null;
  return text;
}
