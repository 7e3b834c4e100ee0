// The note that holds what the user wrote down on one day: what they mean to do, decided, asked, learned.

import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { asSectionContent, sectionLines, splitSections } from './sections.ts';

/** In the order of the note; always in French, so that old notes stay readable. */
const HEADINGS = {
  intent: 'Intention',
  decisions: 'Décisions',
  question: 'Question ouverte',
  idea: 'Idée',
  learning: 'Apprentissage',
} as const;

type DashboardSectionId = keyof typeof HEADINGS;

export interface DashboardSection {
  id: DashboardSectionId;
  /** Empty when nothing was written. */
  content: string;
}

const IDS = Object.keys(HEADINGS) as readonly DashboardSectionId[];

export function isDashboardSectionId(value: unknown): value is DashboardSectionId {
  return typeof value === 'string' && Object.hasOwn(HEADINGS, value);
}

export function dashboardPath(date: string): string {
  return `tasks/dashboard/${date}.md`;
}

/** All five, in order. */
export function parseDashboard(text: string): DashboardSection[] {
  const written = new Map(
    splitSections(frontmatterBody(text)).sections.map(({ heading, content }) => [
      idOfHeading(heading),
      content,
    ]),
  );
  return IDS.map((id) => ({ id, content: written.get(id) ?? '' }));
}

/** The note of `date` with one section written anew. */
export function withDashboardSection(
  text: string,
  date: string,
  { id, content }: DashboardSection,
): string {
  const sections = parseDashboard(text).map((section) =>
    section.id === id ? { id, content: asSectionContent(content) } : section,
  );
  return [
    '---',
    `date: "${date}"`,
    'source: "orvane-dashboard"',
    'tags: [daily, dashboard]',
    '---',
    '',
    `# Dashboard · ${date}`,
    '',
    '*Notes du jour — réflexion, décisions, idées. Édité depuis le Hub.*',
    '',
    ...sections
      .filter(({ content }) => content !== '')
      .flatMap(({ id, content }) => sectionLines({ heading: HEADINGS[id], content })),
  ].join('\n');
}

/** People may write the name of the heading or the id, in any case. */
function idOfHeading(heading: string): DashboardSectionId | undefined {
  const wanted = heading.toLowerCase();
  return IDS.find((id) => HEADINGS[id].toLowerCase() === wanted || id === wanted);
}
