// The index of a run: what a source says, concept by concept, with the passages that prove it.

import type { Language } from '#contract/texts/languages.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import type { CheckpointNote, IngestCheckpoint } from './checkpoint.ts';
import type { Concept, ConceptPlan } from './concept-plan.ts';
import { bodiesOf } from './ideas.ts';
import { plainLabel } from './link-label.ts';
import { writtenPath } from './planned-links.ts';

const INDEX_LABELS = {
  fr: {
    concepts: 'Notions',
    chapters: 'Parcours de la source',
    evidence: 'Affirmations et passages conservés',
    excluded: 'Exclusions motivées',
    pending: 'Écriture en attente',
    unavailable: 'Note existante indisponible',
    reused: 'Note existante · apport de cette source soumis à validation',
    degraded: 'Plan à relire',
    section: 'Section',
  },
  en: {
    concepts: 'Concepts',
    chapters: 'Source reading order',
    evidence: 'Retained claims and evidence',
    excluded: 'Justified exclusions',
    pending: 'Write pending',
    unavailable: 'Existing note unavailable',
    reused: 'Existing note · source contribution subject to review',
    degraded: 'Plan needs review',
    section: 'Section',
  },
  es: {
    concepts: 'Conceptos',
    chapters: 'Recorrido de la fuente',
    evidence: 'Afirmaciones y pasajes conservados',
    excluded: 'Exclusiones justificadas',
    pending: 'Escritura pendiente',
    unavailable: 'Nota existente no disponible',
    reused: 'Nota existente · aporte de esta fuente sujeto a revisión',
    degraded: 'Plan por revisar',
    section: 'Sección',
  },
} as const satisfies Record<Language, Record<string, string>>;

/** Below them stands what each note was made of, in a section with its title. */
export const EVIDENCE_HEADINGS: readonly string[] = Object.values(INDEX_LABELS).map(
  ({ evidence }) => `## ${evidence}`,
);

export function buildIngestIndex({ plan, folder, notes }: IngestCheckpoint): string {
  const labels = INDEX_LABELS[plan.lang];
  const byConcept = new Map(notes.map((note) => [note.conceptId, note]));
  const concepts = new Map(plan.concepts.map((concept) => [concept.id, concept]));
  const claims = new Map(plan.evidence.map((item) => [item.id, item]));
  const referenceTo = ({ id, title }: Concept) => {
    const note = byConcept.get(id)!;
    const [path, label] = [writtenPath(note), plainLabel(title)];
    if (path === undefined) {
      return `${label} (${note.existing ? labels.unavailable : labels.pending})`;
    }
    const link = `[[${withoutMd(path)}|${label}]]`;
    return isReused(note) ? `${link} (${labels.reused})` : link;
  };
  const describe = (concept: Concept) => [
    `- ${[referenceTo(concept), concept.aliases.join(', ')].filter(Boolean).join(' · ')}`,
    ...concept.relations.map(
      ({ kind, to, claimIds }) =>
        `  - ${kind}: ${referenceTo(concepts.get(to)!)} (${claimIds.join(', ')})`,
    ),
    ...concept.ambiguities.map((text) => `  - ${labels.degraded}: ${text}`),
  ];
  const families = Map.groupBy(plan.concepts, ({ family }) => family);
  const chapters = [...new Set(plan.concepts.flatMap(({ chapters }) => chapters))];
  const blocks = [
    [
      ...['---', 'type: index', `title: ${JSON.stringify(`Index · ${plan.sourceTitle}`)}`],
      ...[`source: ${JSON.stringify(`[[${folder}/_source]]`)}`, '---'],
    ].join('\n'),
    `# ${plan.sourceTitle}`,
    `## ${labels.concepts}`,
    ...(plan.notices.length > 0
      ? [`> ${labels.degraded}: ${[...new Set(plan.notices)].join(', ')}`]
      : []),
    ...[...families].flatMap(([family, members]) => [
      ...(family === null ? [] : [`### ${family}`]),
      members.flatMap(describe).join('\n'),
    ]),
    `## ${labels.chapters}`,
    ...chapters
      .sort((a, b) => a - b)
      .flatMap((chapter) => {
        const title = plan.evidence.find(({ claim }) => claim.chunkIndex === chapter)?.claim
          .chunkTitle;
        const members = plan.concepts.filter(({ chapters }) => chapters.includes(chapter));
        return [
          `### ${labels.section} ${chapter + 1}${title ? ` · ${title}` : ''}`,
          members.map((concept) => `- ${referenceTo(concept)}`).join('\n'),
        ];
      }),
    `## ${labels.evidence}`,
    ...plan.concepts.flatMap(({ title, claimIds }) => [
      `### ${title}`,
      ...claimIds.flatMap((id) => {
        const { claim, verified = [] } = claims.get(id)!;
        const quotes = verified.map(({ text, page, chapter }) => {
          const place = [page && `p. ${page}`, chapter].filter(Boolean);
          return `> ${[text.replace(/\r?\n/g, '\n> '), ...place].join(' · ')}`;
        });
        return [`#### ${id} · ${claim.title}`, ...bodiesOf(claim), ...quotes];
      }),
    ]),
    ...(plan.exclusions.length > 0
      ? [
          `## ${labels.excluded}`,
          plan.exclusions.map(({ claimId, reason }) => `- ${claimId}: ${reason}`).join('\n'),
        ]
      : []),
  ];
  return `${blocks.join('\n\n')}\n`;
}

function isReused({ existing, receipt }: CheckpointNote): boolean {
  return existing !== undefined && !receipt;
}

/** A source has folders of its own for families only when it has many concepts. */
const FEWEST_CONCEPTS = 21;

/** By concept; empty unless there are two families at least. */
export function familyFolders({ concepts }: ConceptPlan): Map<string, string> {
  const folders = new Map<string, string>();
  if (concepts.length < FEWEST_CONCEPTS) return folders;
  const families = [...Map.groupBy(concepts, ({ family }) => family)].filter(
    ([family, members]) => family !== null && members.length >= 2,
  );
  const taken = new Set<string>();
  for (const [family, members] of families) {
    const name = folderName(family!);
    if (name === '' || name.startsWith('_') || taken.has(name.toLowerCase())) continue;
    taken.add(name.toLowerCase());
    for (const { id } of members) folders.set(id, name);
  }
  return taken.size < 2 ? new Map() : folders;
}

function folderName(family: string): string {
  return family
    .replace(/[\\/:*?"<>|[\]\x00-\x1f]/g, ' ')
    .replace(/\s+/g, ' ')
    .replace(/^[. ]+|[. ]+$/g, '')
    .trim();
}
