// Draws diagrams from their text. What the renderer has loaded for one drawing serves the next at once,
// so that a note which is rendered again does not flash its sources.

import type { Mermaid } from 'mermaid';
import { sanitizeDiagramSvg } from './svg-guard.ts';

export interface DiagramOptions {
  /** Pixels; the renderer decides when absent. */
  maxWidth?: number;
  fontFamily: string;
  theme: 'light' | 'dark';
}

let loading: Promise<Mermaid> | undefined;
let loaded: Mermaid | null = null;
let count = 0;

export function loadDiagramRenderer(): Promise<Mermaid> {
  loading ??= import('mermaid').then((module) => {
    loaded = module.default;
    loaded.initialize({ startOnLoad: false, securityLevel: 'strict', linkSchemes: [] });
    return loaded;
  });
  return loading;
}

export function diagramOptionsFor(figure: HTMLElement): DiagramOptions {
  const width = figure.clientWidth - 32;
  const font = getComputedStyle(document.body).getPropertyValue('--font-body').trim();
  return {
    ...(width >= 320 && { maxWidth: width }),
    fontFamily: font || 'sans-serif',
    theme: document.body.dataset.theme === 'light' ? 'light' : 'dark',
  };
}

/** Null when something must be loaded first. */
export function renderDiagramNow(source: string, options: DiagramOptions): SVGSVGElement | null {
  try {
    const drawing = loaded?.renderSync(source, rendererOptions(options));
    return drawing ? sanitizeDiagramSvg(drawing.svg) : null;
  } catch {
    return null; // the full way tells what is wrong
  }
}

export async function renderDiagram(
  source: string,
  options: DiagramOptions,
): Promise<SVGSVGElement> {
  const renderer = await loadDiagramRenderer();
  const { id, ...more } = rendererOptions(options);
  const { svg } = await renderer.render(id, source, more);
  return sanitizeDiagramSvg(svg);
}

/** Each drawing has ids of its own, or two of them would share their arrowheads. */
function rendererOptions({ maxWidth, fontFamily, theme }: DiagramOptions) {
  return {
    id: `zr-sci-${++count}`,
    config: { fontFamily, theme: theme === 'light' ? ('neutral' as const) : ('dark' as const) },
    ...(maxWidth !== undefined && { availableWidth: maxWidth }),
  };
}
