// What a kind of card says of itself, and what the board does with a card.

import type { BusTopic } from '#base/page/bus-topics.ts';
import type { HubOptions } from '../../options.ts';

/** In the order of the picker. */
export const WIDGET_CATEGORIES = ['rituel', 'cognition', 'production', 'pilotage'] as const;

export const WIDGET_ACCENTS = {
  amber: '232, 163, 61',
  red: '192, 57, 43',
  gold: '212, 175, 55',
  blue: '92, 141, 200',
  violet: '150, 122, 214',
  neutral: '141, 141, 153',
  emerald: '79, 140, 110',
} as const;

export interface WidgetDefinition {
  /** Also that of the first card of this kind on a board. */
  id: string;
  /** Stem of its texts: `.label`, `.desc` and, for a button that explains it, `.help`. */
  textKey: string;
  hasHelp?: true;
  /** Where label and description have no stem in common. */
  labelKey?: string;
  descKey?: string;
  category: (typeof WIDGET_CATEGORIES)[number];
  accent: keyof typeof WIDGET_ACCENTS;
  /** Columns and rows of a new card. */
  size: readonly [w: number, h: number];
  /** Besides `widget:refresh`, on which every card is read again. */
  refreshOn?: readonly BusTopic[];
  /** Tells the time, or what it is time for. */
  everyMinute?: true;
  /** A board may hold several. */
  multiple?: true;
  /** Fills its card from edge to edge. */
  fullBleed?: true;
  /** Shown before the card is added by a second click. */
  confirmOnAdd?: { titleKey: string; bodyKey: string };
  config?: readonly WidgetConfigField[];
  create(host: HubOptions, cardId: string): DashboardWidget;
}

export interface WidgetConfigField {
  /** Under it the value stands in the card's configuration. */
  key: string;
  kind: 'choice' | 'text' | 'note' | 'folder' | 'media';
  labelKey: string;
  /** In place of a value that is missing or empty. */
  fallback?: string;
  options?: readonly { value: string; labelKey: string }[];
  placeholderKey?: string;
  accept?: 'image/*' | 'video/*';
}

/** A card on a board. */
export interface DashboardWidget {
  /** Shows in `body` what was known last, or that something is on its way. */
  render(body: HTMLElement): void;
  /** Reads what there is now, and shows it. Never rejects. */
  refresh(): Promise<void>;
  destroy(): void;
}
