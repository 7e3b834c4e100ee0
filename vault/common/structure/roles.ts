// What a folder is for, told by its name in French, English or Spanish.

import { stripNumbers } from './names.ts';

export type FolderRole = keyof typeof FOLDER_ROLE_PATTERNS;

/** Whole names without regard to case. A name may fit several roles: the first one holds. */
const FOLDER_ROLE_PATTERNS = {
  inbox: /^(?:_?inbox|captur[ea]|bandeja|entrada|bo[iî]te(?:[^a-z0-9_].*)?)$/i,
  projects:
    /^(?:projects?|projets?|proyectos?|work|projets? actifs?|active projects?|proyectos? activos?)$/i,
  areas: /^(?:[aá]reas?|domaines?|domains?|dominios?)$/i,
  resources: /^(?:ress?ources?|recursos?|r[eé]f[eé]rences?|referencias?)$/i,
  archive: /^(?:_?archives?|archivos?|(?:archives?|archivos?)\b[\s\d-]*)$/i,
  knowledge: /^(?:knowledge|connaissances?|conocimientos?)$/i,
  journal: /^(?:journal|journaux|diary|diario|daily|dailies|daily[-_ ]notes)$/i,
  notes: /^(?:notes?|notas?|slipbox|zettelkasten|zettel)$/i,
  index: /^(?:index|[ií]ndices?|mocs?|maps?)$/i,
  topics: /^(?:sujets?|topics?|temas?|th[eè]mes?)$/i,
  sources: /^(?:sources?|fuentes?)$/i,
  courses: /^(?:cours|courses?|cursos?|mati[eè]res?|subjects?|materias?)$/i,
  revisions: /^(?:r[eé]visions?|repasos?|reviews?|examens?|exams?|ex[aá]menes|fiches?)$/i,
  ideas: /^(?:id[eé]es?|ideas?)$/i,
  drafts: /^(?:brouillons?|drafts?|borradores?)$/i,
  published: /^(?:publi[eé]e?s?|published|publicados?)$/i,
  permanent: /^permanent(?:es?)?$/i,
  literature: /^(?:litt[eé]rature|literature|literatura)$/i,
  personal: /^(?:vie perso|vie personnelle|personal|personal life|vida personal)$/i,
  nextActions: /^(?:next actions?|prochaines? actions?|pr[oó]ximas? acciones?)$/i,
  waiting: /^(?:waiting|waiting for|en attente|en espera)$/i,
  someday:
    /^(?:someday|someday[-_ ]maybe|un[-_ ]jour|un[-_ ]jour[-_ ]peut[-_ ][eê]tre|alg[uú]n[-_ ]d[ií]a)$/i,
  summaries: /^(?:synth[eè]ses?|summary|summaries|s[ií]ntesis)$/i,
  questions:
    /^(?:questions?|preguntas?|questions? ouvertes?|open questions?|preguntas? abiertas?)$/i,
  evergreen: /^(?:(?:notes |notas )?evergreen|evergreen notes|notes permanentes)$/i,
  flashcards: /^flashcards?$/i,
  decisions:
    /^(?:d[eé]cisions?|decisiones|journal de d[eé]cisions?|decision log|decision journal)$/i,
  theses: /^(?:th[eè]ses?|thesis|tesis)$/i,
  attachments: /^(?:attachments?|assets|pi[eè]ces[-_ ]jointes|adjuntos|media|images?)$/i,
  templates: /^(?:templates?|mod[eè]les?|plantillas?)$/i,
} as const;

const ROLES = Object.entries(FOLDER_ROLE_PATTERNS) as [FolderRole, RegExp][];

/** `name` is one segment of a path, with or without its emoji and number. */
export function folderRoleOf(name: string | null | undefined): FolderRole | null {
  if (!name) return null;
  const whole = name.normalize('NFC'); // some disks keep accents apart from their letters
  const names = [whole, stripNumbers(whole)];
  const found = ROLES.find(([, pattern]) => names.some((name) => pattern.test(name)));
  return found?.[0] ?? null;
}

/** The highest folder for `role` on the way to one of `paths`; a folder's own path ends with a slash. */
export function findFolderFor(role: FolderRole, paths: readonly string[]): string | undefined {
  const known = new Map<string, boolean>(); // there are far fewer names than notes
  const isMeant = (name: string) => {
    if (!known.has(name)) known.set(name, folderRoleOf(name) === role);
    return known.get(name)!;
  };
  let found: string[] | undefined;
  for (const path of paths) {
    const folders = path.split('/').slice(0, -1);
    const at = folders.findIndex(isMeant);
    if (at >= 0 && (!found || at + 1 < found.length)) found = folders.slice(0, at + 1);
  }
  return found?.join('/');
}

/** True for folders that hold no notes of their own: hidden ones, attachments and templates. */
export function isAuxiliaryFolderName(name: string | null | undefined): boolean {
  const role = folderRoleOf(name);
  return /^\s*[._]/.test(name ?? '') || role === 'attachments' || role === 'templates';
}
