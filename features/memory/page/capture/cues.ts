// The phrases by which people correct, prefer, decide and report. All are folded, as
// `foldToPhrases` does it.

import { phraseList } from '#base/common/prose/word-lists.ts';

export const CORRECTIONS = phraseList(`
  c est faux, c est pas ca, ce n est pas ca, pas comme ca, tu te trompes, tu t es trompe,
  je t avais dit, je t ai deja dit, ce n est pas ce que j ai demande, c est pas ce que j ai demande,
  tu as mal compris, that s wrong, thats wrong, not what i asked, you got it wrong,
  i already told you, eso es falso, no es eso, te equivocas, te has equivocado, ya te lo dije,
  ya te lo he dicho, no es lo que pedi, has entendido mal`);
export const PREFERENCES = phraseList(`
  je prefere, je prefererais, je veux toujours, reponds toujours, reponds moi toujours,
  toujours en francais, toujours en anglais, ne me propose plus, ne me montre plus,
  ne me suggere plus, plus jamais de, i prefer, always answer, always reply, never suggest,
  stop suggesting, prefiero, preferiria, responde siempre, respondeme siempre, no me propongas mas,
  no me muestres mas, no me sugieras mas`);
export const OUTCOMES = phraseList(`
  ca a marche, ca n a rien change, ca n a rien donne, ca a rien donne, ca a bien marche,
  ca a pas marche, ca n a pas marche, au final ca a, resultat, depuis que j ai, depuis qu on a,
  ca a fini par, ca a echoue, ca a paye, it worked, it didn t work, it did not work, no change,
  nothing changed, turned out, ended up, ha funcionado, no funciono, funciono bien,
  no ha cambiado nada, no cambio nada, ha valido la pena, desde que`);

/** What follows happened before: a report, not a decision. */
export const SINCE = phraseList(`
  depuis que j ai, depuis que je, depuis qu on a, depuis qu on, apres avoir, maintenant que j ai,
  since i, since we, after i, now that i, desde que, despues de haber, ahora que`);
export const TENTATIVE = phraseList(`
  je pense que, je crois que, peut etre, sans doute, probablement, j hesite, je pencherais,
  je pencherai, a priori, i think, i guess, maybe, probably, leaning towards,
  creo que, pienso que, quizas, tal vez, probablemente`);
export const FIRM = phraseList(`
  c est decide, c est acte, c est tranche, definitivement, sans hesiter, sans retour,
  une bonne fois pour toutes, it s settled, its settled, definitely, for good, no going back,
  esta decidido, definitivamente, sin dudarlo, de una vez por todas`);
export const CHANGES_OF_MIND = phraseList(`
  finalement, en fait, je reviens sur, je change d avis, j ai change d avis, au final,
  contrairement a ce que, plus finalement, actually, i changed my mind, on second thought,
  scratch that, finalmente, al final, en realidad,
  he cambiado de opinion, cambie de opinion, pensandolo bien`);

export const FAILURES = phraseList(`
  ca n a rien change, ca n a rien donne, ca a rien donne, ca a pas marche, ca n a pas marche,
  ca a echoue, aucun effet, sans effet, c etait une erreur, didn t work, did not work, no change,
  nothing changed, was a mistake, no ha funcionado, no funciono, no ha cambiado nada, no cambio nada,
  fue un error`);
export const SUCCESSES = phraseList(`
  ca a marche, ca a bien marche, ca a paye, c etait la bonne, aucun regret, je ne regrette pas,
  it worked, worked well, paid off, no regrets, funciono bien,
  ha funcionado bien, ha valido la pena, no me arrepiento`);
export const MIXED = phraseList(`
  en partie, a moitie, mitige, oui et non, pas vraiment mais, partly, mixed, sort of,
  a medias, si y no`);
