// The folders proposed to a vault, and the layout that a vault shows by the paths of its notes.

import type { Language } from '#contract/texts/languages.ts';
import type { FolderRole } from './roles.ts';
import type { Archetype, FolderLayout, WorkType } from './systems.ts';

export interface FolderPlanEntry {
  name: string;
  role: FolderRole;
  children: string[];
  /** The user cannot do without it. */
  required: boolean;
}

export interface WorkProfile {
  workType?: WorkType | undefined;
  /** More than six at a time. */
  manyProjects?: boolean | undefined;
}

const ORDER_ROLES = ['inbox', 'projects', 'topics', 'sources'] as const;
const FLOW_ROLES = ['inbox', 'notes', 'sources'] as const;
const WORK_TYPE_ROLES = {
  mixed: ORDER_ROLES,
  research: ORDER_ROLES,
  study: ['inbox', 'courses', 'revisions', 'projects', 'sources'],
  writing: ['inbox', 'ideas', 'drafts', 'published', 'projects', 'sources'],
} as const satisfies Record<WorkType, readonly FolderRole[]>;

const FOLDER_NAMES = {
  inbox: { fr: 'Inbox', en: 'Inbox', es: 'Inbox' },
  projects: { fr: 'Projets', en: 'Projects', es: 'Proyectos' },
  topics: { fr: 'Sujets', en: 'Topics', es: 'Temas' },
  sources: { fr: 'Sources', en: 'Sources', es: 'Fuentes' },
  courses: { fr: 'Cours', en: 'Courses', es: 'Cursos' },
  revisions: { fr: 'Révisions', en: 'Revisions', es: 'Repasos' },
  ideas: { fr: 'Idées', en: 'Ideas', es: 'Ideas' },
  drafts: { fr: 'Brouillons', en: 'Drafts', es: 'Borradores' },
  published: { fr: 'Publié', en: 'Published', es: 'Publicado' },
  notes: { fr: 'Notes', en: 'Notes', es: 'Notas' },
  papers: { fr: 'Papers', en: 'Papers', es: 'Papers' },
  references: { fr: 'Références', en: 'References', es: 'Referencias' },
  active: { fr: 'En cours', en: 'Active', es: 'En curso' },
  paused: { fr: 'En pause', en: 'Paused', es: 'En pausa' },
} as const satisfies Record<string, Record<Language, string>>;

type FolderKind = keyof typeof FOLDER_NAMES;

const IGNORED_FOLDER_NAMES: readonly string[] = [
  'node_modules',
  '__pycache__',
  'vault-cache',
  '__brain',
];

/** Unknown choices give a French plan for mixed work. */
export function buildFolderPlan(
  archetype: string,
  language: string,
  { workType = 'mixed', manyProjects = false }: WorkProfile = {},
): FolderPlanEntry[] {
  const isFlow = archetype === 'flow';
  const orderRoles = Object.hasOwn(WORK_TYPE_ROLES, workType)
    ? WORK_TYPE_ROLES[workType]
    : ORDER_ROLES;
  const children: Partial<Record<FolderRole, readonly FolderKind[]>> = {
    ...(workType === 'research' && { sources: ['papers', 'references'] }),
    ...(isFlow && workType === 'study' && { notes: ['courses', 'revisions'] }),
    ...(isFlow && workType === 'writing' && { notes: ['drafts', 'published'] }),
    ...(manyProjects && { projects: ['active', 'paused'] }),
  };
  const nameOf = (kind: FolderKind) => FOLDER_NAMES[kind][isLanguage(language) ? language : 'fr'];
  return (isFlow ? FLOW_ROLES : orderRoles).map((role) => ({
    name: nameOf(role),
    role,
    children: (children[role] ?? []).map(nameOf),
    required: role === 'inbox',
  }));
}

function layoutFromPlan(plan: readonly Pick<FolderPlanEntry, 'name' | 'children'>[]): FolderLayout {
  const clusters = plan.flatMap(({ name, children }) =>
    children.map((child) => `${name}/${child}`),
  );
  return {
    topFolders: [...new Set(plan.map(({ name }) => name))],
    clusters: [...new Set(clusters)],
  };
}

/** The layout of an archetype, shaped by the profile where there is one. */
export function folderLayoutFor(
  archetype: string,
  language: string,
  profile?: WorkProfile,
): FolderLayout {
  const isKnown = (archetype === 'order' || archetype === 'flow') && isLanguage(language);
  if (!isKnown) return layoutFromPlan(buildFolderPlan('order', 'fr'));
  return layoutFromPlan(buildFolderPlan(archetype, language, profile));
}

/** Top folders first, then the folders inside them. */
export function folderListFor(
  archetype: string,
  language: string,
  profile?: WorkProfile,
): string[] {
  const { topFolders, clusters } = folderLayoutFor(archetype, language, profile);
  return [...topFolders, ...clusters];
}

export function guessArchetype({
  topFolders = [],
  clusters = [],
}: Partial<FolderLayout>): Archetype {
  return clusters.length >= 2 || topFolders.length >= 4 ? 'order' : 'flow';
}

/** The folders in which the given files lie: a folder without files shows nothing. */
export function structureFromPaths(paths: readonly unknown[]): FolderLayout {
  const topFolders = new Set<string>();
  const clusters = new Set<string>();
  for (const path of paths) {
    const [top, second, ...below] = typeof path === 'string' ? path.split('/').filter(Boolean) : [];
    if (top === undefined || second === undefined || isIgnoredFolderName(top)) continue;
    topFolders.add(top);
    if (below.length > 0 && !isIgnoredFolderName(second)) clusters.add(`${top}/${second}`);
  }
  const sorted = (names: Set<string>) => [...names].sort((a, b) => a.localeCompare(b));
  return { topFolders: sorted(topFolders), clusters: sorted(clusters) };
}

/** Folders of tools and systems, which no scan enters. */
export function isIgnoredFolderName(name: string): boolean {
  return name === '' || name.startsWith('.') || IGNORED_FOLDER_NAMES.includes(name);
}

/** The layout as a drawn tree. */
export function renderFolderTreePreview(
  root: string,
  { topFolders, clusters }: FolderLayout,
): string {
  const groups = new Map<string, string[]>(topFolders.map((name) => [name, []]));
  for (const path of clusters) {
    const slash = path.indexOf('/');
    if (slash <= 0) continue;
    const parent = path.slice(0, slash);
    const children = groups.get(parent) ?? [];
    groups.set(parent, [...children, path.slice(slash + 1)]);
  }
  const branch = (index: number, count: number) => (index === count - 1 ? '└─' : '├─');
  const lines = [...groups].flatMap(([name, children], index) => [
    `${branch(index, groups.size)} ${name}`,
    ...children.map((child, place) => {
      const trunk = index === groups.size - 1 ? '   ' : '│  ';
      return `${trunk}${branch(place, children.length)} ${child}`;
    }),
  ]);
  return [`${root}/`, ...lines].join('\n');
}

function isLanguage(value: string): value is Language {
  return value === 'fr' || value === 'en' || value === 'es';
}
