// The note that greets somebody in the universe that an interview made.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Provides the file name, title, paragraphs and import report of a greeting note, so these strings
 * end up as content on disk and not just as labels. The file name itself varies by language and
 * must keep its `.md` ending and stay valid as a file name. The report lines share `{{n}}` but
 * count different things: notes copied, other files brought along, the limit reached, files left
 * behind, and failures. `youWrote` and `reportLeft` end in a colon because something is meant to
 * follow them. “Orvane — Guide” stays untranslated in all languages, as in the proposal texts,
 * whereas the “_Model” name is translated.
 */
export const WELCOME_NOTE_TEXTS = {
  'interview.welcome.file': { fr: 'Bienvenue.md', en: 'Welcome.md', es: 'Bienvenida.md' },
  'interview.welcome.title': {
    fr: 'Bienvenue dans « {{name}} »',
    en: 'Welcome to “{{name}}”',
    es: 'Te damos la bienvenida a «{{name}}»',
  },
  'interview.welcome.intro': {
    fr: 'Cet univers a été créé à partir de tes réponses. Dépose tout dans « {{inbox}} » : le système range, relie et te remonte ce qui compte.',
    en: 'This universe was made from your answers. Drop everything into “{{inbox}}”: the system files it, links it and brings back what matters.',
    es: 'Este universo se ha creado a partir de tus respuestas. Suelta todo en «{{inbox}}»: el sistema lo ordena, lo enlaza y te trae de vuelta lo que cuenta.',
  },
  'interview.welcome.domains': {
    fr: 'Tes domaines : {{list}}.',
    en: 'Your fields: {{list}}.',
    es: 'Tus ámbitos: {{list}}.',
  },
  'interview.welcome.youWrote': {
    fr: 'Tu as écrit, à l’entretien :',
    en: 'You wrote, in the interview:',
    es: 'Escribiste, en la entrevista:',
  },
  'interview.welcome.importTitle': { fr: 'Import', en: 'Import', es: 'Importación' },
  'interview.welcome.models': {
    fr: 'Chaque dossier de travail contient une note « _Modèle » : la forme d’une note de cette famille. Duplique-la pour créer une note de cette famille.',
    en: 'Each working folder holds a “_Model” note: the shape of a note of this kind. Duplicate it to make one.',
    es: 'Cada carpeta de trabajo contiene una nota «_Modelo»: la forma de una nota de esa familia. Duplícala para crear una.',
  },
  'interview.welcome.starter': {
    fr: 'Le dossier « Orvane — Guide » explique la méthode en sept notes. Supprime-le quand tu n’en as plus besoin.',
    en: 'The folder “Orvane — Guide” explains the method in seven notes. Delete it when you no longer need it.',
    es: 'La carpeta «Orvane — Guide» explica el método en siete notas. Bórrala cuando ya no la necesites.',
  },
  'interview.welcome.reportFiles': {
    fr: '{{n}} notes copiées dans « {{folder}} », sans modification',
    en: '{{n}} notes copied into “{{folder}}”, unchanged',
    es: '{{n}} notas copiadas en «{{folder}}», sin cambios',
  },
  'interview.welcome.reportOthers': {
    fr: '{{n}} images et autres fichiers venus avec elles, au même endroit',
    en: '{{n}} pictures and other files that came with them, to the same place',
    es: '{{n}} imágenes y otros archivos que vinieron con ellas, al mismo lugar',
  },
  'interview.welcome.reportMore': {
    fr: 'L’ancien dossier en contient d’autres : seules les {{n}} premières notes sont venues, le reste y est toujours',
    en: 'The old folder holds more: only the first {{n}} notes came along, the others are still there',
    es: 'La carpeta antigua contiene más: solo vinieron las primeras {{n}} notas, las demás siguen allí',
  },
  'interview.welcome.reportLeft': {
    fr: '{{n}} fichiers restés dans l’ancien dossier :',
    en: '{{n}} files that stayed in the old folder:',
    es: '{{n}} archivos que se quedaron en la carpeta antigua:',
  },
  'interview.welcome.reportErrors': {
    fr: '{{n}} notes n’ont pas pu être copiées',
    en: '{{n}} notes could not be copied',
    es: '{{n}} notas no se pudieron copiar',
  },
} as const satisfies Texts;
