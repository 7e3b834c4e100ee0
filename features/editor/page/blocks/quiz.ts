// Shows the quizzes of a note as cards, as reading does.

import type { EditorState } from '@codemirror/state';
import { Decoration, type EditorView, WidgetType } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { findLines, textOf } from '../scans.ts';
import { notePathFacet } from '../state.ts';
import { type Block, drawnBlocks, revealSource } from './drawn.ts';
import { type QuizSource, quizRuntime } from './runtimes.ts';

interface QuizBlock extends Block {
  quiz: QuizSource;
}

export const quizCards = drawnBlocks({
  scan: findQuizzes,
  draw: ({ from, to, quiz }) =>
    Decoration.replace({ widget: new QuizWidget(quiz), block: true }).range(from, to),
});

const quizLines = findLines((line) => /^[ \t]*`{3,}[ \t]*quiz\b/i.test(line));

function findQuizzes(state: EditorState): QuizBlock[] {
  const runtime = quizRuntime();
  const path = state.facet(notePathFacet)?.();
  if (!runtime || !path || quizLines(state.doc).length === 0) return [];
  const text = textOf(state.doc);
  const title = parseFrontmatter(text).find(({ key }) => key.toLowerCase() === 'title');
  const noteTitle = title?.values[0]?.trim() || null;
  return runtime.scanQuizFences(text).map(({ openLine, closeLine, ordinal, title, body }) => ({
    from: state.doc.line(openLine + 1).from,
    to: state.doc.line(closeLine + 1).to,
    quiz: { path, ordinal, title, noteTitle, body },
  }));
}

class QuizWidget extends WidgetType {
  readonly quiz: QuizSource;

  constructor(quiz: QuizSource) {
    super();
    this.quiz = quiz;
  }

  override eq({ quiz }: QuizWidget): boolean {
    return (
      quiz.path === this.quiz.path &&
      quiz.ordinal === this.quiz.ordinal &&
      quiz.title === this.quiz.title &&
      quiz.noteTitle === this.quiz.noteTitle &&
      quiz.body === this.quiz.body
    );
  }

  override toDOM(view: EditorView): HTMLElement {
    const dom = document.createElement('div');
    dom.className = 'cm-lp-quiz';
    dom.title = translate('quiz.card.editHint');
    const card = quizRuntime()?.renderQuizCard(this.quiz);
    if (card) dom.append(card);
    dom.addEventListener('dblclick', (event) => {
      if ((event.target as Element).closest('button')) return;
      event.preventDefault();
      revealSource(view, dom);
    });
    return dom;
  }

  override ignoreEvent(): boolean {
    return true;
  }
}
