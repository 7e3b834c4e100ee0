// All that an answer is held against. Judges ask no model, read no note and change nothing.

import { messageOf } from '#base/common/message-of.ts';
import { foldForMatch } from '#base/common/prose/fold.ts';
import { detectLanguage } from '#base/common/prose/language.ts';
import { earlierCall, ranSteps } from '../loop/budget.ts';
import { deniesNoteAccess } from '../loop/denials.ts';
import { isMetaTalk } from '../policy/meta-talk.ts';
import { anywhere } from '../request/phrases.ts';
import {
  judgeCoverage,
  judgeDuplicates,
  judgeGrounding,
  judgeLength,
  judgeTemplate,
} from './contract-judges.ts';
import { checkEvidenceCitations } from './evidence.ts';
import { stripMarkdown } from './measures.ts';
import { judgePremise } from './premise.ts';
import { extractQuantities } from './quantities.ts';
import {
  type Finding,
  fail,
  type JudgeInput,
  type JudgeVerdict,
  pass,
  type Remedy,
  skip,
} from './verdicts.ts';

const MOST_FIXES = 6;
const MOST_REASON_CHARS = 160;

const NAMES_LANGUAGE = anywhere(`
  anglaise?, english, ingles, inglesa, espagnole?, spanish, espanola?, francaise?, french, frances,
  francesa, allemand, german, aleman, italien, italian, italiano, portugais, portuguese, portugues,
  traduis, traduire, traduction, translate, translation, traduce, traducir, traduccion`);
const QUOTATIONS = /«[^«»]{1,600}»|“[^“”]{1,600}”|"[^"]{1,600}"/g;

const ANSWER_JUDGES = {
  citation({ citations }) {
    if (!citations || citations.links === 0) return skip('no vault citation');
    const { flagged, quotes, quotesOk } = citations;
    if (flagged === 0) return pass(`${quotesOk}/${quotes}`);
    return { ...fail(`${flagged} sentence(s) flagged`), repaired: true };
  },
  'knowledge-links'({ knowledge }) {
    if (!knowledge) return skip('not judged');
    const { unknownLinks } = knowledge;
    if (unknownLinks.length === 0) return pass();
    return { ...fail(`unknown note links: ${unknownLinks.join(', ')}`), repaired: true };
  },
  'vault-refusal'({ knowledge }) {
    if (!knowledge) return skip('not judged');
    return knowledge.vaultRefusal ? fail('vault refusal on a general question') : pass();
  },
  'meta-talk'({ answer, knowledge }) {
    const isFound = knowledge?.metaTalk ?? isMetaTalk(answer);
    return isFound ? fail('the answer describes its own mechanics') : pass();
  },
  'write-denial'({ canEditNotes, writeDenial, answer }) {
    if (!canEditNotes) return skip('cannot edit');
    if (writeDenial) return { ...fail(`denied writing; ${writeDenial}`), repaired: true };
    return deniesNoteAccess(answer) ? fail('denies editing notes') : pass();
  },
  template: judgeTemplate,
  coverage: judgeCoverage,
  'length-floor': judgeLength,
  'output-language'({ answer, question, lang }) {
    if (NAMES_LANGUAGE.test(foldForMatch(question))) return skip('question names a language');
    const own = answer.replace(/^ {0,3}>.*$/gm, '').replace(QUOTATIONS, ' ');
    const detected = detectLanguage(stripMarkdown(own));
    if (detected === null) return pass('abstain');
    if (detected === lang) return pass();
    const remedy = { kind: 'language', expected: lang, detected } as const;
    return fail(`answer in ${detected}, turn in ${lang}`, remedy);
  },
  'false-premise': judgePremise,
  'repeated-tool-call'({ steps }) {
    const calls = ranSteps(steps).map(({ call }) => call);
    if (calls.length < 2) return skip('fewer than 2 calls');
    const repeated = calls.filter((call, index) => earlierCall(call, calls.slice(0, index)) > 0);
    if (repeated.length === 0) return pass();
    return fail(`repeated: ${[...new Set(repeated.map(({ tool }) => tool))].join(' | ')}`);
  },
  grounding: judgeGrounding,
  'duplicate-sections': judgeDuplicates,
  'unsupported-number'({ answer, question, material }) {
    if (material.length === 0) return skip('no material');
    const said = extractQuantities(answer);
    if (said.length === 0) return skip('no quantity');
    const known = [question, ...material].flatMap(extractQuantities);
    const unsupported = said.filter(({ unit, value }) => {
      const same = known.filter((quantity) => quantity.unit === unit);
      return same.length > 0 && !same.some((quantity) => quantity.value === value);
    });
    if (unsupported.length === 0) return pass();
    const raw = new Set(unsupported.map((quantity) => quantity.raw));
    return fail(`quantities absent from the notes: ${[...raw].join(', ')}`);
  },
  'evidence-citation'({ evidence, answer }) {
    if (!evidence) return skip('no digest');
    const { fixes } = checkEvidenceCitations(answer, evidence);
    if (fixes.length === 0) return pass();
    const quotes = fixes.filter(({ kind }) => kind === 'quote').length;
    const reason = `${quotes} quote(s) not verbatim, ${fixes.length - quotes} link(s) outside the evidence`;
    return fail(reason, { kind: 'citation', fixes: fixes.slice(0, MOST_FIXES) });
  },
} as const satisfies Readonly<Record<string, (input: JudgeInput) => Finding>>;

export type JudgeName = keyof typeof ANSWER_JUDGES;

/** Those whose faults one more call can mend. */
export const CONTRACT_JUDGES: readonly JudgeName[] = [
  'template',
  'coverage',
  'length-floor',
  'output-language',
  'false-premise',
  'grounding',
  'duplicate-sections',
  'evidence-citation',
];

/** They judge more than the words of the answer. */
const WITHOUT_ANSWER: readonly JudgeName[] = [
  'citation',
  'knowledge-links',
  'vault-refusal',
  'write-denial',
  'repeated-tool-call',
];

/** A judge that fails to judge stops no other. */
export function runAnswerJudges(
  input: JudgeInput,
  names = Object.keys(ANSWER_JUDGES) as readonly JudgeName[],
): JudgeVerdict[] {
  const isEmpty = input.answer.trim() === '';
  return names.map((judge) => {
    if (isEmpty && !WITHOUT_ANSWER.includes(judge)) return { judge, ...skip('empty answer') };
    try {
      return { judge, ...ANSWER_JUDGES[judge](input) };
    } catch (error) {
      const message = messageOf(error);
      return { judge, ...skip(`crashed: ${message}`.slice(0, MOST_REASON_CHARS)) };
    }
  });
}

export function judgeRemedies(verdicts: readonly JudgeVerdict[]): Remedy[] {
  return verdicts.flatMap(({ status, remedy }) => (status === 'fail' && remedy ? [remedy] : []));
}
