// A vault whose history cannot be trusted takes no change: says why, and leads the user out.

import './registry-banner.css';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { createElement } from '#base/ui/markup.ts';
import type { RegistryBlockCause, RegistryStatus } from '#vault/common/registry/refusals.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { JOURNAL_DIR } from '#vault/common/registry/write-event.ts';
import { ensureToastStack } from './stack.ts';

/** Follows the vault's state for as long as the page lives, or until `destroy`. */
export function createRegistryBlockedBanner(): { destroy(): void } {
  const registry = getOrvane()?.registry;
  // Without a registry on the bridge there is nothing to follow, but the caller still gets a
  // destroy it can call.
  if (!registry) return { destroy() {} };
  // At most one banner stands at a time; its cause is kept beside the element to tell a repeated
  // state from a new one.
  let shown: { cause: RegistryBlockCause; dom: HTMLElement } | undefined;
  /** Put off by the user: comes back for another cause, or when a note could not be saved. */
  let dismissed: RegistryBlockCause | undefined;

  const unsubscribe = [
    registry.onStatusChanged?.(apply),
    eventBus.on('registry:blocked', () => {
      // Must be forgotten before the refresh, or apply would hold back the cause that the user had
      // put off.
      dismissed = undefined;
      void refresh();
    }),
    eventBus.on('registry:reset', () => void refresh()),
  ];
  void refresh();

  return {
    destroy(): void {
      // An entry is undefined when the bridge offers no onStatusChanged, hence the optional call.
      for (const end of unsubscribe) end?.();
      hide();
    },
  };

  async function refresh(): Promise<void> {
    // A status that cannot be read leaves the banner as it is: a failure says neither that the
    // vault is blocked nor that it is fine.
    const status = await registry?.status?.().catch(() => undefined);
    if (status) apply(status);
  }

  function apply(status: RegistryStatus): void {
    if (status.state === 'blocked') {
      if (status.cause !== dismissed) show(status.cause);
      return;
    }
    // Once the vault is well, an earlier dismissal no longer counts, so the same cause shows again
    // if it returns.
    dismissed = undefined;
    hide();
  }

  function show(cause: RegistryBlockCause): void {
    // Repeated reports of one cause keep the element, and with it a reset button that is disabled
    // while its question is open.
    if (shown?.cause === cause) return;
    hide();
    const dom = createElement(bannerMarkup(cause));
    // Relies on the order in bannerMarkup: the button for later comes first, and the reset may be
    // missing.
    const [later, reset] = dom.querySelectorAll('button');
    later!.addEventListener('click', () => {
      dismissed = cause;
      hide();
    });
    reset?.addEventListener('click', async () => {
      reset.disabled = true;
      // After a success the button stays disabled; the banner itself goes when registry:reset
      // leads to a refresh that finds the vault ok.
      if (!(await confirmRegistryReset())) reset.disabled = false;
    });
    // Goes in front of the other notices, nearest the corner. It trims nothing, but takes one of
    // the three places that trimToastStack counts, and its data-persistent mark keeps it from
    // being trimmed.
    ensureToastStack().prepend(dom);
    shown = { cause, dom };
  }

  function hide(): void {
    shown?.dom.remove();
    shown = undefined;
  }
}

/** Puts the vault's local history aside once the user agrees; true when that was done. */
export async function confirmRegistryReset(): Promise<boolean> {
  // Taken off its object and called without it later, so the bridge function must not depend on
  // `this`.
  const reset = getOrvane()?.registry?.resetLocalHistory;
  if (!reset) return false;
  const agreed = await askToConfirm({
    title: translate('registry.reset.confirmTitle'),
    body: translate('registry.reset.confirmBody'),
    okLabel: translate('registry.reset.confirmOk'),
  });
  // A missing bridge function, a refusal and a failure all give false; only the failure is told to
  // the user, in the catch below.
  if (!agreed) return false;
  try {
    // Built only after the user has agreed, since it states that the action is confirmed. It names
    // the journal folder as the one approved path.
    const context = buildWriteContext('user', 'registry-reset', [JOURNAL_DIR], { confirmed: true });
    const { archived } = await reset(context);
    eventBus.emit('toast:success', {
      message: translate('registry.reset.done'),
      sub: translate('registry.reset.doneSub'),
    });
    // Sent only after the reset has succeeded. The banner listens to it and reads the status
    // again, so this function also works for callers that have no banner.
    eventBus.emit('registry:reset', { archived });
    return true;
  } catch (error) {
    const message = translate('registry.reset.failed', { error: ipcErrorMessage(error) });
    eventBus.emit('toast:error', { message });
    return false;
  }
}

const RESET_BUTTON =
  '<button type="button" class="btn-primary" data-i18n="registry.reset.action"></button>';

/**
 * The cause becomes part of a text key, so each new cause needs its own registry.blocked.cause
 * entry. For journal_elsewhere the reset is left out.
 */
function bannerMarkup(cause: RegistryBlockCause): string {
  return `
    <section class="registry-blocked" role="alert" data-cause="${cause}" data-persistent="1">
      <h2 data-i18n="registry.blocked.title"></h2>
      <p data-i18n="registry.blocked.cause.${cause}"></p>
      <p data-i18n="registry.blocked.body"></p>
      <div class="registry-blocked-actions">
        <button type="button" class="btn-secondary" data-i18n="registry.blocked.later"></button>
        ${cause === 'journal_elsewhere' ? '' : RESET_BUTTON}
      </div>
    </section>`;
}
