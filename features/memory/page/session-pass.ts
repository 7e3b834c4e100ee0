// Whether it is worth looking back over the conversations that have ended.

const MIN_GAP_MS = 20 * 60 * 60 * 1000;
const MIN_USER_CHARS = 400;
const MIN_USER_MESSAGES = 3;

export interface EndedSessions {
  /** Milliseconds since the epoch, as is the next. */
  now: number;
  lastSessionPassAt: number;
  endedSessions: number;
  /** What the user wrote in them. */
  userChars: number;
  userMessages: number;
  /** They tell of a decision. */
  decisionLanguage: boolean;
}

export type SessionPassVerdict =
  { run: true } | { run: false; blockedBy: 'gap' | 'noSession' | 'substance' | 'noDecision' };

export function shouldRunSessionMemoryPass(ended: EndedSessions): SessionPassVerdict {
  const blocked = (blockedBy: (SessionPassVerdict & { run: false })['blockedBy']) => ({
    run: false as const,
    blockedBy,
  });
  if (ended.now - ended.lastSessionPassAt < MIN_GAP_MS) return blocked('gap');
  if (ended.endedSessions < 1) return blocked('noSession');
  if (ended.userChars < MIN_USER_CHARS || ended.userMessages < MIN_USER_MESSAGES) {
    return blocked('substance');
  }
  return ended.decisionLanguage ? { run: true } : blocked('noDecision');
}
