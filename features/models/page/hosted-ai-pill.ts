// A small sign that questions may leave for the hosted AI; it pulses when one does.

import { tellPage } from '#base/page/page-events.ts';
import './hosted-ai-pill.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';

export function installHostedAiPill(): void {
  const { hostedAi, settings } = getOrvane() ?? {};
  if (!hostedAi?.getState) return;
  const pill = createHostedConsentPill({ openPrivacy: () => openSettingsAt('privacy') });
  const refresh = async () => {
    try {
      pill.setActive((await getOrvane()?.hostedAi?.getState?.())?.active === true);
    } catch {
      pill.setActive(false);
    }
  };
  hostedAi.onChanged?.(({ active }) => pill.setActive(active));
  hostedAi.onUsed?.(() => {
    void refresh();
    pill.pulse();
  });
  settings?.onChanged?.(() => void refresh()); // a key of one's own ends it
  void refresh();
}

function createHostedConsentPill({ openPrivacy }: { openPrivacy(): void }) {
  const dom = document.createElement('button');
  dom.type = 'button';
  dom.className = 'hc-pill';
  dom.hidden = true;
  dom.ariaLive = 'polite';
  const label = () => {
    dom.title = translate('hostedConsent.indicatorTip');
    const text = escapeHtml(translate('hostedConsent.indicator'));
    dom.innerHTML = `<span class="hc-pill-dot" aria-hidden="true"></span><span>${text}</span>`;
  };
  label();
  registerRelocalizer(label);
  dom.addEventListener('click', openPrivacy);
  document.body.append(dom);
  return {
    setActive(isActive: boolean): void {
      dom.hidden = !isActive;
    },
    pulse(): void {
      if (dom.hidden) return;
      dom.classList.remove('is-pulse');
      void dom.offsetWidth; // starts the animation anew
      dom.classList.add('is-pulse');
    },
  };
}

/** The settings panel answers. */
function openSettingsAt(anchor: string): void {
  tellPage('orvane:settings-open', { anchor });
}
