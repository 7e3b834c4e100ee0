// Formulas beside the text: in the list of proposals and above the line that is being written.

import {
  loadedTexTypesetter,
  loadTexTypesetter,
  typeset,
} from '#features/rendering/page/science/tex.ts';

/** Shows the source until the typesetter has come, and where it finds no formula. */
export function renderMathInto(element: HTMLElement, tex: string, displayMode: boolean): void {
  const typesetter = loadedTexTypesetter();
  if (!typesetter) {
    element.textContent = tex;
    loadTexTypesetter()
      .then(() => {
        if (element.textContent === tex) renderMathInto(element, tex, displayMode);
      })
      .catch(() => {}); // the source says it too
    return;
  }
  try {
    typeset(typesetter, tex, element, displayMode);
  } catch {
    element.textContent = tex;
  }
}
