// Has a model write the note of each concept; where it cannot, the ideas stand as they are.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { countPartedWords } from '#base/common/prose/unparted.ts';
import { userRulesBlock } from '#features/memory/page/rules.ts';
import type { Concept, ConceptPlan } from '../../common/concept-plan.ts';
import type { Claim } from '../../common/ideas.ts';
import { familyFolders } from '../../common/index-note.ts';
import {
  bareIdeas,
  ideasOfConcept,
  NOTION_WORDS,
  notionShortenPrompt,
  notionSynthesisPrompt,
  parseSynthesizedNotion,
} from '../../common/notion.ts';
import type { NotionInput } from '../../common/placement.ts';
import type { PaidAnswers, Prompt } from './ask.ts';
import type { RunContext } from './context.ts';
import { callNotionSynthesis } from './extraction.ts';

const NOTIONS_AT_ONCE = 40;

export interface SynthesisOptions {
  /** What was planned before has its notes. */
  earlier?: ConceptPlan | undefined;
  hasMath: boolean;
  paid: PaidAnswers;
  onNotion(done: number, title: string): void;
}

export interface SynthesizedNotions {
  /** For each concept, in their order. */
  notions: NotionInput[];
  /** The concepts whose notes no model wrote, though one may. */
  unwritten: string[];
  /** Notes that hold the ideas as they are, for whatever reason. */
  fallbacks: number;
}

/** The plan hears of every note that no model could write. */
export async function synthesizeNotions(
  plan: ConceptPlan,
  concepts: readonly Concept[],
  context: RunContext,
  { earlier, hasMath, paid, onNotion }: SynthesisOptions,
): Promise<SynthesizedNotions> {
  const { lang, route, places, title: sourceTitle, author, reach, guard, stopped } = context;
  const claims = new Map(plan.evidence.map(({ id, claim }) => [id, claim]));
  // Notes that stand side by side are not joined by new ones in folders.
  const isFlat = earlier && earlier.concepts.length > 0 && familyFolders(earlier).size === 0;
  const folders: ReadonlyMap<string, string> = isFlat ? new Map() : familyFolders(plan);
  const userRules = await userRulesBlock().catch(() => null);
  let done = 0;
  let fallbacks = 0;
  const unwritten = new Set<string>();
  const notions = await mapWithConcurrency(concepts, NOTIONS_AT_ONCE, async (concept, at) => {
    const own = concept.claimIds.map((id) => claims.get(id)!);
    const { id, title, aliases } = concept;
    const written = await synthesize(concept, own, at);
    if (written === undefined) unwritten.add(id);
    if (written === null && !plan.notices.includes('synthesis-fallback')) {
      plan.notices.push('synthesis-fallback');
    }
    const body = written ?? fallbackBody(concept, own, at);
    onNotion(++done, title);
    return { title, body, claims: own, aliases, familyFolder: folders.get(id) };
  });
  const inOrder = concepts.map(({ id }) => id).filter((id) => unwritten.has(id));
  return { notions, unwritten: inOrder, fallbacks };

  /** Null for what no model is asked; undefined when none wrote a note of a fitting length. */
  async function synthesize(
    concept: Concept,
    own: readonly Claim[],
    at: number,
  ): Promise<string | null | undefined> {
    const user = ideasOfConcept(concept, own, author);
    if (user === undefined) return null;
    const system = notionSynthesisPrompt({
      lang,
      archetype: route.archetype,
      bookCluster: places.library,
      sourceTitle,
      author,
      siblingTitles: plan.concepts.filter((other) => other !== concept).map(({ title }) => title),
      userRules,
      canonicalTitle: concept.title,
      hasMath,
    });
    const prompt = { system, user };
    const known = paid.find(prompt);
    if (known !== undefined) return known;
    if (stopped() || reach.isLost()) return undefined;
    try {
      await guard();
      const body = await write(prompt, concept.title, at);
      if (body !== undefined) paid.keep(prompt, body);
      return body;
    } catch (error) {
      console.warn(`[ingest] notion ${at} unexpected error:`, error);
      return undefined;
    }
  }

  /** Undefined when no model wrote one of a fitting length. */
  async function write(prompt: Prompt, title: string, at: number): Promise<string | undefined> {
    const answer = await callNotionSynthesis(prompt, at, reach);
    const written = parseSynthesizedNotion(answer);
    const words = countPartedWords(written?.body ?? '');
    if (!written || words <= NOTION_WORDS.most) return written?.body;
    await guard();
    const shorter = await callNotionSynthesis(
      {
        system: notionShortenPrompt({ lang, words }),
        user: `# ${title}\n\n${written.body}`,
      },
      at,
      reach,
    );
    const body = parseSynthesizedNotion(shorter)?.body;
    if (body === undefined || countPartedWords(body) > NOTION_WORDS.most) return undefined;
    console.info(`[ingest] notion ${at}: shortened (${words} → ${countPartedWords(body)} words)`);
    return body;
  }

  function fallbackBody({ title, claimIds }: Concept, own: readonly Claim[], at: number): string {
    fallbacks++;
    console.warn(
      `[ingest] notion ${at} : synthèse inexploitable, repli sur les idées brutes (${own.length} idée(s)) — « ${title} »`,
    );
    return bareIdeas(claimIds, own);
  }
}
