// Draws diagrams from their text. What the renderer has loaded for one drawing serves the next at once,
// so that a note which is rendered again does not flash its sources. Most colours are the page's own:
// see `reading.css`.

import type { Mermaid } from 'mermaid';
import { hasLabelFormulas, labelFormulas, placeLabelFormulas } from './label-formulas.ts';
import { documentTheme } from './molecules.ts';
import type { sanitizeDiagramSvg } from './svg-guard.ts';
import { loadedTexTypesetter, loadTexTypesetter } from './tex.ts';

export interface DiagramOptions {
  /** Pixels; the renderer decides when absent. */
  maxWidth?: number;
  fontFamily: string;
}

let loading: Promise<Mermaid> | undefined;
let loaded: Mermaid | null = null;
let sanitize: typeof sanitizeDiagramSvg | undefined;
let count = 0;

function loadDiagramRenderer(): Promise<Mermaid> {
  loading ??= Promise.all([import('mermaid'), import('./svg-guard.ts')]).then(async (modules) => {
    const [{ default: renderer }, guard] = modules;
    renderer.initialize({ startOnLoad: false, securityLevel: 'strict', linkSchemes: [] });
    await renderer.registerPlugins([labelFormulas]);
    loaded = renderer;
    sanitize = guard.sanitizeDiagramSvg;
    return renderer;
  });
  return loading;
}

export function diagramOptionsFor(figure: HTMLElement): DiagramOptions {
  const width = figure.clientWidth - 32;
  const font = getComputedStyle(document.body).getPropertyValue('--font-body').trim();
  return { ...(width >= 320 && { maxWidth: width }), fontFamily: font || 'sans-serif' };
}

/** Null when something must be loaded first. */
export function renderDiagramNow(source: string, options: DiagramOptions): SVGSVGElement | null {
  if (!loaded || (hasLabelFormulas(source) && !loadedTexTypesetter())) return null;
  try {
    return finished(loaded.renderSync(source, rendererOptions(options)).svg);
  } catch {
    return null; // the full way tells what is wrong
  }
}

export async function renderDiagram(
  source: string,
  options: DiagramOptions,
): Promise<SVGSVGElement> {
  const renderer = await loadDiagramRenderer();
  if (hasLabelFormulas(source)) await loadTexTypesetter();
  const { id, ...more } = rendererOptions(options);
  return finished((await renderer.render(id, source, more)).svg);
}

function finished(svg: string): SVGSVGElement {
  const drawing = sanitize!(svg);
  placeLabelFormulas(drawing);
  return drawing;
}

/** Each drawing has ids of its own, or two of them would share their arrowheads. */
function rendererOptions({ maxWidth, fontFamily }: DiagramOptions) {
  const theme = documentTheme() === 'light' ? ('neutral' as const) : ('dark' as const);
  return {
    id: `zr-sci-${++count}`,
    config: { fontFamily, theme },
    ...(maxWidth !== undefined && { availableWidth: maxWidth }),
  };
}
