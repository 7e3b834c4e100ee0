// How a quiz is marked.

export interface McqAnswer {
  options: readonly string[];
  /** Indexes of the right options. */
  correct: readonly number[];
  explanation?: string;
}

/** The back of a multiple-choice card: the right options and why. */
export function mcqAnswerText({ options, correct, explanation }: McqAnswer): string {
  const answer = correct.flatMap((index) => options[index] ?? []).join(' · ');
  return explanation ? `${answer}\n\n${explanation}` : answer;
}

export function sameAnswerSet(correct: readonly number[], chosen: readonly number[]): boolean {
  return new Set(correct).symmetricDifference(new Set(chosen)).size === 0;
}

/** Good, or once more. */
export function quizGrade(isRight: boolean): 4 | 1 {
  return isRight ? 4 : 1;
}

export function quizScoreText(right: number, answered: number): string {
  return `${right}/${answered}`;
}
