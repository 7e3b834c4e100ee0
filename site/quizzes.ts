// Quizzes of published notes: visitors read the questions, and open the block with the answers themselves.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { parseQuizSource } from '#features/learning/common/quiz/source.ts';
import type { MountEmbeds } from '#features/rendering/page/read-mode.ts';

/** One that cannot be read stays as it is. */
export const foldQuizAnswers: MountEmbeds = (root) => {
  for (const figure of root.querySelectorAll<HTMLElement>(
    'figure.zr-code[data-lang="quiz"]:not([data-tab-panel])',
  )) {
    const quiz = parseQuizSource(figure.querySelector('code')?.textContent ?? '');
    if (!quiz.ok) continue;
    const questions = quiz.questions.map(
      ({ question, options }) =>
        `<li>${escapeHtml(question)}<ul>${options.map((option) => `<li>${escapeHtml(option)}</li>`).join('')}</ul></li>`,
    );
    const answers = createElement(`<details class="zr-callout">
      <summary class="zr-callout-title">${escapeHtml(translate('webReader.quizAnswers'))}</summary>
      <div class="${figure.className}"></div>
    </details>`);
    answers.lastElementChild!.append(...figure.childNodes);
    figure.className = 'zrw-quiz';
    figure.append(createElement(`<ol>${questions.join('')}</ol>`), answers);
  }
};
