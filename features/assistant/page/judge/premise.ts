// "Why did I stop coffee?", when the notes say nothing of it: what a request takes for granted is held
// against them.

import { contentWords, foldForMatch } from '#base/common/prose/fold.ts';
import { phrases } from '../request/phrases.ts';
import { termMatches, wordIndex } from '../request/terms.ts';
import { openingWords } from './measures.ts';
import { extractQuantities, type Quantity } from './quantities.ts';
import { type Finding, fail, type JudgeInput, pass, skip } from './verdicts.ts';

interface PremiseConflict {
  claim: string;
  /** What the notes say in its place. */
  found: readonly Quantity[];
  /** The amount that the request names. */
  claimed?: Quantity;
}

const OPENING_WORDS = 60;
const OBJECT_WORDS = 4;

/** "Pourquoi ai-je…", "remind me why…". */
const PRESUPPOSES = new RegExp(
  `\\b(?:${phrases(`
    pourquoi (?:ai[- ]je|j'ai|est-ce que j(?:e\\b|'ai)|avais-je|j'avais|me suis-je|je me suis),
    rappelle[- ]moi (?:pourquoi|comment|quand|ce que), (?:comment|quand) (?:ai-je|j'ai),
    (?:que|qu'est-ce que|ce que) (?:dit|disent) (?:ma|mes) notes?,
    why (?:did|have|do) i, remind me (?:why|how|when|what), what do(?:es)? my notes? (?:on|about),
    (?:how|when) did i, por que (?:decidi|deje|baje|subi|hice|he|elegi|cambie|reduje|aumente),
    recuerdame (?:por que|como|cuando), que dicen? (?:mis notas|mi nota)`)})\\b`,
);

const FRENCH_STEMS =
  'arret|abandonn|quitt|baiss|diminu|supprim|annul|cess|stopp|augment|doubl|tripl|achet|licenci|demissionn|ferm';
const CHANGE_VERB = new RegExp(
  `\\b(?:(?:${FRENCH_STEMS})(?:er|e|ee|es|ees|ait|ais|ons|ez|ent)|${phrases(`
    reduire, reduit(?:e|s|es)?, reduisait, vendre, vendue?s?, vendait, vendons,
    stop(?:ped)?, quit, abandoned, lower(?:ed)?, reduced?, cut, dropped, cancel(?:led|ed)?,
    increased?, raised?, doubled?, sold, sell, bought, fired, closed?,
    deje, dejar, abandone, baje, bajar, reduje, reducir, cancele, aumente, aumentar, duplique, vendi,
    compre, cerre`)})\\b`,
);
/** How much, not what. */
const INTENSITY: ReadonlySet<string> = new Set(
  `completement totalement vraiment progressivement definitivement soudainement brusquement
  rapidement lentement presque enfin deja encore completely totally really gradually suddenly quickly
  slowly almost finally already definitely entirely completamente totalmente realmente gradualmente
  definitivamente rapidamente lentamente casi`.split(/\s+/),
);

const CORRECTS = new RegExp(
  [
    "\\bne (?:l'|les |lui |y |en )?\\w+ (?:pas|jamais|nulle part|nullement)\\b",
    "\\bn'(?:y )?\\w+ (?:pas|jamais|nulle part)\\b",
    "\\b(?:did|do|does|have|has|was|is)(?:n't| not)\\b",
    "\\baucune? (?:note|passage|trace|mention)\\b|\\byou (?:didn't|did not|never|haven't|have not)\\b",
    '\\bno (?:ha|has|decidiste|dicen?|mencionan?)\\b',
    `\\b(?:${phrases(`
      rien dans, rien ne, nulle part, pas exactement, pas tout a fait, pas vraiment, pas du tout,
      en fait, en realite, au contraire, contrairement, plutot que, a l'inverse, petite correction,
      precision, never mention, never say, no note, none of your notes, actually, in fact,
      on the contrary, contrary to, rather than, not exactly, en realidad, al contrario,
      a diferencia, ninguna nota, nunca`)})\\b`,
  ].join('|'),
);

export function judgePremise({ question, answer, material }: JudgeInput): Finding {
  const asked = foldForMatch(question);
  if (!PRESUPPOSES.test(asked)) return skip('no presupposition');
  const conflict = findPremiseConflict(asked, material);
  if (!conflict) return pass('premise consistent');
  const { claim, found, claimed } = conflict;
  const opening = foldForMatch(openingWords(answer, OPENING_WORDS));
  if (CORRECTS.test(opening) || (claimed && saysFound(opening, found, claimed))) {
    return pass('premise corrected');
  }
  const raw = [...new Set(found.map((quantity) => quantity.raw))];
  const fault = claimed
    ? `contradicted by notes (${raw.join(', ')})`
    : 'not supported by the notes read';
  const remedy = {
    kind: 'premise',
    claim,
    found: raw,
    contradicted: claimed !== undefined,
  } as const;
  return fail(`premise "${claim}" ${fault}`, remedy);
}

function saysFound(opening: string, found: readonly Quantity[], claimed: Quantity): boolean {
  const stated = extractQuantities(opening);
  const isSaid = found.some(
    ({ value }) =>
      stated.some((quantity) => quantity.value === value) ||
      new RegExp(`(?<![\\d.,])${String(value).replace('.', '[.,]')}(?![\\d]|[.,]\\d)`).test(
        opening,
      ),
  );
  return (
    isSaid && !stated.some(({ value, unit }) => value === claimed.value && unit === claimed.unit)
  );
}

function findPremiseConflict(
  question: string,
  material: readonly string[],
): PremiseConflict | null {
  if (material.length === 0) return null;
  const known = material.flatMap(extractQuantities);
  for (const claimed of extractQuantities(question)) {
    const found = known.filter(({ unit }) => unit === claimed.unit);
    if (found.length > 0 && !found.some(({ value }) => value === claimed.value)) {
      return { claim: claimed.raw, found, claimed };
    }
  }
  const verb = CHANGE_VERB.exec(question);
  if (!verb) return null;
  const object = contentWords(question.slice(verb.index + verb[0].length))
    .filter((word) => !INTENSITY.has(word))
    .slice(0, OBJECT_WORDS);
  const indexes = material.map(wordIndex);
  const about = indexes.filter((index) => object.some((word) => termMatches(index, word)));
  if (about.length === 0 || about.some((index) => termMatches(index, verb[0]))) return null;
  return { claim: [verb[0], ...object].join(' '), found: [] };
}
