// Tells that a new version is ready, or why none can be installed.

import { messageOf } from '#base/common/message-of.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ToastStack } from '#base/ui/toasts.ts';
import { showActionToast } from './action-toast.ts';

/**
 * Codes that have words of their own. The keys are typed as unknown so that null, undefined or any
 * other text can be looked up without a check first.
 */
const REASONS = new Map<unknown, string>([
  ['not-in-applications', 'update.blocked.notInApplications'],
  ['shipit-not-spawned', 'update.blocked.shipitNotSpawned'],
  ['never-started', 'update.blocked.neverStarted'],
  ['no-effect', 'update.blocked.noEffect'],
]);

export function updateBlockedText(reason?: string | null): string {
  // Comes before the table, whose text for no-effect is thus used on macOS only. A code that is
  // not in the table gets the general text of the platform: 'disk full' gives
  // update.blocked.generic on macOS and update.blocked.unknown elsewhere.
  if (reason === 'no-effect' && !isMac()) return translate('update.blocked.stillRunning');
  const unknown = isMac() ? 'update.blocked.generic' : 'update.blocked.unknown';
  return translate(REASONS.get(reason) ?? unknown);
}

/** What went wrong in the background: a code that has words, or words already. */
export function updateFaultText(error: string): string {
  const key = `update.fault.${error}`;
  const words = translate(key);
  // Counts on translate giving back the key when it has no words for it. 'disk full' has none, so
  // the error itself is shown.
  return words === key ? error : words;
}

/** Once for the page's life. */
export function installUpdateToasts(toasts: ToastStack): void {
  const app = getOrvane()?.app;
  let isTold = false;
  app?.onUpdateReady?.((update) => {
    // The first version reported is the only one offered; later reports are dropped even if the
    // user has closed the notice.
    if (isTold) return;
    isTold = true;
    showActionToast({
      variant: 'update',
      icon: '↻',
      title: translate('update.title', { version: update?.version ?? '' }).trim(),
      meta: translate('update.toastMeta'),
      actionLabel: translate('update.restart'),
      closeLabel: translate('update.later'),
      onAction: async () => {
        const reason = await refusal();
        // Compared with null strictly, because undefined means a failure without a known reason,
        // and that one has to be told as well.
        if (reason !== null) tellFailure(reason);
      },
    });
  });
  // Used by onAction above its declaration, which works because a click can only come once this
  // function has run to its end.
  const tellFailure = (reason?: string) => {
    // Codes from the table get their fixed text, and so does a missing reason; anything else goes
    // through updateFaultText, which can show the raw message.
    const isKnown = reason === undefined || REASONS.has(reason);
    const sub = isKnown ? updateBlockedText(reason) : updateFaultText(reason);
    toasts.error(translate('update.installFailed'), { sub, duration: 0, persistent: true });
  };
  app?.onUpdateFailed?.(({ error }) => tellFailure(error));
  app?.onUpdateBlocked?.((block) => {
    // For this reason the title tells of the former version instead of a blocked update; the text
    // below it comes from the same table either way.
    const isBack = block?.reason === 'never-started';
    toasts.warn(translate(isBack ? 'update.formerVersion' : 'update.blockedTitle'), {
      sub: updateBlockedText(block?.reason),
      key: 'update-blocked',
      duration: 0,
      persistent: true,
      closeLabel: translate('update.blockedDismiss'),
    });
  });
}

/** Why the application does not restart; null when it does, undefined when nobody knows. */
async function refusal(): Promise<string | null | undefined> {
  try {
    const answer = await getOrvane()?.app?.installUpdate?.();
    // The null of an accepted restart must not be mixed up with the null fields of a refusal, so
    // `?? undefined` turns those into undefined. blocked wins over error: 'not-in-applications'
    // with any error gives 'not-in-applications'.
    return answer?.ok ? null : (answer?.blocked ?? answer?.error ?? undefined);
  } catch (error) {
    // A rejected call becomes a reason like any other, so onAction never sees refusal reject.
    return messageOf(error);
  }
}

function isMac(): boolean {
  return getOrvane()?.app?.platform === 'darwin';
}
