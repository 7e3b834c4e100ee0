// Two ways to keep the same nine notes: filed, or linked.

import type { Archetype } from '#vault/common/structure/systems.ts';
import { heading, methodChoice, type Say, type ScreenView } from './parts.ts';

const WAYS = [
  { id: 'order', label: 'onboarding.archOrderLabel', more: 'onboarding.archOrderDesc' },
  { id: 'flow', label: 'onboarding.archFlowLabel', more: 'onboarding.archFlowDesc' },
] as const;

export function renderArchetypeStep({ state: { answers }, say }: ScreenView): string {
  const { archetype, expertSystem } = answers;
  return `
    ${heading(say('onboarding.questTitle'), say('onboarding.questDesc'))}
    ${archetypeCards(expertSystem === null ? archetype : null, say)}
    ${methodChoice(answers, say)}`;
}

export function archetypeCards(chosen: Archetype | null, say: Say): string {
  const cards = WAYS.map(
    ({ id, label, more }) => `
      <button type="button" class="osf-card${id === chosen ? ' osf-arch-on' : ''}" data-arch="${id}" aria-pressed="${id === chosen}">
        <svg class="osf-plot" viewBox="0 0 268 132" aria-hidden="true">${PLOTS[id]}</svg>
        <b>${say(label)}</b><p>${say(more)}</p>
      </button>`,
  );
  return `<div class="osf-cards" role="group" aria-labelledby="osf-title">${cards.join('')}</div>`;
}

type Point = readonly [x: number, y: number];

const COLUMNS = [45, 119, 193];
const FILED = COLUMNS.flatMap((x): Point[] => [62, 82, 102].map((y) => [x + 25, y]));
const LINKED: readonly Point[] = [
  ...([
    [46, 84],
    [78, 42],
    [98, 98],
    [122, 64],
    [150, 30],
  ] as const),
  ...([
    [164, 104],
    [180, 66],
    [214, 40],
    [224, 92],
  ] as const),
];
const LINKS = '01 02 13 23 34 36 25 56 47 67 68 58'.split(' ');

const PLOTS = {
  order: [
    ...COLUMNS.map(
      (x) => `${thread(`M${x + 7} 40v62${'m0 0h18m-18-20h18m-18-20h18'}`)}${folder(x)}`,
    ),
    ...FILED.map((note) => dot(note)),
  ].join(''),
  flow: [
    ...LINKS.map(([from, to]) => thread(`M${LINKED[Number(from)]}L${LINKED[Number(to)]}`)),
    ...LINKED.map((note, at) => dot(note, at === 3 || at === 6 ? 4.4 : 3)),
  ].join(''),
};

function thread(path: string): string {
  return `<path class="osf-thread" d="${path}"/>`;
}

function folder(x: number): string {
  return `<path d="M${x} 40v-12h6l2 3h9v9z"/>`;
}

function dot([x, y]: Point, radius = 3): string {
  return `<circle cx="${x}" cy="${y}" r="${radius}"/>`;
}
