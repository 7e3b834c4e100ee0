// Drawings as pictures for the page. What was drawn lately is kept: it costs nothing to show it again.

import { paletteKey } from '../../common/render/palette.ts';
import { type RenderOptions, renderVisual } from '../../common/render/visual.ts';
import { visualSpecHash } from '../../common/spec/canonical.ts';
import type { VisualSpec } from '../../common/spec/format.ts';
import { sanitizeSvg } from '../../common/svg/sanitize.ts';
import { svgDataUrl } from '../../common/svg/xml-text.ts';
import { currentPalette } from './palette.ts';

export interface VisualImage {
  url: string;
  width: number;
  height: number;
  alt: string;
}

const MOST_KEPT = 200;
const PREVIEW_WIDTH = 440;
const kept = new Map<string, VisualImage>();

/** In the colours of the page. Throws when the drawing is too large. */
export function renderVisualImage(
  spec: VisualSpec,
  options: Omit<RenderOptions, 'palette'>,
): VisualImage {
  const palette = currentPalette();
  const { display, maxWidth, holes } = options;
  const hidden = holes ? [...holes].sort().join() : '';
  const key = [visualSpecHash(spec), paletteKey(palette), display, maxWidth, hidden].join('|');
  const image = kept.get(key) ?? draw(spec, { ...options, palette });
  kept.delete(key);
  kept.set(key, image);
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!);
  return image;
}

/** For whoever shows a drawing before it is kept. */
export function renderPreviewImage(spec: VisualSpec): VisualImage {
  return renderVisualImage(spec, { display: 'block', maxWidth: PREVIEW_WIDTH });
}

function draw(spec: VisualSpec, options: RenderOptions): VisualImage {
  const { svg, width, height, alt } = renderVisual(spec, options);
  const safe = sanitizeSvg(svg);
  if (!safe.ok) throw new Error(`visual svg refused: ${safe.reason}`);
  return { url: svgDataUrl(safe.svg), width, height, alt };
}
