// Asks a model for short statements, one a line, each behind a dash.

import { completeInBackground } from '#features/models/page/complete.ts';

export interface LinesPrompt {
  system: string;
  user: string;
}

/** Rejects when nobody answers. */
export type Complete = (prompt: LinesPrompt) => Promise<string>;

/** Null when the model could not be asked, or had nothing to say. */
export async function askForLines(
  prompt: LinesPrompt,
  complete: Complete = completeInBackground,
): Promise<string[] | null> {
  return parseDashLines(await complete(prompt).catch(() => ''));
}

/** Whatever else stands in the answer is left out. */
export function parseDashLines(text: string): string[] | null {
  const lines = text.split(/\r?\n/).map((line) => line.trim());
  const stated = new Set(lines.filter((line) => /^- \S/.test(line)));
  return stated.size > 0 ? [...stated] : null;
}
