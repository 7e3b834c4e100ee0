// The top folders of a new universe: a layout, and what the answers add to it.

import { folderRoleOf } from '#vault/common/structure/roles.ts';
import type { WorkType } from '#vault/common/structure/systems.ts';
import { SOURCES_FOLDER_NAME } from '#vault/page/structure.ts';
import { type InterviewAnswers, type InterviewSource, wantsImport } from '../answers.ts';
import { familyTitle, pickLanguage } from './families.ts';
import { isFlowLayout, layoutFor } from './layouts.ts';
import { isExcludedFolder, localizedDomainNames } from './names.ts';
import {
  addNumberedChild,
  freeSlot,
  type LayoutRow,
  type NumberingScheme,
  renumberConsecutively,
  rowFolderName,
} from './numbering.ts';
import { type PlanFamilies, selectPlanFamilies } from './selection.ts';
import { PLAN_FOLDER_NAMES } from './tables.ts';
import type { PlanRow, RowKey } from './types.ts';

type FolderName = keyof typeof PLAN_FOLDER_NAMES;

/** The number wanted for a folder that the rules add. */
const PLAN_SLOTS = {
  inbox: 0,
  knowledge: 40,
  domains: 50,
  projects: 60,
  company: 60,
  archive: 80,
  import: 90,
} as const satisfies { readonly [Key in RowKey]?: number };

const KNOWLEDGE_ROLES = ['sources', 'resources', 'literature', 'knowledge'];
const KNOWLEDGE_WORDS = /knowledge|connaissance|conocimiento|resource|ressource|recurso|permanent/i;
const PROJECT_WORDS = /project|projet|proyecto/i;

interface Draft {
  answers: InterviewAnswers;
  families: PlanFamilies;
  rows: LayoutRow[];
  scheme: NumberingScheme;
  isExpert: boolean;
  isFlow: boolean;
  language: string;
  nameOf(name: FolderName): string;
}

export function planFolderRows(
  answers: InterviewAnswers,
  language: string,
  workType: WorkType,
): PlanRow[] {
  const families = selectPlanFamilies(answers);
  const { rows, scheme } = layoutFor(answers, families, language, workType);
  const draft: Draft = {
    answers,
    families,
    rows: withoutManagedFolders(rows),
    scheme,
    isExpert: answers.expertSystem !== null,
    isFlow: isFlowLayout(answers),
    language,
    nameOf: (name) => pickLanguage(PLAN_FOLDER_NAMES[name], language),
  };
  addInbox(draft);
  const knowledge = takeKnowledgeRow(draft);
  const projects = takeProjectsRow(draft);
  addMaterial(draft, knowledge);
  addMeetings(draft, knowledge, projects);
  addReferences(draft, knowledge);
  addDomains(draft);
  if (!draft.rows.some(isArchive)) addRow(draft, 'archive');
  if (wantsImport(answers)) addRow(draft, 'import');

  const sorted = draft.rows.sort((a, b) => rankOf(a) - rankOf(b) || a.slot - b.slot);
  renumberConsecutively(sorted, scheme);
  return sorted.map((row) => ({
    name: rowFolderName(scheme, row),
    role: folderRoleOf(row.base),
    children: row.children,
    required: row.key === 'inbox',
    key: row.key,
    ...(row.seeds.length > 0 && { seeds: row.seeds }),
  }));
}

function withoutManagedFolders(rows: readonly LayoutRow[]): LayoutRow[] {
  return rows
    .filter((row) => !isExcludedFolder(row.base))
    .map((row) => ({
      ...row,
      children: row.children.filter((child) => !isExcludedFolder(child)),
    }));
}

function addRow(
  draft: Draft,
  key: keyof typeof PLAN_SLOTS,
  slot = slotFor(draft, PLAN_SLOTS[key]),
): LayoutRow {
  const row: LayoutRow = { slot, base: draft.nameOf(key), key, children: [], seeds: [] };
  draft.rows.push(row);
  return row;
}

/** A method has numbers of its own: what is added to it comes where there is room. */
function slotFor({ rows, scheme, isExpert }: Draft, wanted: number): number {
  if (!isExpert) return freeSlot(rows, scheme, wanted);
  if (scheme.kind === 'num' && scheme.step === 10) return freeSlot(rows, scheme, 10);
  return Math.max(0, ...rows.map(({ slot }) => slot)) + 1;
}

function addInbox(draft: Draft): void {
  const { rows } = draft;
  if (rows.some(({ key }) => key === 'inbox')) return;
  const isFirstTaken = rows.some(({ slot }) => slot === 0);
  const inbox = addRow(draft, 'inbox', 0);
  if (isFirstTaken) inbox.unnumbered = true;
}

/** The folder of what one reads and looks up; sources come first in it. */
function takeKnowledgeRow(draft: Draft): LayoutRow {
  const { rows } = draft;
  const hasRole = (row: LayoutRow) => KNOWLEDGE_ROLES.includes(folderRoleOf(row.base) ?? '');
  let row = rows.find((row) => KNOWLEDGE_WORDS.test(row.base) && hasRole(row));
  if (!row) {
    row = rows.find((row) => row.key === 'work' && hasRole(row)) ?? addRow(draft, 'knowledge');
    row.base = draft.nameOf('knowledge');
  }
  row.key = 'knowledge';
  const others = row.children.filter((child) => folderRoleOf(child) !== 'sources');
  row.children = [SOURCES_FOLDER_NAME, ...others];
  return row;
}

/** The folder of what is under way, if there is or must be one. */
function takeProjectsRow(draft: Draft): LayoutRow | undefined {
  const { answers, rows, isExpert, isFlow } = draft;
  const { goal, context } = answers;
  let projects = rows.find(({ base }) => PROJECT_WORDS.test(base));
  if (projects) projects.key = 'projects';
  if (context === 'business' && (isExpert || isFlow)) {
    const areas = rows.find(({ key }) => key === 'areas');
    const company = areas ?? (projects ??= addRow(draft, 'company'));
    if (isExpert) {
      for (const name of ['strategy', 'product', 'customers'] as const) {
        addNumberedChild(company, draft.nameOf(name));
      }
    }
  }
  const works = goal === 'build' || context === 'work' || context === 'business';
  return projects ?? (works ? addRow(draft, 'projects') : undefined);
}

/** What someone reads and works with has its folder among the resources. */
function addMaterial({ answers, families, rows, isFlow, nameOf }: Draft, knowledge: LayoutRow) {
  const { goal, context, sources } = answers;
  const { profile } = families;
  const has = (source: InterviewSource) => sources.includes(source);
  const names = rows.flatMap((row) => [row.base, ...row.children]);
  const hasCourses = names.some((name) => folderRoleOf(name) === 'courses');
  const hasPastPapers = rows.some((row) => row.children.includes(nameOf('pastPapers')));
  const writesCode = profile === 'developer' || profile === 'founder';

  const add = (name: FolderName) => addNumberedChild(knowledge, nameOf(name));
  if (context === 'school' && !hasCourses && profile !== 'researcher') add('courses');
  if (goal === 'read' || has('books')) add('library');
  if (goal === 'exam' && !hasPastPapers) add('pastPapers');
  if (has('courses') && !hasCourses) add('courses');
  if (has('code') && !isFlow && !writesCode) add('code');
  if (has('markets') && !isFlow && goal !== 'watch') add('markets');
}

function addMeetings(draft: Draft, knowledge: LayoutRow, projects: LayoutRow | undefined): void {
  const { answers, rows, isFlow, nameOf } = draft;
  const hasFamily = rows.some(({ seeds }) => seeds.some(({ family }) => family === 'meetings'));
  if (!answers.sources.includes('meetings') || hasFamily) return;
  if (projects || !isFlow) addNumberedChild(projects ?? knowledge, nameOf('meetings'));
}

/** The kinds of note that a domain looks things up in. */
function addReferences({ families, isExpert, language }: Draft, knowledge: LayoutRow): void {
  if (isExpert) return;
  for (const family of families.knowledge) {
    const sub = familyTitle(family, language);
    addNumberedChild(knowledge, sub);
    knowledge.seeds.push({ sub, family });
  }
}

/** A method with folders keeps the fields of someone who has several apart. */
function addDomains(draft: Draft): void {
  const { answers, rows, isExpert, isFlow, language, nameOf } = draft;
  if (answers.topics === 'one' || !isExpert || isFlow) return;
  const holdsTopics = ({ base }: LayoutRow) =>
    ['topics', 'courses'].includes(folderRoleOf(base) ?? '') || base === nameOf('domains');
  const row = rows.find(holdsTopics) ?? addRow(draft, 'domains');
  for (const name of localizedDomainNames(answers.domains, language)) addNumberedChild(row, name);
}

function isArchive({ key, base }: LayoutRow): boolean {
  return key === 'archive' || folderRoleOf(base) === 'archive';
}

/** The inbox stands first, the archive and what was imported last. */
function rankOf(row: LayoutRow): number {
  if (row.key === 'inbox') return 0;
  if (row.key === 'import') return 3;
  return isArchive(row) ? 2 : 1;
}
