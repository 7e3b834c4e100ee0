// The colours in which drawings are painted now. An image does not see those of the page.

import { currentTheme, onThemeChange } from '#base/page/theme.ts';
import { paletteFromTokens, type VisualPalette } from '../../common/render/palette.ts';

const listeners = new Set<() => void>();
let palette: VisualPalette | undefined;
let accent = '';

/** The same object until a colour changes. */
export function currentPalette(): VisualPalette {
  if (!palette) {
    const style = getComputedStyle(document.body);
    palette = paletteFromTokens((token) => style.getPropertyValue(token), currentTheme());
  }
  return palette;
}

/** Tells of another theme and of another accent. */
export function onPaletteChange(listener: () => void): void {
  if (listeners.size === 0) follow();
  listeners.add(listener);
}

function follow(): void {
  const chosenAccent = () => document.documentElement.style.getPropertyValue('--accent');
  accent = chosenAccent();
  onThemeChange(change);
  new MutationObserver(() => {
    if (accent === chosenAccent()) return;
    accent = chosenAccent();
    change();
  }).observe(document.documentElement, { attributeFilter: ['style'] });
}

function change(): void {
  palette = undefined;
  for (const listener of listeners) listener();
}
