// The button that opens and closes the docked chat, and shows at any time what Kivo is doing.

import './orb.css';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { createElement } from '#base/ui/markup.ts';
import { activityLabel } from '#features/models/page/activity/indicator.ts';
import type { ActivityState } from '#features/models/page/activity/state.ts';
import { appActivity } from '#features/models/page/activity/store.ts';

export interface OrbOptions {
  toggle(): void;
  /** The chat's element, once there is one. */
  watch(): HTMLElement | null;
  /** As this computer's users write it. */
  shortcut?: string;
}

export function createKivoOrb({ toggle, watch, shortcut }: OrbOptions) {
  const el = createElement<HTMLButtonElement>(`
    <button type="button" id="kivo-orb" class="kivo-orb" aria-haspopup="dialog" aria-expanded="false">
      <span class="kivo-orb-halo" aria-hidden="true"></span>
    </button>`);
  el.append(createBrandMark({ className: 'kivo-orb-mark', partPrefix: 'ko' }));
  el.addEventListener('click', toggle);
  document.body.append(el);

  function show(state: ActivityState): void {
    const label = activityLabel(state);
    el.dataset.phase = state.phase;
    el.title = shortcut ? `${label} · ${shortcut}` : label;
    el.ariaLabel = `${translate('kivoOrb.label')} · ${label}`;
  }

  function sync(): void {
    const panel = watch();
    const isOn = panel?.classList.contains('on') === true && panel.dataset.mode === 'dock';
    el.classList.toggle('kivo-orb-on', isOn);
    el.ariaExpanded = String(isOn);
  }

  const observer = new MutationObserver(sync);
  const panel = watch();
  if (panel) observer.observe(panel, { attributeFilter: ['class', 'data-mode'] });
  const subscriptions = [
    appActivity.subscribe(show),
    registerRelocalizer(() => show(appActivity.get())),
  ];
  sync();

  return {
    el,
    sync,
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
      observer.disconnect();
      el.remove();
    },
  };
}
