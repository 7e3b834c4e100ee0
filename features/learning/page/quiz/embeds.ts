// Puts cards in the place of the quizzes of a note that is read. A long note is drawn piece by piece and
// drawn again while it is edited: which quiz stands where belongs to the note, not to one drawing.

import type { MountEmbeds } from '#features/rendering/page/read-mode.ts';
import { noteTitleOf } from '../../common/quiz/deck.ts';
import { type QuizFence, scanQuizFences } from '../../common/quiz/fences.ts';
import { renderQuizCard } from './card.ts';

const PLACES = 'figure.zr-code[data-lang="quiz"]:not([data-tab-panel]), figure.qz-place';

/** What each place showed as code, and what its card was made of. */
const sources = new WeakMap<Element, { code: string; quiz?: string }>();

export const mountQuizzes: MountEmbeds = (root, { path, text }) => {
  if (path === '') return;
  const places = [...root.querySelectorAll<HTMLElement>(PLACES)];
  if (places.length === 0) return;
  const noteTitle = noteTitleOf(text);
  const free = new Set(scanQuizFences(text));
  for (const [index, place] of places.entries()) {
    const known = sources.get(place) ?? { code: codeOf(place) };
    const fence = blockFor(known.code, index, free);
    if (!fence) continue; // it stays code
    free.delete(fence);
    const { ordinal, title, body } = fence;
    const quiz = JSON.stringify([path, ordinal, title, noteTitle, body]);
    if (quiz === known.quiz) continue;
    sources.set(place, { code: known.code, quiz });
    place.className = 'qz-place';
    place.replaceChildren(renderQuizCard({ path, ordinal, title, noteTitle, body }));
  }
};

/** The first that says the same, else the one in the same place. */
function blockFor(code: string, index: number, free: Set<QuizFence>): QuizFence | undefined {
  const left = [...free];
  return (
    left.find(({ body }) => body.trim() === code) ?? left.find(({ ordinal }) => ordinal === index)
  );
}

function codeOf(place: Element): string {
  return place.querySelector('code')?.textContent?.trim() ?? '';
}
