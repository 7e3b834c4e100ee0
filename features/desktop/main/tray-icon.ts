// The icon beside the system's clock: a filled triangle on nothing, at two resolutions.

/** Black, for macOS to recolour as its menu bar wants it. */
const TRAY_ICON_TEMPLATE_16 =
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQCAYAAAAf8/9hAAAARklEQVR42s2TsQ0AMAjDOI3PfVq70K1CQBaQstpeMNt+HhsfsbH9xHxqfwAU+6iCDwDF3qogAaDYSxUUACj2tIIGgD3fdgEisUe5qoUrkQAAAABJRU5ErkJggg==';
const TRAY_ICON_TEMPLATE_32 =
  'iVBORw0KGgoAAAANSUhEUgAAACAAAAAgCAYAAABzenr0AAAAd0lEQVR42u2WMQ7AIAzEeBo/99PahW6oKpDgDpyU3faUUs7O1lbbaaOdZn+1q5b9A4Bpr1SgA4Bpv7UCLwCY9lsq8AEA0z61AgMAmPYpFZgAwLQPrcACAKZ9SAUCADDtlyoQCIBpP1WBBABM+6EKJAJoH/TZf3cDfe4e8MEDRa0AAAAASUVORK5CYII=';

/** White, for the task bars of Windows and Linux. */
const TRAY_ICON_LIGHT_16 =
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQCAYAAAAf8/9hAAAAVElEQVR42sWTQQoAIAgEfVo/92lGYCBo4hqRsNeZuUgiQjej14ChawNY1wIs877RAbABMAqw9rSiYk8rqvZjRdV+rEDsYQViDytQu6tA7a6Cvn/jBOROROZjftd8AAAAAElFTkSuQmCC';
const TRAY_ICON_LIGHT_32 =
  'iVBORw0KGgoAAAANSUhEUgAAACAAAAAgCAYAAABzenr0AAAAj0lEQVR42u3XQQrAIAxEUY/mzT1aSsGCGzWJMwkFhezn/Z1FRErmlTvg7wNqv7QBrV/KgFf+vZoxoA0DWvSAUX9UAaE/qoDSuyug9O4KSL2rAlLvqoDWmyug9eYKDL2pAkNvqsDSqyuw9OoKTL2qAlOvqsDWbyuw9dsKEfplhQj9skKUflohSj+tcH9Gd8ADXjMTpCviYr0AAAAASUVORK5CYII=';

/** PNG images for this system, smallest first. */
export function trayIcons(platform = process.platform): Uint8Array[] {
  const pair =
    platform === 'darwin'
      ? [TRAY_ICON_TEMPLATE_16, TRAY_ICON_TEMPLATE_32]
      : [TRAY_ICON_LIGHT_16, TRAY_ICON_LIGHT_32];
  return pair.map((image) => Buffer.from(image, 'base64'));
}
