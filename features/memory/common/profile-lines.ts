// A profile text is a list of facts, one a line: when two lines say the same, and how lines are
// added, taken away and refused.

/** So many refused lines are remembered of the profile, a domain and a card. */
export const REJECTED_MAX_ENTRIES = 40;
export const DOMAIN_REJECTED_MAX = 20;
export const CARD_REJECTED_MAX = 20;

/** Two lines with the same form are the same fact. */
export function normalizeIdentityLine(line: string): string {
  return line
    .replace(/^\s*-\s+/, '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .replace(/[\s.!?…;:,]+$/, '')
    .trim();
}

/** The refused lines with new ones; the oldest are forgotten first. */
export const pushRejected = rejectionsUpTo(REJECTED_MAX_ENTRIES);
export const pushDomainRejected = rejectionsUpTo(DOMAIN_REJECTED_MAX);
export const pushCardRejected = rejectionsUpTo(CARD_REJECTED_MAX);

function rejectionsUpTo(most: number) {
  return (rejected: readonly string[], lines: readonly string[]): string[] => {
    const added = new Set(lines.map(normalizeIdentityLine));
    for (const known of ['', ...rejected]) added.delete(known);
    return [...rejected, ...added].slice(-most);
  };
}

function profileLines(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '')
    .map(withHyphen);
}

function joinProfileLines(lines: readonly string[]): string {
  return lines.join('\n');
}

/** What `candidates` and `removals` would change in `text`. */
export function diffProfileLines(
  text: string,
  candidates: readonly string[],
  removals: readonly string[] = [],
): { kept: string[]; added: string[]; removed: string[] } {
  const lines = profileLines(text);
  const current = new Map(lines.map((line) => [normalizeIdentityLine(line), line]));
  const proposed = new Map<string, string>();
  for (const line of candidates) {
    const key = normalizeIdentityLine(line);
    if (key !== '' && !proposed.has(key)) proposed.set(key, line);
  }
  const removed = new Set(removals.map(normalizeIdentityLine));
  return {
    kept: [...current].filter(([key]) => proposed.has(key)).map(([, line]) => line),
    added: [...proposed].filter(([key]) => !current.has(key)).map(([, line]) => line),
    removed: lines.filter((line) => removed.has(normalizeIdentityLine(line))),
  };
}

export function dropRejectedLines(
  candidates: readonly string[],
  rejected: readonly string[],
): string[] {
  const refused = new Set(rejected.map(normalizeIdentityLine));
  return candidates.filter((line) => !refused.has(normalizeIdentityLine(line)));
}

/** The text after the user accepted `additions` and confirmed `removals`. */
export function applyProfileLineChanges(
  text: string,
  additions: readonly string[],
  removals: readonly string[] = [],
): string {
  const removed = new Set(removals.map(normalizeIdentityLine));
  const lines = profileLines(text).filter((line) => !removed.has(normalizeIdentityLine(line)));
  const present = new Set(lines.map(normalizeIdentityLine));
  for (const addition of additions) {
    const key = normalizeIdentityLine(addition);
    if (key === '' || present.has(key)) continue;
    present.add(key);
    lines.push(withHyphen(addition.trim()));
  }
  return joinProfileLines(lines);
}

function withHyphen(line: string): string {
  return line.startsWith('- ') ? line : `- ${line}`;
}
