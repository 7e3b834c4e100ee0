// Dresses the home page in the settings of the board that is shown.

import { translate } from '#base/page/i18n.ts';
import type { BoardAppearance } from '../../../common/dashboard/appearance.ts';
import { resolveBackgroundUrl } from './images.ts';

/**
 * The blur setting is a percentage of this, so 50 gives 20px.
 */
const CARD_MAX_BLUR_PX = 40;

/** The universe was made today: nobody comes back to it yet. */
let isFirstDay = false;

/**
 * Nothing here sets the flag back, so it holds for as long as the module stays loaded.
 */
export function markFirstDay(): void {
  isFirstDay = true;
}

export function headlineKey(): string {
  return isFirstDay ? 'hub.headline.first' : 'hub.headline.prefix';
}

/**
 * Can be called again after any change: each variable and class is either set or taken away, so
 * nothing is left over from the board shown before.
 */
export function applyAppearance(
  root: HTMLElement,
  hub: HTMLElement,
  { header, layout, style }: BoardAppearance,
): void {
  const isBarCentred = header.barAlign === 'center';
  const isCentred = header.align === 'center';
  // A content width of 0, or a bar that is not centred, gives null and so leaves the matter to the
  // style sheet.
  setVariables(root, {
    'card-opacity': String(style.cardOpacity / 100),
    'card-blur': pixels((style.blur / 100) * CARD_MAX_BLUR_PX),
    radius: pixels(style.radius),
    'card-border': pixels(style.border),
    'content-w': layout.contentWidth > 0 ? pixels(layout.contentWidth) : null,
    'head-gap': pixels(header.gap),
    'bar-justify': isBarCentred ? 'center' : null,
    'search-grow': isBarCentred ? '0' : null,
    'search-basis': isBarCentred ? '460px' : null,
    'search-order': isBarCentred ? '0' : null,
  });
  root.classList.toggle('dash-fit', layout.fitToPage);
  root.classList.toggle('dash-bar-center', isBarCentred);
  setShown(root.querySelector('.dash-search'), header.showSearch);

  setVariables(hub, {
    'title-size': pixels(header.titleSize),
    'logo-size': pixels(header.logoSize),
    'logo-align': header.showTitle ? 'center' : 'flex-start',
    'title-align': isCentred ? 'center' : 'flex-start',
    'title-text-align': isCentred ? 'center' : 'start',
    'title-mr': isCentred ? '0' : 'auto',
    'head-justify': isCentred ? 'center' : 'space-between',
  });
  hub.classList.toggle('dash-head-center', isCentred);
  setShown(hub.querySelector('.dash-logo'), header.showLogo);
  setShown(hub.querySelector('.vh-title'), header.showTitle);
  showLogo(hub.querySelector('.dash-logo'), header.logoImage);
  const headline = hub.querySelector<HTMLElement>('.vh-headline-prefix');
  if (headline) {
    headline.textContent = header.titleText || translate(headlineKey());
    // A title of the user's own empties the key, since that text is no translation.
    headline.dataset.i18n = header.titleText ? '' : headlineKey();
  }
}

function showLogo(logo: HTMLImageElement | null, image: string | null): void {
  if (!logo) return;
  const packaged = logo.dataset.defaultSrc ?? logo.src;
  const source = resolveBackgroundUrl(image) ?? packaged;
  // Set before the source, so that a vault picture that fails to load gives way to the packaged
  // one. Assigning the property replaces the handler of the previous call instead of adding to it.
  logo.onerror = () => {
    if (logo.src !== packaged) logo.src = packaged;
  };
  // Compares the attribute as written, because the src property gives back a resolved address. An
  // unchanged picture is not loaded again.
  if (logo.getAttribute('src') !== source) logo.src = source;
}

/** Null takes the variable away, so that the style sheet's own value holds. */
function setVariables(element: HTMLElement, values: Readonly<Record<string, string | null>>): void {
  for (const [name, value] of Object.entries(values)) {
    const variable = `--dash-${name}`;
    // A variable that is not set reads as an empty string, so null counts as unchanged there.
    if (element.style.getPropertyValue(variable) === (value ?? '')) continue;
    element.style.setProperty(variable, value);
  }
}

function setShown(element: HTMLElement | null, isShown: boolean): void {
  if (!element) return;
  element.classList.toggle('dash-off', !isShown);
  element.hidden = !isShown;
  if (isShown) element.removeAttribute('aria-hidden');
  else element.ariaHidden = 'true';
}

/**
 * Whole pixels only: a card blur of 33 percent comes to 13.2 and is written as 13px.
 */
function pixels(value: number): string {
  return `${Math.round(value)}px`;
}
