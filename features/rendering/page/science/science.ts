// Formulas, diagrams and molecules of a rendered note. Whatever fails, the source stays readable.

import { messageOf } from '#base/common/message-of.ts';
import { translate } from '#base/page/i18n.ts';
import { codeHeadOf } from '../code.ts';
import type { CopyButtonMaker } from '../copy.ts';
import { drawNear } from '../near.ts';
import { diagramOptionsFor, renderDiagram, renderDiagramNow } from './diagrams.ts';
import {
  buildMoleculeGrid,
  isMoleculeDrawerLoaded,
  loadMoleculeDrawer,
  parseSmilesBlock,
} from './molecules.ts';
import { renderMathBlock } from './tex.ts';

export interface ScienceOptions {
  copyButton: CopyButtonMaker;
  /** False draws nothing before it comes near the screen. */
  isInSight?: boolean;
}

/** More than a screen holds, but for a sheet of formulas. */
const FORMULAS_AT_ONCE = 100;
const FIGURES_AT_ONCE = 4;

export function renderMathAndScience(root: ParentNode, options: ScienceOptions): void {
  const { isInSight = true } = options;
  const formulas = root.querySelectorAll<HTMLElement>('.zr-math:not([data-rb])');
  const figures = root.querySelectorAll<HTMLElement>('figure.zr-sci:not([data-rb])');
  drawNear(
    formulas,
    (carrier) => renderMathBlock(carrier, options),
    isInSight ? FORMULAS_AT_ONCE : 0,
  );
  drawNear(figures, (figure) => renderSciBlock(figure, options), isInSight ? FIGURES_AT_ONCE : 0);
}

function renderSciBlock(figure: HTMLElement, { copyButton }: ScienceOptions): void {
  if (figure.dataset.rb !== undefined) return;
  figure.dataset.rb = '';
  const kind = figure.dataset.sci;
  const listing = figure.querySelector<HTMLElement>(':scope > pre');
  if (!listing || (kind !== 'mermaid' && kind !== 'smiles')) return;
  const source = listing.querySelector('code')?.textContent ?? '';
  const area = document.createElement('div');
  area.className = 'zr-sci-render';
  area.hidden = true;
  listing.before(area);
  const toggle = sourceToggle(listing, area);
  codeHeadOf(figure).append(
    toggle,
    copyButton(() => source),
  );

  const show = (drawing: Element) => {
    area.replaceChildren(drawing);
    listing.hidden = true;
    area.hidden = toggle.hidden = false;
    figure.classList.add('zr-sci--ready', 'zr-rb-in');
  };
  const fail = (error: unknown) => {
    figure.classList.add('zr-sci--error');
    const line = document.createElement('div');
    line.className = 'zr-sci-error';
    // Some go on with a drawing of the place, which needs a typewriter's letters.
    const [message] = messageOf(error).split('\n', 1);
    line.textContent = `${translate(`reading.sci.error.${kind}`)} — ${message}`;
    area.replaceChildren(line);
    area.hidden = false;
  };
  try {
    const drawing = kind === 'mermaid' ? diagram(figure, source) : molecules(source);
    if (drawing instanceof Promise) drawing.then(show).catch(fail);
    else show(drawing);
  } catch (error) {
    fail(error);
  }
}

function diagram(figure: HTMLElement, source: string): Element | Promise<Element> {
  const options = diagramOptionsFor(figure);
  return renderDiagramNow(source, options) ?? renderDiagram(source, options);
}

function molecules(source: string): Element | Promise<Element> {
  const lines = parseSmilesBlock(source);
  if (isMoleculeDrawerLoaded()) return buildMoleculeGrid(lines);
  return loadMoleculeDrawer().then(() => buildMoleculeGrid(lines));
}

function sourceToggle(listing: HTMLElement, area: HTMLElement): HTMLButtonElement {
  const toggle = document.createElement('button');
  toggle.type = 'button';
  toggle.className = 'zr-sci-toggle';
  toggle.textContent = translate('reading.sci.source');
  toggle.ariaPressed = 'false';
  toggle.hidden = true;
  toggle.addEventListener('click', (event) => {
    event.stopPropagation();
    listing.hidden = !listing.hidden;
    area.hidden = !listing.hidden;
    toggle.ariaPressed = String(!listing.hidden);
  });
  return toggle;
}
