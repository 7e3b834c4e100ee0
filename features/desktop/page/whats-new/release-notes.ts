// What each release brought, newest first. A release adds its entry at the top.

import type { Language } from '#contract/texts/languages.ts';
import { changelogHighlights, type ReleaseEntry } from '#features/first-run/page/tables.ts';

/**
 * The versions are compared number by number and the date is shown as written, so neither is
 * checked or reformatted here.
 */
export interface ReleaseNote extends ReleaseEntry {
  /** As 2026-12-24. */
  date: string;
  /** Never shown, and skipped by whoever reads the table. */
  silent?: true;
}

/**
 * The order matters: nothing sorts this table, and the functions below take the first fitting
 * entry for the newest. An entry put further down would be passed over in favour of an older one.
 * The three languages list the same points in the same order.
 */
export const RELEASE_NOTES: readonly ReleaseNote[] = [
  {
    version: '0.1.0',
    date: '2026-12-24',
    highlights: {
      fr: [
        'Tes notes forment un univers : chaque dossier est une région, chaque note une lumière.',
        'Un éditeur qui ressemble à la page lue, avec tableaux, formules et diagrammes.',
        'Chaque changement est noté sur ta machine et peut être repris.',
        'Les liens suivent les notes que tu renommes ou déplaces.',
        'Ctrl+K mène à chaque note et à chaque commande.',
        'Kivo répond à partir de tes notes, et n’y change rien sans ton accord.',
        '« Aujourd’hui » est ta page, à agencer comme tu veux.',
        'Un rituel de quelques minutes et des cartes ramènent ce que tu allais oublier.',
        'Un PDF, un lien ou un texte devient des notes reliées qui citent leur source.',
        'Un passage devient un schéma, avec ses seuls mots et chiffres.',
        'Ta bibliothèque réunit tes sources, et leurs auteurs répondent à partir de tes notes.',
        'La revue montre les notes à ranger, à relier ou à fusionner, et celles qui se contredisent.',
      ],
      en: [
        'Your notes form a universe: each folder is a region, each note a light.',
        'An editor that looks like the page you read, with tables, formulas and diagrams.',
        'Every change is recorded on your machine and can be taken back.',
        'Links follow the notes that you rename or move.',
        'Ctrl+K leads to every note and every command.',
        'Kivo answers from your notes, and changes nothing in them unless you agree.',
        '“Today” is your page, arranged as you like.',
        'A ritual of a few minutes and flashcards bring back what you were about to forget.',
        'A PDF, a link or a text becomes linked notes that cite their source.',
        'A passage becomes a drawing, with its own words and numbers only.',
        'Your library brings your sources together, and their authors answer from your notes.',
        'The review shows notes to file, link or merge, and those that contradict each other.',
      ],
      es: [
        'Tus notas forman un universo: cada carpeta es una región, cada nota una luz.',
        'Un editor que se parece a la página que lees, con tablas, fórmulas y diagramas.',
        'Cada cambio se anota en tu equipo y se puede deshacer.',
        'Los enlaces siguen a las notas que renombras o mueves.',
        'Ctrl+K lleva a cada nota y a cada comando.',
        'Kivo responde a partir de tus notas, y no cambia nada en ellas sin tu permiso.',
        '«Hoy» es tu página, organizada como quieras.',
        'Un ritual de unos minutos y tarjetas te devuelven lo que ibas a olvidar.',
        'Un PDF, un enlace o un texto se convierte en notas enlazadas que citan su fuente.',
        'Un pasaje se convierte en un esquema, solo con sus palabras y cifras.',
        'Tu biblioteca reúne tus fuentes, y sus autores responden a partir de tus notas.',
        'La revisión muestra notas que ordenar, enlazar o fusionar, y las que se contradicen.',
      ],
    },
  },
];

/** Above 0 when `a` is newer than `b`. A part that is missing counts as 0. */
export function compareReleaseVersions(a: string, b: string): number {
  // Parts are compared as numbers, so 1.10.0 is newer than 1.9.3, which a comparison of texts
  // would turn round. parseInt stops at the first character that is no digit: '0-beta' counts as
  // 0, and a part that starts with a letter, such as 'v1', counts as 0 too.
  const [left, right] = [a, b].map((version) =>
    version.split('.').map((part) => Number.parseInt(part, 10) || 0),
  ) as [number[], number[]];
  // Runs to the end of the longer version, so 1.2.1 is newer than 1.2, while 1.2 and 1.2.0 are
  // equal. The first part that differs decides.
  for (let at = 0; at < Math.max(left.length, right.length); at++) {
    const difference = (left[at] ?? 0) - (right[at] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/** Newest first. Whoever has seen no version yet has missed nothing. */
function unreadChangelogEntries(
  lastSeen: string | null,
  notes = RELEASE_NOTES,
): readonly ReleaseNote[] {
  // Null means that no version was ever recorded, as opposed to an old one: such a user gets no
  // news at all instead of the whole history.
  if (lastSeen === null) return [];
  // Strictly newer only. With 0.1.0 in the table, a last seen 0.0.9 gives that entry, while 0.1.0
  // gives none. The filter keeps the order of the table.
  return notes.filter(
    ({ version, silent }) => !silent && compareReleaseVersions(version, lastSeen) > 0,
  );
}

/**
 * Gives the newest unread release, not the one that follows lastSeen: somebody who skipped three
 * releases gets the last of them. Undefined when nothing is unread.
 */
export function nextUnreadChangelogEntry(
  lastSeen: string | null,
  notes = RELEASE_NOTES,
): ReleaseNote | undefined {
  return unreadChangelogEntries(lastSeen, notes)[0];
}

/**
 * Pays no heed to what was seen, so it can show the news again on request. Undefined when the
 * table is empty or holds silent entries only.
 */
export function latestChangelogEntry(notes = RELEASE_NOTES): ReleaseNote | undefined {
  return notes.find(({ silent }) => !silent);
}

/** For those who only read them, newest first. */
export function releasesIn(language: Language) {
  // Copies only what a reader needs: the silent mark is dropped, and the highlights are reduced
  // from all languages to the ones that changelogHighlights picks for this one.
  return RELEASE_NOTES.filter(({ silent }) => !silent).map((note) => ({
    version: note.version,
    date: note.date,
    highlights: changelogHighlights(note, language),
  }));
}
