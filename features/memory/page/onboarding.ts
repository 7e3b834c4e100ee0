// What the first run asked, as lines of a profile that is still empty.

import { parseRecord } from '#base/common/parse-json.ts';
import { recordOf, textOf } from '#base/common/records.ts';

/** Nothing for an answer that has no words. */
type Wording = (answer: string) => string | null | undefined;

export interface OnboardingWordings {
  domains: Wording;
  goal: Wording;
  activeProjects: Wording;
}

/** `stored` is what the first run left, as JSON. */
export function onboardingProfileLines(
  stored: string | null,
  { domains, goal, activeProjects }: OnboardingWordings,
): string[] {
  const answers = parseRecord(stored ?? '') ?? {};
  const quiz = recordOf(answers.quiz);
  const aim = textOf(answers.goalId) || textOf(quiz.goal);
  const works = textOf(answers.domains).trim();
  const lines = [
    works && domains(works),
    aim && goal(aim),
    typeof quiz.activeProjects === 'string' && activeProjects(quiz.activeProjects),
  ];
  return lines.flatMap((line) => {
    if (!line || line.trim() === '') return [];
    return line.startsWith('- ') ? line : `- ${line}`;
  });
}
