// Models like to say that they cannot touch the user's notes. Here they can: such sentences are found,
// and taken out if they come again.

import { foldForMatch } from '#base/common/prose/fold.ts';

export const DENIAL_CORRECTION =
  "CORRECTION : ta réponse dit que tu ne peux pas lire ou modifier les notes de l'utilisateur. C'est faux : à ce tour tu peux préparer un changement, qu'il voit et applique en un clic. Réécris ta réponse sans cette affirmation, sans promettre ce qui n'est pas affiché ; s'il manque un détail, demande-le.";

const NOTES =
  '(?:notes?|fichiers?|vault|coffre|documents?|disque|contenu|texte|directement|files?|disk|directly|notas?|archivos?|boveda|documentos?|directamente)';

const DENIALS = [
  `je (?:ne )?(?:peux|pourrais?|sais|saurais) (?:pas|plus)\\b.{0,60}\\b(?:modifier|editer|ecrire|reecrire|toucher|changer|acceder|lire|enregistrer|sauvegarder|appliquer)\\b.{0,60}\\b${NOTES}`,
  `je n'ai (?:pas|aucune?) (?:d'|de |l'|la |les? )?(?:acces|mains?|possibilite|capacite|droits?|moyens?|outils?)\\b.{0,60}\\b(?:${NOTES}|ecrire|modifier|editer)`,
  'pas (?:de mains?|les mains?)',
  'je ne suis pas en mesure de (?:modifier|ecrire|editer|toucher|changer)',
  `impossible (?:pour moi )?(?:d'(?:editer|ecrire|acceder)|de (?:modifier|toucher|changer)\\b.{0,40}\\b${NOTES})`,
  '(?:acces|mode) (?:en )?lecture seule|je suis en lecture seule',
  `i (?:can't|cannot|can not|am unable to|am not able to|won't be able to|have no way to|(?:don't|do not) have the ability to)\\b.{0,40}\\b(?:edit|modify|write|change|update|access|touch|save|alter|rewrite|read)\\b.{0,50}\\b${NOTES}`,
  `i (?:don't|do not) have (?:any )?(?:(?:write )?access|permission|hands|the tools?)\\b.{0,50}\\b(?:${NOTES}|edit|modify|write)`,
  'no hands|read-only access|i only have read',
  `no (?:puedo|podre|podria|soy capaz de)\\b.{0,40}\\b(?:editar|modificar|escribir|cambiar|acceder|tocar|guardar|reescribir|leer)\\b.{0,50}\\b${NOTES}`,
  `no tengo (?:acceso|la capacidad|permiso|manos|forma|herramientas?)\\b.{0,50}\\b(?:${NOTES}|editar|modificar|escribir)`,
  'sin manos|acceso de solo lectura',
];
const DENIAL = new RegExp(`\\b(?:${DENIALS.join('|')})\\b`);

/** True things that look alike: the header, pictures, other programs, a yes that is missing. */
const EXCEPTION = new RegExp(
  `\\b(?:${[
    'en-tete|entete|frontmatter|metadonnees?|header|metadata|encabezado|metadatos',
    'pdf|images?|videos?|audio',
    '(?:hors|en dehors) (?:d[eu] )?(?:(?:ton|votre|ce|du) )?(?:vault|coffre)',
    'outside (?:(?:your|the|this) )?vault|fuera de (?:(?:tu|la|esta) )?boveda',
    'sans (?:ta|votre|ton) (?:validation|accord|clic|approbation)',
    'without your (?:approval|validation|ok|click)|sin tu (?:aprobacion|validacion|clic)',
    'clique|click|haz clic|appliquer|aplicar|apply',
    'autre (?:application|appli|logiciel)|another app|otra aplicacion',
  ].join('|')})\\b`,
);

const SENTENCE_END = /(?<=[.!?…])\s+/;

export function deniesNoteAccess(answer: string): boolean {
  return answer.split('\n').some((line) => line.split(SENTENCE_END).some(isDenial));
}

export function stripNoteAccessDenials(answer: string): string {
  return answer
    .split('\n')
    .map((line) =>
      line
        .split(SENTENCE_END)
        .filter((sentence) => !isDenial(sentence))
        .join(' ')
        .trimEnd(),
    )
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

function isDenial(sentence: string): boolean {
  const folded = foldForMatch(sentence);
  return DENIAL.test(folded) && !EXCEPTION.test(folded);
}
