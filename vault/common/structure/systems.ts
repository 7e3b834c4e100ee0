// The ways of organising a vault that a user can adopt, and the numbered folders of each.

import type { Language } from '#contract/texts/languages.ts';
import { folderRoleOf } from './roles.ts';

/** By folders (`order`) or by links (`flow`). */
export type Archetype = 'order' | 'flow';

export const WORK_TYPES = ['research', 'writing', 'study', 'mixed'] as const;
export type WorkType = (typeof WORK_TYPES)[number];

export interface FolderLayout {
  topFolders: string[];
  /** Folders inside these, as "Parent/Child". */
  clusters: string[];
}

/** In the order in which they are offered. */
export const ORGANIZATION_SYSTEMS = [
  'para',
  'basb',
  'zettelkasten',
  'johnny-decimal',
  'gtd',
  'evergreen',
  'cornell',
  'adhoc',
] as const;

export type OrganizationSystem = (typeof ORGANIZATION_SYSTEMS)[number];

type BySystem<Value> = Readonly<Record<OrganizationSystem, Readonly<Record<Language, Value>>>>;

/** Its number and the name proper. */
const NUMBERED_FOLDER_PATTERN = /^(\d+)\.\s+(.+)$/;
const MAX_TOP_FOLDERS = 8;
const MAX_CLUSTERS = 20;

const BASB = layout(
  '00. Capture, 01. Projects, 02. Areas, 03. Resources, 04. Archive',
  '00. Capture/Daily, 01. Projects/Active, 03. Resources/Library',
);
const GTD = layout(
  '00. Inbox, 01. Next Actions, 02. Waiting For, 03. Projects, 04. Someday-Maybe, 05. Reference',
  '03. Projects/Active, 05. Reference/Sources',
);

const ORGANIZATION_TREES: BySystem<Readonly<FolderLayout>> = {
  para: {
    fr: layout(
      '00. Inbox, 01. Projects, 02. Areas, 03. Resources, 04. Archive',
      '03. Resources/Bibliothèque, 03. Resources/Mental Models, 03. Resources/Sources',
    ),
    en: layout(
      '00. Inbox, 01. Projects, 02. Areas, 03. Resources, 04. Archive',
      '03. Resources/Library, 03. Resources/Mental Models, 03. Resources/Sources',
    ),
    es: layout(
      '00. Inbox, 01. Proyectos, 02. Áreas, 03. Recursos, 04. Archivo',
      '03. Recursos/Biblioteca, 03. Recursos/Modelos Mentales, 03. Recursos/Fuentes',
    ),
  },
  basb: {
    fr: BASB,
    en: BASB,
    es: layout(
      '00. Captura, 01. Proyectos, 02. Áreas, 03. Recursos, 04. Archivo',
      '00. Captura/Diario, 01. Proyectos/Activos, 03. Recursos/Biblioteca',
    ),
  },
  zettelkasten: {
    fr: layout(
      '00. Inbox, 01. Zettelkasten, 02. Ressources',
      '02. Ressources/Sources, 02. Ressources/Littérature',
    ),
    en: layout(
      '00. Inbox, 01. Zettelkasten, 02. Resources',
      '02. Resources/Sources, 02. Resources/Literature',
    ),
    es: layout(
      '00. Inbox, 01. Zettelkasten, 02. Recursos',
      '02. Recursos/Fuentes, 02. Recursos/Literatura',
    ),
  },
  'johnny-decimal': {
    fr: layout(
      '10. Domaines, 20. Référence, 30. Projets actifs, 40. Vie perso, 90. Archive',
      '10. Domaines/11. Concepts, 20. Référence/21. Sources, 30. Projets actifs/31. En cours',
    ),
    en: layout(
      '10. Domains, 20. Reference, 30. Active projects, 40. Personal life, 90. Archive',
      '10. Domains/11. Concepts, 20. Reference/21. Sources, 30. Active projects/31. In progress',
    ),
    es: layout(
      '10. Dominios, 20. Referencia, 30. Proyectos activos, 40. Vida personal, 90. Archivo',
      '10. Dominios/11. Conceptos, 20. Referencia/21. Fuentes, 30. Proyectos activos/31. En curso',
    ),
  },
  gtd: {
    fr: GTD,
    en: GTD,
    es: layout(
      '00. Bandeja, 01. Próximas acciones, 02. En espera, 03. Proyectos, 04. Algún día, 05. Referencia',
      '03. Proyectos/Activos, 05. Referencia/Fuentes',
    ),
  },
  evergreen: {
    fr: layout(
      '00. Inbox, 01. Notes evergreen, 02. Brouillons, 03. Ressources',
      '02. Brouillons/Publié, 03. Ressources/Sources',
    ),
    en: layout(
      '00. Inbox, 01. Evergreen notes, 02. Drafts, 03. Resources',
      '02. Drafts/Published, 03. Resources/Sources',
    ),
    es: layout(
      '00. Inbox, 01. Notas evergreen, 02. Borradores, 03. Recursos',
      '02. Borradores/Publicado, 03. Recursos/Fuentes',
    ),
  },
  cornell: {
    fr: layout(
      '00. Notes, 01. Synthèses, 02. Questions, 03. Révisions, 04. Sujets',
      '04. Sujets/Cours, 03. Révisions/À-réviser',
    ),
    en: layout(
      '00. Notes, 01. Summaries, 02. Questions, 03. Reviews, 04. Subjects',
      '04. Subjects/Courses, 03. Reviews/To-review',
    ),
    es: layout(
      '00. Notas, 01. Síntesis, 02. Preguntas, 03. Repasos, 04. Materias',
      '04. Materias/Cursos, 03. Repasos/Por-revisar',
    ),
  },
  adhoc: {
    fr: layout('00. Inbox, 01. Knowledge, 02. Projects, 03. Journal', '01. Knowledge/Bibliothèque'),
    en: layout('00. Inbox, 01. Knowledge, 02. Projects, 03. Journal', '01. Knowledge/Library'),
    es: layout(
      '00. Inbox, 01. Conocimiento, 02. Proyectos, 03. Diario',
      '01. Conocimiento/Biblioteca',
    ),
  },
};

const RESOURCES = { fr: '03. Resources', en: '03. Resources', es: '03. Recursos' };

/** The folder that takes what a work type adds. */
const WORK_TYPE_ANCHORS: BySystem<string> = {
  para: RESOURCES,
  basb: RESOURCES,
  zettelkasten: { fr: '02. Ressources', en: '02. Resources', es: '02. Recursos' },
  'johnny-decimal': { fr: '20. Référence', en: '20. Reference', es: '20. Referencia' },
  gtd: { fr: '05. Reference', en: '05. Reference', es: '05. Referencia' },
  evergreen: { fr: '03. Ressources', en: '03. Resources', es: '03. Recursos' },
  cornell: { fr: '00. Notes', en: '00. Notes', es: '00. Notas' },
  adhoc: { fr: '01. Knowledge', en: '01. Knowledge', es: '01. Conocimiento' },
};

/** `Anchor` stands for the system's own folder. */
const NO_ADDITIONS = { fr: layout('', ''), en: layout('', ''), es: layout('', '') };
const WORK_TYPE_ADDITIONS: Readonly<Record<WorkType, Record<Language, FolderLayout>>> = {
  research: {
    fr: layout('', 'Anchor/Papers, Anchor/Références, Anchor/Transcripts'),
    en: layout('', 'Anchor/Papers, Anchor/References, Anchor/Transcripts'),
    es: layout('', 'Anchor/Papers, Anchor/Referencias, Anchor/Transcripciones'),
  },
  writing: {
    fr: layout('05. Brouillons', '05. Brouillons/Publié'),
    en: layout('05. Drafts', '05. Drafts/Published'),
    es: layout('05. Borradores', '05. Borradores/Publicado'),
  },
  study: NO_ADDITIONS,
  mixed: NO_ADDITIONS,
};

export function archetypeOfSystem(system: unknown): Archetype {
  return ['flow', 'zettelkasten', 'evergreen'].includes(system as string) ? 'flow' : 'order';
}

/** The folders of a system with what the work type adds. Unknown choices give the French `para`. */
export function organizationTreeFor(
  system: string,
  language: string,
  workType: string,
): FolderLayout {
  const { tree, additions } = layersOf(system, language, workType);
  const added = assignFolderNumbers(tree.topFolders, additions.topFolders, additions.clusters);
  const { topFolders, clusters } = joinLayouts(tree, added);
  return { topFolders: sortByFolderNumber(topFolders), clusters };
}

/** The same with every name as the system and the work type have it: none is numbered anew. */
export function proposeFolderPlan(
  system: string,
  language: string,
  workType: string,
): FolderLayout {
  const { tree, additions } = layersOf(system, language, workType);
  return joinLayouts(tree, additions);
}

function layersOf(system: string, language: string, workType: string) {
  const tree = choose(choose(ORGANIZATION_TREES, system), language) ?? ORGANIZATION_TREES.para.fr;
  const anchor = choose(choose(WORK_TYPE_ANCHORS, system), language) ?? WORK_TYPE_ANCHORS.para.fr;
  const { topFolders, clusters } =
    choose(choose(WORK_TYPE_ADDITIONS, workType), language) ?? NO_ADDITIONS.fr;
  const anchored = clusters.map((path) => path.replace(/^Anchor\//, `${anchor}/`));
  return { tree, additions: { topFolders, clusters: anchored } };
}

function joinLayouts(tree: Readonly<FolderLayout>, added: FolderLayout): FolderLayout {
  return {
    topFolders: unique([...tree.topFolders, ...added.topFolders]).slice(0, MAX_TOP_FOLDERS),
    clusters: unique([...tree.clusters, ...added.clusters]).slice(0, MAX_CLUSTERS),
  };
}

/**
 * The added folders alone, numbered after the existing ones. A folder whose role is there already
 * is left out, and so is what was to lie in it.
 */
export function assignFolderNumbers(
  existing: readonly string[],
  added: readonly string[],
  clusters: readonly string[],
): FolderLayout {
  const numbers = existing.flatMap((name) => NUMBERED_FOLDER_PATTERN.exec(name)?.[1] ?? []);
  const used = new Set(numbers.map(Number));
  const width = Math.max(2, ...numbers.map((number) => number.length));
  const byTens = used.size > 0 && [...used].every((number) => number >= 10 && number % 10 === 0);
  const step = byTens ? 10 : 1;
  const roles = new Set(existing.map(folderRoleOf).filter((role) => role !== null));

  const renamed = new Map<string, string | undefined>();
  for (const name of added) {
    const bare = NUMBERED_FOLDER_PATTERN.exec(name)?.[2];
    const role = folderRoleOf(bare ?? name);
    if (role !== null && roles.has(role)) renamed.set(name, undefined);
    else if (bare === undefined || used.size === 0) renamed.set(name, name);
    else {
      let number = step;
      while (used.has(number)) number += step;
      used.add(number);
      renamed.set(name, `${String(number).padStart(width, '0')}. ${bare}`);
    }
  }
  return {
    topFolders: [...renamed.values()].filter((name) => name !== undefined),
    clusters: clusters.flatMap((path) => {
      const [parent = ''] = path.split('/');
      if (!renamed.has(parent)) return [path];
      const name = renamed.get(parent);
      return name === undefined ? [] : [name + path.slice(parent.length)];
    }),
  };
}

/** Unchanged when any of the names has no number. */
function sortByFolderNumber(names: readonly string[]): string[] {
  const numbers = new Map(names.map((name) => [name, NUMBERED_FOLDER_PATTERN.exec(name)?.[1]]));
  if ([...numbers.values()].includes(undefined)) return [...names];
  return [...names].sort((a, b) => Number(numbers.get(a)) - Number(numbers.get(b)));
}

function layout(topFolders: string, clusters: string): FolderLayout {
  const list = (names: string) => (names === '' ? [] : names.split(', '));
  return { topFolders: list(topFolders), clusters: list(clusters) };
}

/** What a table holds under a name that may be anything; French for an unknown language. */
function choose<Value>(
  table: Readonly<Record<string, Value>> | undefined,
  name: string,
): Value | undefined {
  if (!table) return undefined;
  return Object.hasOwn(table, name) ? table[name] : table.fr;
}

function unique(names: readonly string[]): string[] {
  return [...new Set(names)];
}
