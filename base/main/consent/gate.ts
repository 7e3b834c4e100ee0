// Asks one question at a time, and stops asking for a while when the answer keeps being no.

import type { Language } from '#contract/texts/languages.ts';
import type { MessageBox } from '#shell/types.ts';
import { buildConsentDialog, CONFIRM_BUTTON, type ConsentRequest } from './dialog.ts';

/** Three refusals of one kind within two minutes silence that kind for one minute. */
const CONSENT_FATIGUE = { declines: 3, windowMs: 120_000, cooldownMs: 60_000 } as const;

export interface ConsentGateOptions {
  /** Answers the index of the clicked button. */
  show(box: MessageBox): Promise<number>;
  language(): Language;
  now?(): number;
}

/** The gate answers true only for a click on the button that agrees; it never rejects. */
export function createConsentGate({ show, language, now = Date.now }: ConsentGateOptions) {
  const history = new Map<string, { declines: readonly number[]; silentUntil: number }>();
  let open = false;

  return async function ask(request: ConsentRequest): Promise<boolean> {
    if (open) return false;
    const { kind } = request;
    if (now() < (history.get(kind)?.silentUntil ?? 0)) {
      console.warn(`[consent] « ${kind} » refusée sans boîte : trop de refus récents`);
      return false;
    }
    open = true;
    try {
      if ((await show(buildConsentDialog(request, language()))) === CONFIRM_BUTTON) {
        history.delete(kind);
        return true;
      }
    } catch (error) {
      console.warn('[consent] boîte native impossible — refus:', (error as Error).message);
      return false;
    } finally {
      open = false;
    }
    history.set(kind, afterDecline(history.get(kind)?.declines ?? [], now()));
    return false;
  };
}

function afterDecline(earlier: readonly number[], at: number) {
  const { declines: most, windowMs, cooldownMs } = CONSENT_FATIGUE;
  const declines = [...earlier.filter((time) => at - time < windowMs), at];
  return declines.length >= most
    ? { declines: [], silentUntil: at + cooldownMs }
    : { declines, silentUntil: 0 };
}
