// What Orvane counts as a tag, for questions about tags: models know it from other applications.

const NAMES_TAGS =
  /(?:^|[\s«"'(])(?:tags?|[eé]tiquettes?|etiquetas?)(?![\p{L}\p{N}_])|(?:^|\s)#[\p{L}\p{N}_-]{2}/iu;

const EXPLANATION =
  "CE QUE ORVANE FAIT DES TAGS : les tags d'une note sont ceux de son en-tête --- (le bloc « Propriétés » en tête de la note, que l'utilisateur modifie lui-même). Kivo ne peut ni modifier cet en-tête ni proposer de le modifier. Un #mot écrit dans le corps d'une note n'est pas compté comme un tag par Orvane.";

/** Null for a question about anything else. */
export function tagsExplanation(question: string): string | null {
  return NAMES_TAGS.test(question) ? EXPLANATION : null;
}
