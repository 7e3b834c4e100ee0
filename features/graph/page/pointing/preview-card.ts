// The small card that says which note is under the pointer.

import './preview-card.css';

const GAP = 18;
const EDGE = 8;

export interface PreviewCard {
  show(title: string, summary: string, x: number, y: number): void;
  hide(): void;
}

/** Does nothing in a page without the card. */
export function createPreviewCard(): PreviewCard {
  const card = document.getElementById('preview');
  const fill = (id: string, text: string) => {
    const element = document.getElementById(id);
    if (element) element.textContent = text;
  };
  return {
    show(title, summary, x, y) {
      if (!card) return;
      fill('preview-title', title);
      fill('preview-summary', summary || '—');
      card.style.left = `${besidePointer(x, card.offsetWidth || 300, innerWidth)}px`;
      card.style.top = `${besidePointer(y, card.offsetHeight || 80, innerHeight)}px`;
      card.classList.add('on');
    },
    hide: () => card?.classList.remove('on'),
  };
}

/** After the pointer or, where the window ends, before it. */
function besidePointer(pointer: number, size: number, room: number): number {
  const after = pointer + GAP;
  return Math.max(EDGE, after + size > room - EDGE ? pointer - GAP - size : after);
}
