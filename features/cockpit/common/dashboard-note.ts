// The note that holds what the user wrote down on one day: what they mean to do, decided, asked, learned.

import { frontmatterBody, frontmatterEnd } from '#vault/common/header/frontmatter.ts';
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

/** The note of `date` with one section written anew. All else that people wrote there stays. */
export function withDashboardSection(
  text: string,
  date: string,
  { id, content: typed }: DashboardSection,
): string {
  const note = text.trim() === '' ? emptyNote(date) : text;
  const { lead, sections } = splitSections(frontmatterBody(note));
  const content = asSectionContent(typed);
  const written = content === '' ? [] : [{ heading: HEADINGS[id] as string, content }];
  const known = sections.findLastIndex(({ heading }) => idOfHeading(heading) === id);
  if (known !== -1) sections.splice(known, 1, ...written);
  else {
    const next = sections.findIndex(({ heading }) => placeOf(heading) > IDS.indexOf(id));
    sections.splice(next === -1 ? sections.length : next, 0, ...written);
  }
  const body = [...(lead ? [lead, ''] : []), ...sections.flatMap(sectionLines)].join('\n');
  return `${note.slice(0, frontmatterEnd(note)).trimEnd()}\n\n${body}`.trimStart();
}

function emptyNote(date: string): string {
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
  ].join('\n');
}

/** Sections of people's own come last. */
function placeOf(heading: string): number {
  const id = idOfHeading(heading);
  return id === undefined ? IDS.length : IDS.indexOf(id);
}

/** People may write the name of the heading or the id, in any case. */
function idOfHeading(heading: string): DashboardSectionId | undefined {
  const wanted = heading.toLowerCase();
  return IDS.find((id) => HEADINGS[id].toLowerCase() === wanted || id === wanted);
}
