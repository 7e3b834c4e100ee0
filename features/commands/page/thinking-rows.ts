// The thinking tools as rows of the command bar.

import { iconOrGlyph } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { DECISION_AIDS, type DecisionAid } from '#features/thinking/common/aids.ts';
import type { Firmware } from '#features/thinking/common/models.ts';
import { PARTNERS, type ThinkingPartner } from '#features/thinking/common/partners.ts';
import {
  firmwareText,
  listAllFirmwares,
  localisedDecisionAid,
  partnerText,
} from '#features/thinking/page/catalogue.ts';
import type { CommandProvider } from './providers.ts';

interface Activated<Tool> {
  onActivate(tool: Tool): unknown;
}

const TOLD_SITUATIONS = 2;
const MODELS_GROUP = 'Firmware · Modèles';

export function firmwareProvider({
  onActivate,
  openCouncil,
}: Activated<Firmware> & { openCouncil(): unknown }): CommandProvider {
  return {
    id: 'firmware',
    list: () => [
      {
        id: 'firmware:council',
        title: translate('firmware.council.submit'),
        subtitle: translate('firmware.council.entrySub'),
        category: MODELS_GROUP,
        icon: iconOrGlyph('compass'),
        keywords: 'conseil council consejo',
        run: openCouncil,
      },
      ...listAllFirmwares().map((model) => {
        const { id, name, oneLiner, icon, isCustom, keywords = '', category, source, when } = model;
        return {
          id: `firmware:${id}`,
          title: firmwareText(id, 'title', name),
          subtitle: firmwareText(id, 'desc', oneLiner),
          category: isCustom ? 'Firmware · Personnels' : MODELS_GROUP,
          icon: iconOrGlyph(icon),
          keywords: [keywords, category, source, ...when.slice(0, TOLD_SITUATIONS)].join(' '),
          run: () => onActivate(model),
        };
      }),
    ],
  };
}

export function partnerCommandProvider({
  onActivate,
}: Activated<ThinkingPartner>): CommandProvider {
  return {
    id: 'partner',
    list: () =>
      PARTNERS.map((partner: ThinkingPartner) => {
        const { id, name, description, icon, keywords, shortcut, when } = partner;
        return {
          id: `partner:${id}`,
          title: partnerText(id, 'name', name),
          subtitle: partnerText(id, 'desc', description),
          category: 'Partenaire · IA',
          icon: iconOrGlyph(icon),
          keywords: [
            'partner compañero',
            keywords,
            shortcut,
            ...when.slice(0, TOLD_SITUATIONS),
          ].join(' '),
          run: () => onActivate(partner),
        };
      }),
  };
}

export function decisionAidProvider({ onActivate }: Activated<DecisionAid>): CommandProvider {
  return {
    id: 'decision',
    list: () =>
      DECISION_AIDS.map((known) => {
        const aid = localisedDecisionAid(known);
        const { id, name, description, icon, keywords, firmwareLink = '', when } = aid;
        return {
          id: `decision:${id}`,
          title: name,
          subtitle: description,
          category: 'Décision · Outils',
          icon: iconOrGlyph(icon),
          keywords: [keywords, firmwareLink, ...when.slice(0, TOLD_SITUATIONS)].join(' '),
          run: () => onActivate(aid),
        };
      }),
  };
}
