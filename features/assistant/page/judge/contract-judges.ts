// Whether an answer treats what was asked for: every point, at some length, from the notes.

import type { ScopeItem } from '../request/scope-item.ts';
import { headingMatches, scopeTerms, termStem, wordIndex } from '../request/terms.ts';
import { answerWordCount, parseSections } from './measures.ts';
import {
  mapScopeToSections,
  scopeCoverage,
  sentencesAbout,
  thinSections,
} from './scope-coverage.ts';
import {
  type Finding,
  fail,
  type JudgeInput,
  pass,
  pointsTo,
  type Remedy,
  skip,
} from './verdicts.ts';

/** Words of the notes in a point, below which it could have been written without them. */
const LEAST_GROUNDED = 3;
/** A shorter section may resemble another by chance. */
const LEAST_STEMS = 8;
const SAME_SHARE = 0.6;

export function judgeTemplate({ contract, answer, proposalTurn }: JudgeInput): Finding {
  const fixed = contract?.template?.filter(({ itemId }) => itemId === undefined) ?? [];
  if (fixed.length === 0) return skip('no fixed section');
  if (proposalTurn) return skip('proposal turn');
  const headings = parseSections(answer).sections.map(({ heading }) => wordIndex(heading));
  const missing = fixed
    .map(({ heading }) => ({ heading, terms: scopeTerms(heading) }))
    .filter(({ terms }) => !headings.some((index) => headingMatches(index, terms)));
  if (missing.length === 0) return pass();
  const items = missing.map(
    ({ heading, terms }, index): ScopeItem => ({
      id: `t${index + 1}`,
      label: heading,
      kind: 'aspect',
      terms,
    }),
  );
  return fail(`missing sections: ${labels(items)}`, pointsTo('missing', items));
}

export function judgeCoverage({ contract, answer, proposalTurn }: JudgeInput): Finding {
  if (!contract || contract.scope.length === 0) return skip('no scope');
  if (proposalTurn) return skip('proposal turn');
  const { scope, templateInPrompt } = contract;
  const { covered, missing } = scopeCoverage(answer, scope, templateInPrompt);
  if (missing.length === 0) return pass(`${covered.length}/${scope.length}`);
  const reason = `missing ${missing.length}/${scope.length}: ${labels(missing)}`;
  return fail(reason, pointsTo('missing', missing));
}

export function judgeLength({ contract, answer, proposalTurn }: JudgeInput): Finding {
  const { lengthFloor = 0, sectionFloor = 0, brevity = false } = contract ?? {};
  if (!contract || brevity || (lengthFloor <= 0 && sectionFloor <= 0)) return skip('no floor');
  if (proposalTurn) return skip('proposal turn');
  const { scope, templateInPrompt: hasOutline } = contract;
  const words = answerWordCount(answer);
  const { covered } = scopeCoverage(answer, scope, hasOutline);
  const thin = thinSections(answer, covered, { floor: sectionFloor, scope, hasOutline });
  if (words >= lengthFloor && thin.length === 0) return pass(`${words} >= ${lengthFloor}`);
  const reason =
    words < lengthFloor
      ? `${words} words < floor ${lengthFloor}`
      : `thin sections: ${labels(thin)}`;
  return fail(reason, pointsTo('thin', thin.length > 0 ? thin : covered));
}

export function judgeGrounding(input: JudgeInput): Finding {
  const { contract, answer, material, question, proposalTurn } = input;
  const hasFloor = contract && (contract.lengthFloor > 0 || contract.sectionFloor > 0);
  if (!contract || !hasFloor || contract.brevity || contract.scope.length === 0) {
    return skip('no substantial scope');
  }
  if (proposalTurn) return skip('proposal turn');
  const known = new Set(material.flatMap(groundingWords));
  if (known.size === 0) return skip('no material');
  const { scope, templateInPrompt } = contract;
  const { covered } = scopeCoverage(answer, scope, templateInPrompt);
  const { sections } = mapScopeToSections(answer, scope, templateInPrompt);
  const asked = groundingWords(question);
  const ungrounded = covered.filter((item) => {
    const text = sections.get(item.id)?.fullBody ?? sentencesAbout(answer, item);
    const own = new Set([...asked, ...item.terms.map(termStem)]);
    const said = new Set(groundingWords(text).filter((word) => known.has(word) && !own.has(word)));
    return said.size < LEAST_GROUNDED;
  });
  if (ungrounded.length === 0) return pass(`${covered.length} grounded`);
  return fail(`not grounded in the notes: ${labels(ungrounded)}`, pointsTo('thin', ungrounded));
}

export function judgeDuplicates({ contract, answer, proposalTurn }: JudgeInput): Finding {
  if (!contract || contract.scope.length < 2) return skip('no scope');
  if (proposalTurn) return skip('proposal turn');
  const { sections } = mapScopeToSections(answer, contract.scope, contract.templateInPrompt);
  const taken = new Set();
  const kept = contract.scope.flatMap((item) => {
    const section = sections.get(item.id);
    if (!section || taken.has(section)) return [];
    taken.add(section);
    const stems = new Set(scopeTerms(section.fullBody).map(termStem));
    return stems.size >= LEAST_STEMS ? [{ item, stems }] : [];
  });
  if (kept.length < 2) return skip('fewer than 2 sections');
  const repeated = kept.filter(({ stems }, index) =>
    kept.slice(0, index).some((earlier) => similarity(earlier.stems, stems) >= SAME_SHARE),
  );
  if (repeated.length === 0) return pass();
  const items = repeated.map(({ item }) => item);
  const remedy: Remedy | undefined = pointsTo('thin', items);
  return fail(`sections saying the same thing: ${labels(items)}`, remedy);
}

/** How much two sets share, from 0 to 1. */
function similarity(a: ReadonlySet<string>, b: ReadonlySet<string>): number {
  const shared = a.intersection(b).size;
  return shared / (a.size + b.size - shared);
}

function groundingWords(text: string): string[] {
  return scopeTerms(text)
    .filter(({ length }) => length >= 4)
    .map(termStem);
}

function labels(items: readonly ScopeItem[]): string {
  return items.map(({ label }) => label).join(' | ');
}
