// Every kind of card, in the order in which the picker offers them. Stored boards name them by id: a kind
// that is missing here takes its cards off the boards.

import './cards.css';
import { translate } from '#base/page/i18n.ts';
import type { ModuleId } from '#vault/common/universe-manifest.ts';
import { createActivity } from './activity.ts';
import { createAdditionsCard } from './additions.ts';
import { createAiCostsCard } from './business/ai-costs.ts';
import { createFinanceCard } from './business/finance.ts';
import { createGrowthCard } from './business/growth.ts';
import { createPrioritiesCard } from './business/priorities.ts';
import { createSignalsCard } from './business/signals.ts';
import { createCalendar } from './calendar.ts';
import { createChatsCard } from './chats.ts';
import { createClock } from './clock.ts';
import { createDomainsCard } from './domains.ts';
import { createFlashcardsCard } from './flashcards.ts';
import { createFolderCard } from './folder.ts';
import { createIntelligenceCard } from './intelligence.ts';
import type { WidgetDefinition } from './kit/definition.ts';
import { createLibraryCard } from './library.ts';
import { createMediaCard } from './media.ts';
import { createBridgeCard } from './modules/bridge-note.ts';
import { createDecisionsCard } from './modules/decisions.ts';
import { createFirmwareCard } from './modules/firmware.ts';
import { createListCard } from './modules/lists.ts';
import { createProjectsCard } from './modules/projects.ts';
import { createCoverageCard, createReadingCard } from './modules/reading.ts';
import { createWaitingDocumentsCard } from './modules/waiting-documents.ts';
import { createObjectivesCard } from './objectives.ts';
import { createDigestCard, createPagesCard } from './pages.ts';
import { createPinnedNote } from './pinned.ts';
import { createRitualCard } from './ritual.ts';
import { createRoutinesCard } from './routines.ts';
import { createTensionsCard } from './tensions.ts';
import { createWeather } from './weather.ts';

/** A new card says once what it is for: its category and colour, its columns and rows. */
function kind(
  id: string,
  [category, accent]: [WidgetDefinition['category'], WidgetDefinition['accent']],
  size: WidgetDefinition['size'],
  create: WidgetDefinition['create'],
  more: Partial<WidgetDefinition> = {},
): WidgetDefinition {
  const textKey = `dashgrid.w.${id}`;
  return { id, textKey, category, accent, size, create, ...more };
}

/** A module that a universe may begin with: its title is the one by which it was offered. */
function module(
  id: ModuleId,
  look: [WidgetDefinition['category'], WidgetDefinition['accent']],
  create: WidgetDefinition['create'],
  more: Partial<WidgetDefinition> = {},
): WidgetDefinition {
  return kind(id, look, [6, 6], create, {
    labelKey: `interview.module.${id}`,
    descKey: `dashmod.${id}.desc`,
    refreshOn: ['provenance:updated'],
    ...more,
  });
}

const WIDE = { size: [12, 6] } as const;

export const WIDGETS: readonly WidgetDefinition[] = [
  kind('resurface', ['rituel', 'amber'], [14, 8], createRitualCard, {
    hasHelp: true,
    refreshOn: ['resurface:closed'],
  }),
  kind('flashcards', ['rituel', 'gold'], [10, 4], createFlashcardsCard, {
    hasHelp: true,
    refreshOn: ['flashcards:session-ended'],
    everyMinute: true,
  }),
  kind('tensions', ['cognition', 'red'], [24, 6], createTensionsCard, {
    refreshOn: ['tensions:changed'],
  }),
  kind('objectives', ['rituel', 'amber'], [18, 7], createObjectivesCard, { hasHelp: true }),
  kind('intelligence', ['cognition', 'blue'], [10, 9], createIntelligenceCard),
  kind('chats', ['production', 'neutral'], [10, 6], createChatsCard),
  kind('digest', ['production', 'violet'], [12, 4], createDigestCard, {
    refreshOn: ['digest:ready'],
  }),
  kind('artefacts', ['production', 'violet'], [12, 6], createPagesCard),
  kind('process', ['production', 'neutral'], [12, 6], createRoutinesCard),
  kind('domains', ['production', 'blue'], [12, 4], createDomainsCard),
  kind('biblio', ['production', 'blue'], [12, 6], createLibraryCard, {
    refreshOn: ['biblio:refresh'],
  }),
  kind('ingests', ['production', 'violet'], [12, 6], createAdditionsCard, {
    refreshOn: ['biblio:refresh'],
  }),
  kind('clock', ['production', 'neutral'], [8, 6], createClock, {
    everyMinute: true,
    config: [
      {
        key: 'style',
        kind: 'choice',
        labelKey: 'dashcfg.clock.style',
        fallback: 'digital',
        options: [
          { value: 'digital', labelKey: 'dashcfg.clock.digital' },
          { value: 'analog', labelKey: 'dashcfg.clock.analog' },
        ],
      },
    ],
  }),
  kind('calendar', ['production', 'neutral'], [8, 10], createCalendar),
  kind('image', ['production', 'neutral'], [8, 8], createMediaCard('image'), {
    multiple: true,
    fullBleed: true,
    config: [{ key: 'path', kind: 'media', labelKey: 'dashcfg.image.file', accept: 'image/*' }],
  }),
  kind('video', ['production', 'neutral'], [10, 8], createMediaCard('video'), {
    multiple: true,
    fullBleed: true,
    config: [{ key: 'path', kind: 'media', labelKey: 'dashcfg.video.file', accept: 'video/*' }],
  }),
  kind('pinned', ['production', 'violet'], [10, 8], createPinnedNote, {
    multiple: true,
    refreshOn: ['note:title-changed'],
    config: [{ key: 'path', kind: 'note', labelKey: 'dashcfg.pinned.note' }],
  }),
  kind('weather', ['production', 'blue'], [8, 4], createWeather, {
    confirmOnAdd: {
      titleKey: 'dashgrid.w.weather.consent',
      bodyKey: 'dashgrid.w.weather.consentBody',
    },
    config: [
      {
        key: 'place',
        kind: 'text',
        labelKey: 'dashcfg.weather.place',
        placeholderKey: 'dashcfg.weather.place.ph',
      },
    ],
  }),
  kind('activity', ['cognition', 'amber'], [14, 6], createActivity, {
    refreshOn: ['graph:changed', 'graph:notes-changed'],
  }),
  kind('folder-card', ['production', 'blue'], [8, 9], createFolderCard, {
    textKey: 'dashgrid.w.folder',
    multiple: true,
    fullBleed: true,
    config: [
      { key: 'folder', kind: 'folder', labelKey: 'dashcfg.folder.folder' },
      { key: 'image', kind: 'media', labelKey: 'dashcfg.folder.image', accept: 'image/*' },
      {
        key: 'title',
        kind: 'text',
        labelKey: 'dashcfg.folder.title',
        placeholderKey: 'dashcfg.folder.title.ph',
      },
      {
        key: 'subtitle',
        kind: 'text',
        labelKey: 'dashcfg.folder.subtitle',
        placeholderKey: 'dashcfg.folder.subtitle.ph',
      },
    ],
  }),
  kind('biz-finance', ['pilotage', 'emerald'], [10, 7], createFinanceCard, {
    textKey: 'dashgrid.w.bizFinance',
    hasHelp: true,
    refreshOn: ['metrics:updated'],
  }),
  kind('biz-ai-costs', ['pilotage', 'emerald'], [8, 6], createAiCostsCard, {
    textKey: 'dashgrid.w.bizAiCosts',
    hasHelp: true,
    refreshOn: ['metrics:updated'],
  }),
  kind('biz-growth', ['pilotage', 'emerald'], [10, 6], createGrowthCard, {
    textKey: 'dashgrid.w.bizGrowth',
    hasHelp: true,
    refreshOn: ['metrics:updated'],
  }),
  kind('ceo-cap', ['pilotage', 'emerald'], [12, 8], createPrioritiesCard, {
    textKey: 'dashgrid.w.ceoCap',
    hasHelp: true,
  }),
  kind('biz-intelligence', ['pilotage', 'emerald'], [12, 8], createSignalsCard, {
    textKey: 'dashgrid.w.bizIntelligence',
    hasHelp: true,
    refreshOn: ['metrics:updated'],
  }),
  module('decisions', ['cognition', 'emerald'], createDecisionsCard, WIDE),
  module('firmware', ['cognition', 'blue'], createFirmwareCard),
  module('projects', ['production', 'violet'], createProjectsCard, WIDE),
  module('coverage', ['production', 'violet'], createCoverageCard, WIDE),
  module('reading', ['production', 'blue'], createReadingCard, WIDE),
  module('graph', ['cognition', 'blue'], createBridgeCard),
  module('atomq', ['production', 'violet'], createWaitingDocumentsCard),
  module('questions', ['cognition', 'blue'], createListCard('questions')),
  module('theses', ['cognition', 'red'], createListCard('theses')),
  module('ideas', ['production', 'amber'], createListCard('ideas')),
  module('drafts', ['production', 'violet'], createListCard('drafts')),
  module('journal', ['rituel', 'amber'], createListCard('journal')),
  module('capture', ['rituel', 'neutral'], createListCard('capture')),
];

/** For the id of a kind, or of a card. */
export function findWidget(id: string): WidgetDefinition | undefined {
  const base = baseWidgetId(id);
  return WIDGETS.find((widget) => widget.id === base);
}

/** The first card of a kind has its id, the next ones `#2`, `#3` … behind it. */
export function baseWidgetId(id: string): string {
  return id.split('#', 1)[0]!;
}

export function widgetInstanceNumber(id: string): number {
  const number = Number(id.slice(baseWidgetId(id).length + 1));
  return Number.isInteger(number) && number >= 2 ? number : 1;
}

/** The first one that no card on the board has. */
export function nextInstanceId(kindId: string, taken: readonly string[]): string {
  for (let number = 1; ; number++) {
    const id = number === 1 ? kindId : `${kindId}#${number}`;
    if (!taken.includes(id)) return id;
  }
}

export function widgetLabel({ labelKey, textKey }: WidgetDefinition): string {
  return translate(labelKey ?? `${textKey}.label`);
}

export function widgetDescription({ descKey, textKey }: WidgetDefinition): string {
  return translate(descKey ?? `${textKey}.desc`);
}

/** The title of a card. */
export function widgetDisplayLabel(id: string): string {
  const widget = findWidget(id);
  if (!widget) return id;
  const number = widgetInstanceNumber(id);
  return number > 1 ? `${widgetLabel(widget)} ${number}` : widgetLabel(widget);
}
