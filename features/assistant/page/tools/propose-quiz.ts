// Prepares a quiz for the end of a note. Nothing is written here.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { translatePlural } from '#base/page/i18n.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import { parseQuizSource, quizBlock } from '#features/learning/common/quiz/source.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';
import { editProposal } from './propose-edit.ts';
import { givenPath } from './vault-tools.ts';

export async function proposeQuiz({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const path = givenPath('propose_quiz', values.path);
  const quiz = cutText(withoutFence(textOf(values, 'quiz')), TOOL_LIMITS.proposalChars);
  const parsed = parseQuizSource(quiz);
  if (!parsed.ok) {
    const { code, line } = parsed.error;
    refuse(
      `invalid_params:propose_quiz — ${code} à la ligne ${line} du quiz ; format : « Q: … » puis « - [ ] … » / « - [x] … » puis « > … »`,
    );
  }
  if ((await tools.readNote(path)) === null) {
    refuse(`not_found:${path} — la note n'existe pas (propose_note la crée)`);
  }
  const title = cutText(oneLine(textOf(values, 'title')), TOOL_LIMITS.quizTitleChars);
  const { length } = parsed.questions;
  const note = { title: basenameTitle(path) };
  const summary = translatePlural('kivoChat.proposal.quiz', length, note);
  const operations = [{ op: 'append', content: quizBlock(quiz, title) }] as const;
  const proposal = await editProposal(path, operations, { tools, id, summary });
  return proposed(`un quiz de ${length} question(s) ajouté à la fin de ${path}`, proposal);
}

/** Models like to fence what is fenced for them. */
function withoutFence(quiz: string): string {
  return /^`{3,}quiz[^\n]*\n(.*)\n`{3,}$/is.exec(quiz)?.[1]?.trim() ?? quiz;
}
