// What the answers of the interview lead to: families, modules, names.

import type { WorkType } from '#vault/common/structure/systems.ts';
import type { ModuleId, PresetId } from '#vault/common/universe-manifest.ts';
import type { InterviewDomain, InterviewGoal, InterviewPain, InterviewSource } from '../answers.ts';
import type { ByLanguage } from './families/family.ts';
import type { FamilyId } from './families.ts';

export interface PersonaProfile {
  /** Wanted first. */
  head: readonly FamilyId[];
  /** When the chosen domains bring no family of their own. */
  generic?: readonly FamilyId[];
  tail?: readonly FamilyId[];
  /** Top folders that the domains may bring. */
  discSlots: number;
  /** Whether these go before what the sources bring, when room is short. */
  discFirst?: true;
}

export const PERSONA_PROFILES = {
  examStudent: {
    head: ['courses'],
    generic: ['concepts', 'syntheses'],
    tail: ['practice'],
    discSlots: 3,
    discFirst: true,
  },
  student: {
    head: ['courses'],
    generic: ['concepts', 'syntheses'],
    tail: ['openQuestions'],
    discSlots: 3,
    discFirst: true,
  },
  researcher: {
    head: ['thesis', 'literature', 'ideas', 'methods', 'meetings', 'parked'],
    discSlots: 0,
  },
  autodidact: {
    head: ['path'],
    generic: ['concepts'],
    tail: ['openQuestions', 'practicalProjects'],
    discSlots: 3,
    discFirst: true,
  },
  developer: { head: ['projects', 'snippets', 'bugs', 'decisions', 'tools'], discSlots: 1 },
  manager: { head: ['projects', 'meetings', 'people', 'decisions', 'review'], discSlots: 1 },
  founder: { head: ['company', 'productDept', 'growth', 'intelligence', 'admin'], discSlots: 0 },
  services: {
    head: ['activity', 'clients', 'prospecting', 'procedures', 'admin'],
    discSlots: 0,
  },
  creatorBusiness: {
    head: ['contentDept', 'audience', 'offer', 'intelligence', 'admin'],
    discSlots: 0,
  },
  builder: { head: ['projects', 'areas', 'decisions'], discSlots: 2 },
  writer: { head: ['ideas', 'research', 'drafts', 'published', 'inspirations'], discSlots: 1 },
  investor: { head: ['holdings', 'tradeJournal', 'postmortems', 'rules', 'macro'], discSlots: 1 },
  reader: { head: ['ideas', 'highlights', 'authors'], discSlots: 2, discFirst: true },
} as const satisfies Readonly<Record<string, PersonaProfile>>;

export type Persona = keyof typeof PERSONA_PROFILES;

/** Of someone who learns many things at once, outside a school. */
export const POLYMATH_PROFILE: PersonaProfile = {
  head: [],
  tail: ['openQuestions'],
  discSlots: 3,
  discFirst: true,
};

/** In the order in which they are taken. */
export const DOMAIN_FAMILIES: Readonly<Record<InterviewDomain, readonly FamilyId[]>> = {
  medicine: ['pathologies', 'pharmacology', 'clinicalCases', 'medProcedures'],
  law: ['caseLaw', 'statutes', 'notions', 'doctrine'],
  history: ['events', 'figures', 'places', 'primarySources'],
  philosophy: ['notions', 'authors', 'texts', 'arguments'],
  literature: ['literaryWorks', 'authors', 'quotes'],
  economy: ['mechanisms', 'schools', 'keyData', 'facts'],
  science: ['concepts', 'experiments', 'papers', 'formulas'],
  engineering: ['calculations', 'components', 'standards', 'designDecisions'],
  arts: ['artworks', 'artists', 'techniques', 'references'],
  business: ['companies', 'markets', 'frameworks', 'caseStudies'],
  psychology: ['theories', 'studies', 'disorders', 'interventions'],
  other: [],
};

/** In place of the domains' own, from three domains on. */
export const CROSS_DISCIPLINE_FAMILIES: readonly FamilyId[] = ['concepts', 'authors', 'works'];

export const SOURCE_FAMILIES: { readonly [Source in InterviewSource]?: FamilyId } = {
  meetings: 'meetings',
  team: 'people',
  clients: 'clients',
  experiments: 'experiments',
};

/** Top folders that families may have; an import takes one of them. */
export const MAX_PLAN_ROOTS = 6;

export const GOAL_PRESETS: Readonly<Record<InterviewGoal, PresetId>> = {
  learn: 'learn',
  read: 'read',
  build: 'build',
  write: 'write',
  exam: 'learn',
  watch: 'watch',
};

export const GOAL_WORK_TYPES: Readonly<Record<InterviewGoal, WorkType>> = {
  learn: 'study',
  read: 'research',
  build: 'mixed',
  write: 'writing',
  exam: 'study',
  watch: 'research',
};

/** The goal as the profile of the new universe keeps it. */
export const QUIZ_GOALS: Readonly<Record<InterviewGoal, string>> = {
  learn: 'learn',
  read: 'research',
  build: 'projects',
  write: 'write',
  exam: 'learn',
  watch: 'research',
};

export const PAIN_MODULES: Readonly<Record<InterviewPain, ModuleId>> = {
  'no-reread': 'resurface',
  scattered: 'capture',
  'no-links': 'tensions',
  'forget-decisions': 'decisions',
};

export const DEFAULT_UNIVERSE_NAMES: Readonly<Record<InterviewGoal, ByLanguage>> = {
  learn: { fr: 'Apprendre', en: 'Learning', es: 'Aprender' },
  read: { fr: 'Lectures', en: 'Reading', es: 'Lecturas' },
  build: { fr: 'Projet', en: 'Project', es: 'Proyecto' },
  write: { fr: 'Écrire', en: 'Writing', es: 'Escribir' },
  exam: { fr: 'Examen', en: 'Exam', es: 'Examen' },
  watch: { fr: 'Marchés', en: 'Markets', es: 'Mercados' },
};

export const PLAN_FOLDER_NAMES = {
  inbox: { fr: 'Inbox', en: 'Inbox', es: 'Inbox' },
  knowledge: { fr: 'Ressources', en: 'Resources', es: 'Recursos' },
  projects: { fr: 'Projets', en: 'Projects', es: 'Proyectos' },
  areas: { fr: 'Responsabilités', en: 'Responsibilities', es: 'Responsabilidades' },
  company: { fr: 'Entreprise & projets', en: 'Company & projects', es: 'Empresa y proyectos' },
  notes: { fr: 'Notes', en: 'Notes', es: 'Notas' },
  domains: { fr: 'Domaines', en: 'Domains', es: 'Dominios' },
  archive: { fr: 'Archives', en: 'Archive', es: 'Archivo' },
  import: { fr: 'Import', en: 'Import', es: 'Importación' },
  library: { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  courses: { fr: 'Cours', en: 'Courses', es: 'Cursos' },
  pastPapers: { fr: 'Annales', en: 'Past papers', es: 'Exámenes' },
  code: { fr: 'Code', en: 'Code', es: 'Código' },
  markets: { fr: 'Marchés', en: 'Markets', es: 'Mercados' },
  meetings: { fr: 'Réunions', en: 'Meetings', es: 'Reuniones' },
  strategy: { fr: 'Stratégie', en: 'Strategy', es: 'Estrategia' },
  product: { fr: 'Produit', en: 'Product', es: 'Producto' },
  customers: { fr: 'Clients', en: 'Customers', es: 'Clientes' },
  drafts: { fr: 'Brouillons', en: 'Drafts', es: 'Borradores' },
  published: { fr: 'Publié', en: 'Published', es: 'Publicado' },
} as const satisfies Readonly<Record<string, ByLanguage>>;

export const DOMAIN_NAMES: Readonly<Record<InterviewDomain, ByLanguage>> = {
  economy: { fr: 'Économie', en: 'Economics', es: 'Economía' },
  medicine: { fr: 'Médecine', en: 'Medicine', es: 'Medicina' },
  science: { fr: 'Sciences', en: 'Science', es: 'Ciencias' },
  engineering: { fr: 'Ingénierie', en: 'Engineering', es: 'Ingeniería' },
  literature: { fr: 'Littérature', en: 'Literature', es: 'Literatura' },
  philosophy: { fr: 'Philosophie', en: 'Philosophy', es: 'Filosofía' },
  history: { fr: 'Histoire', en: 'History', es: 'Historia' },
  law: { fr: 'Droit', en: 'Law', es: 'Derecho' },
  arts: { fr: 'Arts', en: 'Arts', es: 'Artes' },
  business: { fr: 'Business', en: 'Business', es: 'Negocios' },
  psychology: { fr: 'Psychologie', en: 'Psychology', es: 'Psicología' },
  other: { fr: 'Autre', en: 'Other', es: 'Otro' },
};

export const MODEL_WORD: ByLanguage = { fr: 'Modèle', en: 'Model', es: 'Modelo' };

export const DUPLICATE_HINT: ByLanguage = {
  fr: 'Duplique cette note (sans le « _ » du nom) pour en créer une de cette famille.',
  en: 'Duplicate this note (without the “_” in the name) to make one of this kind.',
  es: 'Duplica esta nota (sin el «_» del nombre) para crear una de este tipo.',
};

export const POSSIBLE_DOMAINS_LABEL: ByLanguage = {
  fr: 'Domaines possibles :',
  en: 'Possible domains:',
  es: 'Dominios posibles:',
};
