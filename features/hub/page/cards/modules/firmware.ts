// The mental model that was left longest, and the others.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { isNumber, recordOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { BUILTIN_FIRMWARES, CANONICAL_FIRMWARE_IDS } from '#features/thinking/common/models.ts';
import { firmwareText } from '#features/thinking/page/catalogue.ts';
import { createWidget } from '../kit/create-widget.ts';
import { moduleFrame } from './frame.ts';

const DAY_MS = 86_400_000;

const MODELS = CANONICAL_FIRMWARE_IDS.map(
  (id) => BUILTIN_FIRMWARES.find((model) => model.id === id)!,
);

export const createFirmwareCard = createWidget({
  read() {
    const used = recordOf(readStoredJson<unknown>('FIRMWARE_LAST_USED', {}));
    const lastUse = (id: string) => (isNumber(used[id]) && used[id] > 0 ? used[id] : 0);
    const [lead] = MODELS.toSorted((a, b) => lastUse(a.id) - lastUse(b.id));
    const at = lastUse(lead!.id);
    const days = at > 0 ? Math.max(0, Math.floor((Date.now() - at) / DAY_MS)) : null;
    return { lead: lead!.id, days };
  },
  draw({ lead, days }) {
    const model = MODELS.find(({ id }) => id === lead)!;
    const since = days === null ? 'never' : days === 0 ? 'today' : 'since';
    const chips = MODELS.filter(({ id }) => id !== lead).map(({ id, name, icon }) => {
      const title = escapeHtml(firmwareText(id, 'title', name));
      return `<button type="button" class="ctl-chip" data-act="model:${id}" title="${title}">${iconHtml(icon as UiIcon)}${escapeHtml(translate(`dashmod.firmware.short.${id}`))}</button>`;
    });
    return moduleFrame(
      'firmware',
      `<button type="button" class="dash-m-lead" data-act="model:${lead}">
        ${iconHtml(model.icon as UiIcon)}
        <small>${escapeHtml(translate(`dashmod.firmware.${since}`, { n: days ?? 0 }))}</small>
        <b>${escapeHtml(firmwareText(lead, 'title', model.name))}</b>
        <span>${escapeHtml(firmwareText(lead, 'desc', model.oneLiner))}</span>
        <span class="dash-m-go">${escapeHtml(translate('dashmod.firmware.apply'))} →</span>
      </button>
      <div class="dash-w-chips" role="group" aria-label="${escapeHtml(translate('interview.module.firmware'))}">${chips.join('')}</div>`,
    );
  },
  act: (action, _data, { host }) => host.openFirmware?.(action.slice('model:'.length)),
});
