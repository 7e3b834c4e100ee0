// The Council: one question, read through three mental models, and the readings as one text. Here are
// its choices, its prompts and its notes; `page/council/run.ts` asks the models.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { foldLetters, plainSlug } from '#base/common/prose/letters.ts';
import { listOf, recordOf } from '#base/common/records.ts';
import type { Language } from '#contract/texts/languages.ts';
import { extractJsonLenient } from '#features/models/common/json-lenient.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import { quoteYamlScalar } from '#vault/common/header/fields.ts';
import { topicOf } from './hand-off.ts';
import type { Firmware } from './models.ts';
import { type ChatRole, mentalModelRole, mentalModelRoleId } from './roles.ts';

/**
 * The router prompt and both ways of choosing take the number from here. The one-liner of the
 * Council's chat role writes its 3 as plain text, so it has to be changed along with this.
 */
export const COUNCIL_MODEL_COUNT = 3;
/**
 * A length that the reading prompt asks for. Nothing here cuts an answer that runs over.
 */
const COUNCIL_READING_WORDS = 300;
/**
 * Built by the same function as the role ids of the models, so 'council' must not be the id of a
 * model.
 */
export const COUNCIL_ROLE_ID = mentalModelRoleId('council');

export interface ModelName {
  id: string;
  name: string;
}

export interface CouncilReading extends ModelName {
  text: string;
}

/**
 * The first of `models` has a special part: a note of kind 'reading' names it as the reader.
 * `madeFrom` is not written by `councilNoteMarkdown`, whose type leaves it out.
 */
export interface CouncilNoteRequest {
  question: string;
  models: readonly ModelName[];
  body: string;
  kind: 'reading' | 'synthesis';
  /** Notes that stand behind the question. */
  madeFrom: readonly string[];
}

interface Prompt {
  system: string;
  user: string;
}

/** Ids of models, the first choice first. */
export function pickCouncilModels(
  routerText: string | null,
  question: string,
  catalogue: readonly Firmware[],
): { proposals: string[]; source: 'llm' | 'keywords' } {
  // Null and an empty answer both skip the parsing and lead to the search by words. The two
  // sources are never mixed: a router that names one known model gives a Council of one.
  const proposals = routerText ? parseRouterAnswer(routerText, catalogue) : [];
  if (proposals.length > 0) return { proposals, source: 'llm' };
  return { proposals: keywordRouteFirmwares(question, catalogue), source: 'keywords' };
}

function parseRouterAnswer(text: string, catalogue: readonly Firmware[]): string[] {
  const known = new Set(catalogue.map(({ id }) => id));
  // Repeats and unknown ids go before the cut to three; cutting first would let an invented id
  // take the seat of a real one. An entry without an id becomes the word 'undefined' and drops out
  // like any other unknown id.
  const idsIn = (entries: unknown) => {
    const ids = listOf(entries).map((entry) => String(recordOf(entry).id).trim());
    return [...new Set(ids)].filter((id) => known.has(id)).slice(0, COUNCIL_MODEL_COUNT);
  };
  // Tells the extractor which lists are worth taking: those with at least one known id.
  const accept = (entries: unknown) => idsIn(entries).length > 0;
  return idsIn(extractJsonLenient(text, 'array', { wrapperKeys: ['proposals'], accept }));
}

/**
 * Written without accents ('etre', 'tres') because they are compared with folded words. An
 * accented entry would never match.
 */
const ROUTER_STOP_WORDS = new Set(
  `les des une uns avec pour dans sur par que qui quoi dont mais donc car est sont etre avoir fait faire
  plus moins tres bien tout tous toute cette ces son ses mon mes ton tes leur leurs nous vous ils elle
  elles comment pourquoi quand the and for with that this from have has was were are you your our their
  what why how when los las una unos unas por para con como porque cuando sus del`.split(/\s+/),
);
const SHORTEST_WORD = 3;

/** The best by their words, however few those are: there is always a Council. */
function keywordRouteFirmwares(question: string, catalogue: readonly Firmware[]): string[] {
  // Sets make a repeated word count once, so saying 'risque' three times does not weigh more.
  const words = new Set(wordsOf(question)).difference(ROUTER_STOP_WORDS);
  // Also drops the empty strings that `wordsOf` leaves at the edges of a text.
  const asked = [...words].filter((word) => word.length >= SHORTEST_WORD);
  // Each asked word earns a field's weight once per field that holds it as a whole word. A word
  // found in the keywords and the name gives 3 + 3 = 6; two words found only in the `when` lines
  // give 2 + 2 = 4.
  const score = ({ keywords = '', name, oneLiner, when, category }: Firmware) => {
    const fields = [
      [keywords, 3],
      [name, 3],
      [oneLiner, 2],
      [when.join(' '), 2],
      [category, 1],
    ] as const;
    return fields.reduce((sum, [text, weight]) => {
      const held = new Set(wordsOf(text));
      return sum + weight * asked.filter((word) => held.has(word)).length;
    }, 0);
  };
  // Sorting works on the mapped copy, so the catalogue keeps its order. The sort is stable: equal
  // scores, even all 0, stay in catalogue order.
  return catalogue
    .map((model) => ({ id: model.id, score: score(model) }))
    .sort((a, b) => b.score - a.score)
    .slice(0, COUNCIL_MODEL_COUNT)
    .map(({ id }) => id);
}

function wordsOf(text: string): string[] {
  // Letters are folded first, since the pattern knows only a to z and digits: an unfolded
  // 'décision' would break into 'd' and 'cision'.
  return foldLetters(text).split(/[^a-z0-9]+/);
}

/**
 * The answer asked for here is what `parseRouterAnswer` reads, so the key `proposals` and the
 * field `id` must change in both. The 'why' is requested but not read there.
 */
export function firmwareRouterPrompt(
  question: string,
  catalogue: readonly Firmware[],
  language: Language,
): Prompt {
  return {
    system: [
      `Tu es un routeur de modèles mentaux. On te donne une question et un catalogue : choisis les ${COUNCIL_MODEL_COUNT} modèles qui éclairent le plus cette question précise, pas les ${COUNCIL_MODEL_COUNT} plus célèbres.`,
      "Un modèle est pertinent quand son angle change ce que la personne verrait sans lui. Préfère trois angles différents à trois variantes d'un même angle.",
      'Réponds uniquement par cet objet JSON, sans texte autour et sans bloc de code : {"proposals":[{"id":"<id exact du catalogue>","why":"<une seule phrase>"}]}',
      `Exactement ${COUNCIL_MODEL_COUNT} entrées. Chaque "id" est recopié du catalogue caractère pour caractère, jamais inventé.`,
      '"why" dit en une phrase ce que ce modèle révèle de cette question, pas une définition générale du modèle.',
      outputLanguageDirective(language),
    ].join('\n\n'),
    user: `CATALOGUE :\n${firmwareCatalogueBlock(catalogue)}\n\nQUESTION :\n${question.trim()}`,
  };
}

/**
 * Each reading is asked with one model's role and the bare question, and knows nothing of the
 * other readings.
 */
export function firmwareReadingPrompt(
  model: Firmware,
  question: string,
  language: Language,
): Prompt {
  return {
    system: [
      mentalModelRole(model).systemPromptAddendum,
      `FORMAT — ${COUNCIL_READING_WORDS} mots au plus, sans préambule, sans « voici » et sans résumé final. De trois à cinq courts paragraphes ou puces, chacun avec une seule idée que ce modèle fait apparaître.`,
      "Tu n'es pas neutre : tu es ce modèle mental. Dis ce qu'il rend visible, même quand c'est inconfortable. S'il ne convient pas à la question, dis-le en une ligne au lieu de le forcer.",
      outputLanguageDirective(language),
    ].join('\n\n'),
    user: question.trim(),
  };
}

export function councilSynthesisPrompt(
  question: string,
  readings: readonly CouncilReading[],
  language: Language,
): Prompt {
  // The heading carries the model's name, which the synthesis needs to attribute an angle.
  const texts = readings.map(({ name, text }) => `### Lecture — ${name}\n\n${text}`);
  return {
    system: [
      "Tu reçois une question et les lectures qu'en ont faites plusieurs modèles mentaux distincts. Écris UNE synthèse, pas des résumés mis bout à bout.",
      "Règle d'attribution : chaque fois que tu reprends un angle, nomme le modèle dont il vient, sous la forme « vu par <Nom du modèle> : … ». Une synthèse sans attribution est un échec.",
      'Structure en trois temps : où les modèles convergent ; où ils se contredisent, en nommant la contradiction au lieu de la lisser ; ce que cela implique concrètement pour la personne qui a posé la question.',
      'Pas de préambule, pas de commentaire sur les modèles eux-mêmes. Écris pour quelqu’un qui relira cette note dans six mois.',
      outputLanguageDirective(language),
    ].join('\n\n'),
    user: `QUESTION :\n${question.trim()}\n\nLECTURES :\n\n${texts.join('\n\n---\n\n')}`,
  };
}

function firmwareCatalogueBlock(models: readonly Firmware[]): string {
  // A model without `when` lines or keywords gets no line for them, instead of an empty label.
  return models
    .flatMap(({ id, name, oneLiner, when, keywords }) => [
      `- id: ${id}`,
      `  nom: ${name}`,
      `  résumé: ${oneLiner}`,
      ...(when.length > 0 ? [`  s'applique quand: ${when.join(' · ')}`] : []),
      ...(keywords ? [`  mots-clés: ${keywords}`] : []),
    ])
    .join('\n');
}

/** Questions asked under it go to the Council. */
export function councilChatRole(catalogue: readonly Firmware[]): ChatRole {
  // The whole catalogue travels in the role, as no router chooses beforehand for this text.
  return {
    id: COUNCIL_ROLE_ID,
    name: 'Conseil',
    icon: 'compass',
    oneLiner: 'Lit ta question à travers 3 modèles mentaux, puis les fusionne.',
    systemPromptAddendum: [
      'RÔLE — Conseil (plusieurs modèles mentaux à la fois).',
      "Tu ne réponds pas de ta voix habituelle : tu lis la question à travers les modèles les plus pertinents du catalogue, et tu dis lequel dit quoi. Trois angles différents valent mieux que trois variantes d'un même angle.",
      'Attribue chaque angle, sous la forme « vu par <Nom du modèle> : … ». Une lecture sans attribution ne vaut rien : la provenance permet de peser.',
      'Nomme les désaccords entre modèles au lieu de les lisser. La contradiction est le produit, pas un défaut.',
      'CATALOGUE :',
      firmwareCatalogueBlock(catalogue),
    ].join('\n\n'),
  };
}

const MOST_TITLE_CHARS = 120;
const MOST_SLUG_CHARS = 60;

/** `date` is a day, as YYYY-MM-DD. */
export function councilNoteMarkdown({
  question,
  models,
  body,
  kind,
  date,
}: Omit<CouncilNoteRequest, 'madeFrom'> & { date: string }): string {
  // For a question handed over from a note, the topic is that note's title. The cut applies to the
  // title alone; the `question` field below keeps the full text on one line.
  const title = cutText(oneLine(topicOf(question)), MOST_TITLE_CHARS);
  // The header still lists the ids of all the models, whichever kind of note it is.
  const readers = kind === 'synthesis' ? models : models.slice(0, 1);
  // The lines start at the margin because any indent would become part of the note. Title and
  // question are quoted, since a quote mark or colon in them could break the YAML.
  return `---
title: ${quoteYamlScalar(title)}
tags: [Conseil]
source: orvane-conseil
created: ${date}
question: ${quoteYamlScalar(oneLine(question))}
firmwares: [${models.map(({ id }) => id).join(', ')}]
---

# ${title}

> ${readers.map(({ name }) => name).join(' · ')}

${body.trim()}
`;
}

export function councilNoteSlug(question: string): string {
  // The cut at 60 can fall just after a hyphen, which is then removed. A question of signs only,
  // such as '?!', leaves an empty slug and becomes 'conseil'.
  return plainSlug(topicOf(question)).slice(0, MOST_SLUG_CHARS).replace(/-$/, '') || 'conseil';
}
