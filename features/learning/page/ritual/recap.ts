// The end of a ritual: what was done, and what it is worth.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import type { ResurfaceCard } from '../../common/resurface/ritual-cards.ts';
import { resurfaceBonus } from '../../common/resurface/ritual-deck.ts';
import {
  addCognitiveXp,
  addResurfaceBonusXp,
  readCognitiveXp,
  writeCognitiveXp,
} from '../cognitive-xp.ts';
import type { RitualStats } from './saved.ts';

export function awardRitual(
  stats: RitualStats,
  elapsedS: number,
  daysSinceLastResurface: number,
): void {
  const { tensionsResolved, cardsMemorized, notesRediscovered, modelsApplied } = stats;
  const { connectionsAccepted, semanticDiscoveries } = stats;
  let state = addCognitiveXp(readCognitiveXp(), 'COMPLETE_RESURFACE', {
    elapsedS,
    tensionsResolved,
    cardsMemorized,
    notesRediscovered,
    modelsApplied,
    daysSinceLastResurface,
  });
  const add = (count: number, ...event: [Parameters<typeof addCognitiveXp>[1], object?]) => {
    for (let at = 0; at < count; at++) {
      state = addCognitiveXp(state, event[0], event[1] as Record<string, unknown>);
    }
  };
  add(tensionsResolved, 'RESOLVE_TENSION');
  add(cardsMemorized, 'MEMORIZE_CARD');
  add(connectionsAccepted, 'CONNECT_NOTES');
  add(semanticDiscoveries, 'DISCOVER_CONNECTION', { source: 'semantic-index' });
  const sessionBase =
    50 +
    20 * tensionsResolved +
    5 * cardsMemorized +
    10 * connectionsAccepted +
    15 * semanticDiscoveries;
  const { bonusXp, multiplier } = resurfaceBonus(elapsedS, daysSinceLastResurface);
  state = addResurfaceBonusXp(state, (multiplier - 1) * sessionBase, {
    kind: 'reintegration',
    multiplier,
    daysSinceLastResurface,
    sessionBase,
  });
  writeCognitiveXp(addResurfaceBonusXp(state, bonusXp, { kind: 'fast', elapsedS }));
}

/** What was done comes first. */
export function recapHtml(
  stats: RitualStats,
  cards: readonly ResurfaceCard[],
  elapsed: number,
): string {
  const say = (key: string, values: Record<string, number> = {}) =>
    escapeHtml(translate(`resurface.${key}`, values));
  const counted = (
    ['notesRediscovered', 'tensionsResolved', 'cardsMemorized', 'connectionsAccepted'] as const
  ).map((name) => [stats[name], `recap.${name}`] as const);
  const hasLens = cards.some(({ kind, empty }) => kind === 'model-lens' && !empty);
  const rows = [
    ...counted,
    ...(hasLens ? [[stats.modelsApplied, 'modelLens.recap'] as const] : []),
    ...(stats.semanticDiscoveries > 0
      ? [[stats.semanticDiscoveries, 'recap.semantic'] as const]
      : []),
  ].toSorted(([a], [b]) => Number(b > 0) - Number(a > 0));
  const items = rows.map(([n, key]) => {
    const label = escapeHtml(translatePlural(`resurface.${key}`, n));
    return `<li${n === 0 ? ' class="nil"' : ''}><b>${n}</b><span>${label}</span></li>`;
  });
  return `<div class="dr-recap"><h3 class="dr-card-title">${say('recap.title', { elapsed })}</h3>
    <ul class="dr-recap-list">${items.join('')}</ul>
    <p class="dr-card-meta">${say('recap.slotsFilled', { n: cards.length })}</p>
    <button type="button" class="btn-primary" data-act="close">${say('recap.close')}</button></div>`;
}
