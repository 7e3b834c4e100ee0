// Something that Kivo wanted to do and may not, and the button that allows it.

import type { BlockedAction } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';

export function createPermissionItem(onAllowed: () => void) {
  const dom = createElement(`
    <div class="proc-item proc-auth ui-proposed" hidden>
      <p class="proc-auth-hint"></p>
      <div class="proc-actions">
        <button type="button" class="proc-auth-btn btn-secondary btn-sm"></button>
      </div>
    </div>`);
  const hint = dom.querySelector<HTMLElement>('.proc-auth-hint')!;
  const button = dom.querySelector('button')!;
  let blocked: BlockedAction | undefined;

  button.addEventListener('click', () => {
    if (!blocked) return;
    const allowed = blocked;
    blocked = undefined;
    eventBus.emit('process:authorized', allowed);
    onAllowed();
  });

  return {
    dom,
    ask(action: BlockedAction): void {
      blocked = action;
    },
    /** What cannot be allowed any more was read. */
    leave(): void {
      if (blocked?.kind === 'write') blocked = undefined;
    },
    /** False when nothing waits. */
    update(): boolean {
      dom.hidden = blocked === undefined;
      if (!blocked) return false;
      const { kind, reason, suggestion } = blocked;
      hint.hidden = !reason && !suggestion;
      hint.textContent = translate('process.auth.hint', { reason, suggestion });
      button.hidden = kind === 'write'; // what was under way went on without it
      button.textContent = translate(`process.auth.${kind === 'write' ? 'write' : 'web'}`);
      return true;
    },
  };
}
