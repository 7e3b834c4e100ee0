// What a research sets out to find: the parts of the question, and what is typed into a search engine.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { isRecord } from '#base/common/records.ts';
import type { Language } from '#contract/texts/languages.ts';
import { parseJsonObjectLoose } from '#features/models/common/json-lenient.ts';
import { LANGUAGE_NAMES } from '../evidence.ts';
import { RESEARCH_LIMITS } from './limits.ts';

const LENSES = ['breadth', 'depth', 'adversarial'] as const;
const QUERY_CHARS = { least: 3, most: 160 };
const FALLBACK_QUERY_CHARS = 200;

/** Whether a query looks for the fact, for its first source or for what speaks against it. */
export type ResearchLens = (typeof LENSES)[number];

export interface PlannedQuery {
  queryId: string;
  query: string;
  lens: ResearchLens;
  /** The place of the sub-question that it serves, from 0. */
  subQuestion: number;
}

export interface ResearchPlan {
  tier: 'light' | 'full';
  /** In the order in which the answer treats them. */
  subQuestions: string[];
  queries: PlannedQuery[];
}

export function researchPlanPrompt(question: string, lang: Language) {
  const { lightQueries, maxQueries, maxSubQuestions } = RESEARCH_LIMITS;
  const system = [
    'Tu planifies une recherche web. Tu ne réponds pas à la question.',
    'Réponds par UN objet JSON et rien d\'autre, de la forme {"tier":"light"|"full","subQuestions":["…"],"queries":[{"query":"…","lens":"breadth"|"depth"|"adversarial","subQuestion":0}]}.',
    'Règles :',
    `- « light » quand la réponse est bornée (fait, définition, date, chiffre) : 1 sous-question et au plus ${lightQueries} requêtes ;`,
    `- « full » sinon : jusqu'à ${maxSubQuestions} sous-questions et ${maxQueries} requêtes ;`,
    '- une sous-question est atomique (une seule chose à établir) ; leur ordre est celui de la réponse ;',
    '- « breadth » couvre le fait ; « depth » cherche la source première ou de référence (étude originale, texte officiel, documentation) ; « adversarial » cherche ce qui contredit, nuance ou limite (critiques, erreurs connues, controverses) ;',
    '- un plan « full » a au moins une requête « adversarial » et une requête « depth » ;',
    '- une requête fait 3 à 8 mots de moteur de recherche, sans guillemets superflus ni opérateurs exotiques ;',
    `- les requêtes sont dans la langue des meilleures sources (souvent l'anglais pour la technique), les sous-questions en ${LANGUAGE_NAMES[lang]} ;`,
    "- « subQuestion » est l'index, à partir de 0, de la sous-question servie.",
  ].join('\n');
  return { system, user: `QUESTION :\n${question.trim()}` };
}

/** Without a usable reply the question itself is looked for. */
export function parseResearchPlan(reply: string, question: string): ResearchPlan {
  const asked = oneLine(question);
  const fallback: PlannedQuery = {
    queryId: 'q-1',
    query: cutText(asked, FALLBACK_QUERY_CHARS),
    lens: 'breadth',
    subQuestion: 0,
  };
  const plan = parseJsonObjectLoose(reply);
  if (!plan) return { tier: 'light', subQuestions: [asked], queries: [fallback] };
  const tier = plan.tier === 'light' ? 'light' : 'full';
  const subQuestions = listOf(plan.subQuestions)
    .filter((text) => typeof text === 'string')
    .map(oneLine)
    .filter(Boolean)
    .slice(0, tier === 'light' ? 1 : RESEARCH_LIMITS.maxSubQuestions);
  if (subQuestions.length === 0) subQuestions.push(asked);
  const queries = readQueries(
    listOf(plan.queries),
    subQuestions.length,
    tier === 'light' ? RESEARCH_LIMITS.lightQueries : RESEARCH_LIMITS.maxQueries,
  );
  return { tier, subQuestions, queries: queries.length > 0 ? queries : [fallback] };
}

function readQueries(
  entries: readonly unknown[],
  subQuestions: number,
  most: number,
): PlannedQuery[] {
  const queries = new Map<string, PlannedQuery>();
  for (const entry of entries.filter(isRecord)) {
    if (queries.size === most) break;
    if (typeof entry.query !== 'string') continue;
    const query = cutText(oneLine(entry.query.replace(/["“”„]/g, ' ')), QUERY_CHARS.most);
    const key = query.toLowerCase();
    if (query.length < QUERY_CHARS.least || queries.has(key)) continue;
    const served = Math.floor(Number(entry.subQuestion));
    queries.set(key, {
      queryId: `q-${queries.size + 1}`,
      query,
      lens: LENSES.find((lens) => lens === entry.lens) ?? 'breadth',
      subQuestion: served >= 0 && served < subQuestions ? served : 0,
    });
  }
  return [...queries.values()];
}

function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}
