// Formulas in the labels of diagrams. The diagram renderer draws plain shapes alone, so it leaves room
// for each formula, and the typeset one takes that room afterwards.

import type { ExtensionPlugin } from 'mermaid';
import { loadedTexTypesetter, typeset } from './tex.ts';

const SVG = 'http://www.w3.org/2000/svg';

/** The formulas of drawings under way, by the class of the shape that keeps their room. */
const waiting = new Map<string, MeasuredFormula>();
let count = 0;

export const hasLabelFormulas = (source: string): boolean => source.includes('$$');

export const labelFormulas: ExtensionPlugin = {
  id: 'label-formulas',
  inline: [
    {
      open: '$$',
      close: '$$',
      box(tex, { font }) {
        const formula = measureFormula(tex, font.size);
        if (!formula) return undefined;
        const place = `zr-formula-${++count}`;
        waiting.set(place, formula);
        const { width, height, baseline } = formula;
        return { width, height, baseline, node: { tag: 'g', attrs: { class: place } } };
      },
    },
  ],
};

/** Once the drawing has been checked: what comes in here is made by the typesetter alone. */
export function placeLabelFormulas(drawing: SVGSVGElement): void {
  for (const room of drawing.querySelectorAll('g[class^="zr-formula-"]')) {
    const place = room.getAttribute('class')!;
    const formula = waiting.get(place);
    waiting.delete(place);
    if (!formula) continue;
    const frame = document.createElementNS(SVG, 'foreignObject');
    frame.setAttribute('width', String(formula.width));
    frame.setAttribute('height', String(formula.height));
    frame.append(formula.element);
    room.replaceWith(frame);
  }
}

interface MeasuredFormula {
  element: HTMLElement;
  width: number;
  height: number;
  /** Distance from the top. */
  baseline: number;
}

/** Whole pixels; undefined when there is nothing to see. */
function measureFormula(tex: string, fontSize: number): MeasuredFormula | undefined {
  const typesetter = loadedTexTypesetter();
  if (!typesetter) return undefined;
  const element = document.createElement('span');
  element.style.cssText = `position: absolute; left: -99999px; top: 0; visibility: hidden; font-size: ${fontSize}px; white-space: nowrap`;
  try {
    typeset(typesetter, tex, element);
  } catch {
    return undefined;
  }
  const foot = document.createElement('span'); // stands on the baseline
  foot.style.display = 'inline-block';
  element.append(foot);
  document.body.append(element);
  const { width, height, top } = element.getBoundingClientRect();
  const baseline = foot.getBoundingClientRect().bottom - top;
  foot.remove();
  element.remove();
  element.style.cssText = `display: block; font-size: ${fontSize}px; white-space: nowrap`;
  if (width === 0 || height === 0) return undefined;
  return { element, width: Math.ceil(width), height: Math.ceil(height), baseline };
}
