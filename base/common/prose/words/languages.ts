// Small words by which a language is known, folded. No word stands in two lists of one table.

import type { Language } from '#contract/texts/languages.ts';
import { wordSet } from '../word-lists.ts';

type Words = Readonly<Record<Language, ReadonlySet<string>>>;

/** For running text. */
export const LANGUAGE_WORDS: Words = {
  fr: wordSet(`
    je il ils elle elles nous vous le les une des du au aux ce cet cette ces mon ma mes ton tes sa
    ses notre votre vos leur leurs et ou mais donc car ni qui quoi dont lorsque quand parce puisque
    afin ainsi alors aussi avec sans dans sur sous chez vers pour par pendant depuis avant apres
    selon est sont etait etaient etre ete suis ont avoir avons avez sera serait fait faire peut
    peuvent doit faut pas jamais toujours cependant pourtant encore deja tres trop plus moins
    beaucoup tout tous toutes cela meme chaque`),
  en: wordSet(`
    the and of to is that for with it you are this be not have was from what where how which would
    however therefore whether he she we they his her its our your their them these those there here
    then than when while who whom whose why because since although though but if so such some any
    each every both many much more most other another same very too also just only even still yet
    already always never often again about after before between during through under over into upon
    within without against were been being has had does did can could should will might must cannot
    my in at by an`),
  es: wordSet(`
    el los las del al lo una unos unas por para con sin pero mas muy esta este estos estas esto eso
    ese esa esos esas aquel aquella como cuando donde quien quienes cual cuales cuanto porque aunque
    tambien tampoco siempre nunca despues antes entonces luego mientras durante desde hasta hacia
    segun ya todavia ser estar estan estaba fue fueron eran han hay haber habia tiene tienen tener
    hace hacer puede pueden debe deben sus su nuestro nuestra ellos ellas usted ustedes yo ella algo
    alguien nada nadie todo todos otro otra otros mismo cada mucho muchos poco menos`),
};

/** For commands and questions of a few words. */
export const COMMAND_WORDS: Words = {
  fr: wordSet(`
    avec ce cette cree creer dans des du et fais le les ma mes mon modifie pour qui sur une rends je
    est suis sont quoi quel quelle quels quelles pourquoi comment mais pas ne moi au aux il elle nous
    vous ca cela peux dois merci ou`),
  en: wordSet(`
    an and build create for from make my of the this to with what is are was did do does how why who
    which should would could can i you your it about in that have has please thanks`),
  es: wordSet(`
    con crea del el esta haz las los mi mis para por una como cual donde cuando porque pero muy sobre
    yo estoy eres puedes tengo dije decia gracias hola`),
};

/** With which a command begins, accents kept: "resume" is no French verb. */
export const COMMAND_VERBS: Words = {
  fr: wordSet(`
    relie résume crée fais écris explique retiens trouve montre cherche donne ouvre lis liste ajoute
    génère rédige dis rappelle`),
  en: wordSet(`
    summarize summarise link connect create make write explain remember find show give open list add
    generate draft tell`),
  es: wordSet(`
    relaciona conecta haz escribe explica recuerda encuentra busca muestra dame abre lista añade
    agrega genera redacta dime`),
};
