// Why an edit is refused, in words that let a model correct its call.

export const EDIT_LIMITS = {
  maxOps: 12,
  /** Characters other than white space that a quoted passage needs. */
  minAnchorChars: 8,
  /** Of a whole line: lists and tables have short ones. */
  minLineChars: 4,
  maxAnchorChars: 4000,
  /** Of all texts that are put in. */
  maxContentChars: 40_000,
  maxNoteChars: 512 * 1024,
  nearestChars: 160,
  removesMostRatio: 0.5,
  largeRemovalChars: 2000,
  wholeBodyRatio: 0.9,
  maxCountedOccurrences: 9,
} as const;

/** Addressed to the model, so that it can correct its call. */
const EDIT_ERROR_TEXTS = {
  bad_operations:
    'operations doit être une liste JSON : [{"op":"replace","find":"…","replace":"…"}], ops replace | insert_after | append | replace_section',
  too_many_operations: `au plus ${EDIT_LIMITS.maxOps} opérations par proposition`,
  anchor_too_short: `le passage cité est trop court pour être unique — copie au moins ${EDIT_LIMITS.minAnchorChars} caractères de la note`,
  anchor_not_found:
    'ce passage n’existe pas MOT POUR MOT dans la note — recopie-le exactement depuis la note',
  anchor_ambiguous:
    'ce passage apparaît plusieurs fois dans la note — cite un passage plus long, qui n’y apparaît qu’une fois',
  heading_not_found: 'aucun titre de section ne porte ce nom — utilise un titre existant',
  heading_ambiguous:
    'plusieurs sections portent ce titre — précise son niveau (## ou ###) ou utilise replace avec un passage unique',
  frontmatter_protected:
    'l’en-tête --- (métadonnées) est géré par Orvane — modifie seulement le corps de la note',
  overlapping_operations: 'deux opérations touchent le même texte — fusionne-les en une seule',
  no_change: 'ces opérations ne changent rien à la note',
  content_too_large: `contenu trop long (au plus ${EDIT_LIMITS.maxContentChars} caractères ajoutés)`,
  content_unseen:
    'cette opération retire du texte que tu n’as pas vu (la note est plus longue que ce qui t’a été montré) — cible un passage visible',
  note_too_large: 'note trop longue pour une modification ciblée',
  invalid_frontmatter:
    'l’en-tête --- de cette note est illisible — Orvane ne la modifie pas tant qu’il n’est pas réparé (bouton Réparer en tête de note)',
} as const;

export type EditErrorCode = keyof typeof EDIT_ERROR_TEXTS;

export interface EditError {
  code: EditErrorCode;
  /** The operation to blame, from 0. */
  opIndex?: number;
  detail?: string;
}

export type EditOutcome<Value> = { ok: true; value: Value } | { ok: false; error: EditError };

/** Thrown inside; `parseEditOperations` and `applyEditOperations` answer its `error`. */
export class EditRefusal extends Error {
  readonly error: EditError;
  constructor(code: EditErrorCode, detail?: string, opIndex?: number) {
    super(code);
    this.error = {
      code,
      ...(opIndex !== undefined && { opIndex }),
      ...(detail !== undefined && { detail }),
    };
  }
}

export function outcomeOf<Value>(attempt: () => Value): EditOutcome<Value> {
  try {
    return { ok: true, value: attempt() };
  } catch (error) {
    if (error instanceof EditRefusal) return { ok: false, error: error.error };
    throw error;
  }
}

export function describeEditError({ code, opIndex, detail }: EditError): string {
  const operation = opIndex === undefined ? '' : ` (opération ${opIndex + 1})`;
  return `${code}${operation} — ${EDIT_ERROR_TEXTS[code]}${detail ? describeDetail(code, detail) : ''}`;
}

function describeDetail(code: EditErrorCode, detail: string): string {
  if (code === 'anchor_not_found') return ` — passage le plus proche : « ${detail} »`;
  if (code === 'anchor_ambiguous') return ` — ${detail} occurrences`;
  return code === 'heading_not_found' ? ` — titres : ${detail}` : '';
}
