// "Réponds à ce mail :", and then the mail: what is wanted stands in one line, and the rest is somebody
// else's words.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { phrases } from './phrases.ts';

const POINTS_TO_TEXT = new RegExp(
  `\\b(?:${phrases('ci-dessus, ci-dessous, above, below, arriba, abajo')})\\b`,
);
const NAMES_TEXT = new RegExp(
  `\\b(?:${phrases('ce, cet, cette, le, the, this, este, esta, el')}) (?:${phrases(`
    mail, e-mail, email, courriel, message, texte, lettre, article, letter, text, correo, mensaje, texto,
    carta, articulo`)})\\b`,
);
/** "Corrige le texte", and in the next line "et fais-en une page": so few are all the user's own. */
const FEW_LINES = 3;

/** The line of a request that tells what to do with the text around it; else all of it. */
export function instructionOf(text: string): string {
  const lines = text.split('\n').filter((line) => line.trim());
  const [first = '', last = ''] = [lines[0], lines.at(-1)];
  if (lines.length < 2) return text;
  const isInstruction = (line: string) => {
    const folded = foldForMatch(line);
    const isFollowed = lines.length > FEW_LINES || folded.trimEnd().endsWith(':');
    return POINTS_TO_TEXT.test(folded) || (isFollowed && NAMES_TEXT.test(folded));
  };
  if (isInstruction(first)) return first;
  return isInstruction(last) ? last : text;
}
