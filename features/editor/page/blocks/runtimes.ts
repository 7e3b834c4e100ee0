// What draws visual notes and quizzes inside the text. A page that can do it says so here; until
// then embeds and quizzes stay text.

import { handle } from '#base/page/handles.ts';

export interface VisualEmbed {
  target: string;
  display: 'page' | 'block' | 'inline';
  start: number;
  end: number;
}

export interface VisualRequest {
  target: string;
  /** The note that embeds it. */
  hostPath: string;
  /** What that note says now: the file lags behind while one types. */
  hostText?: string;
}

/** Draws one kind of element. `display` and `collapseKey` matter to figures alone. */
export interface VisualPainter {
  create(options: { display: VisualEmbed['display']; collapseKey: string }): HTMLElement;
  /** False when the target is nothing to be drawn here. */
  render(element: HTMLElement, request: VisualRequest, signal: AbortSignal): Promise<boolean>;
  /** Draws it again without showing that it waits. */
  refresh(element: HTMLElement, hostText: string): void;
  release(element: HTMLElement): void;
}

export interface VisualsRuntime {
  /** The embeds of a note outside code, in their order. */
  findVisualEmbeds(text: string): readonly VisualEmbed[];
  /** Opens the page of a visual. */
  open(path: string): void;
  /** Pixels that a figure will probably take. */
  heightEstimate(target: string): number;
  /** `figure.zv-figure`, on lines of their own. */
  figures: VisualPainter;
  /** `.zv-mini`, inside a line. */
  minis: VisualPainter;
}

export interface QuizFence {
  ordinal: number;
  title: string | null;
  body: string;
  /** From 0. */
  openLine: number;
  closeLine: number;
}

export interface QuizSource extends Pick<QuizFence, 'ordinal' | 'title' | 'body'> {
  path: string;
  noteTitle: string | null;
}

export interface QuizRuntime {
  scanQuizFences(text: string): readonly QuizFence[];
  renderQuizCard(quiz: QuizSource): HTMLElement | null;
}

export const [setVisualsRuntime, visualsRuntime] = handle<VisualsRuntime | null>();
export const [setQuizRuntime, quizRuntime] = handle<QuizRuntime | null>();
