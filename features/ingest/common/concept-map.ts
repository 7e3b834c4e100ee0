// The concepts of a source as mind maps: by family, in as many parts as it takes.

import type { Language } from '#contract/texts/languages.ts';
import { VISUAL_LIMITS } from '#features/visuals/common/spec/format.ts';
import type { IngestWriteOutcome } from './checkpoint.ts';
import type { Concept } from './concept-plan.ts';

export interface ConceptMapPart {
  title: string;
  /** As a drawing describes its tree. */
  root: MapNode;
  notes: { path: string; title: string }[];
}

interface MapNode {
  id: string;
  label: { text: string };
  children?: MapNode[];
}

const MOST_IN_GROUP = 7;
const GROUPS_IN_PART = 3;

const FALLBACK_TITLES: Readonly<Record<Language, string>> = {
  fr: 'Carte de source',
  en: 'Source map',
  es: 'Mapa de la fuente',
};

/** Concepts with a note, and a title short enough for a drawing. `total` counts all with a note. */
export function conceptMapParts({ checkpoint }: Pick<IngestWriteOutcome, 'checkpoint'>): {
  parts: ConceptMapPart[];
  total: number;
} {
  const { plan, notes } = checkpoint;
  const { labelChars, titleChars } = VISUAL_LIMITS;
  const paths = new Map(
    notes.flatMap(({ conceptId, receipt, existing }) => {
      const path = receipt?.path ?? (existing?.available ? existing.path : undefined);
      return path === undefined ? [] : [[conceptId, path] as const];
    }),
  );
  const noted = plan.concepts.filter(({ id }) => paths.has(id));
  const fits = (text: string, most: number) => text !== '' && [...text].length <= most;
  const families = new Map<string, Concept[]>();
  for (const concept of noted.filter(({ title }) => fits(title, labelChars))) {
    const family = concept.family ?? '';
    families.set(family, [...(families.get(family) ?? []), concept]);
  }
  const groups = [...families].flatMap(([family, concepts]) =>
    runsOf(concepts, MOST_IN_GROUP).map((run, at) => {
      const first = at * MOST_IN_GROUP + 1;
      const range = `${first}–${first + run.length - 1}`;
      return { label: fits(family, labelChars) ? family : range, concepts: run };
    }),
  );
  const fallback = FALLBACK_TITLES[plan.lang];
  const nameWithin = (most: number) => (fits(plan.sourceTitle, most) ? plan.sourceTitle : fallback);
  const parts = runsOf(groups, GROUPS_IN_PART).map((some) => {
    const branches = some.map(({ label, concepts }, group) => ({
      id: `g${group + 1}`,
      label: { text: label },
      children: concepts.map(({ title }, at) => ({
        id: `g${group + 1}n${at + 1}`,
        label: { text: title },
      })),
    }));
    // A single group without a name would only stand in the way.
    const isPlain = groups.length === 1 && !families.has(groups[0]!.label);
    return {
      title: nameWithin(titleChars),
      root: {
        id: 'root',
        label: { text: nameWithin(labelChars) },
        children: isPlain ? branches[0]!.children : branches,
      },
      notes: some.flatMap(({ concepts }) =>
        concepts.map(({ id, title }) => ({ path: paths.get(id)!, title })),
      ),
    };
  });
  return { parts, total: noted.length };
}

function runsOf<Item>(items: readonly Item[], most: number): Item[][] {
  const count = Math.ceil(items.length / most);
  return Array.from({ length: count }, (_, at) => items.slice(at * most, (at + 1) * most));
}
