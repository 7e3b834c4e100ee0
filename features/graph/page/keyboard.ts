// Whether a plain key is meant for the universe.

import { isTypingTarget } from '#base/page/typing.ts';
import { isCovered } from '#base/ui/overlays.ts';

/** What has the focus and uses keys itself, a note that is read among them. */
const OWNERS = '[role]:not([role="button"]), [tabindex], summary, iframe, audio, video';

export function hasUniverseKeyboard(): boolean {
  return isInSight() && !isTypingTarget() && !document.activeElement?.closest(OWNERS);
}

/** Neither the home page, nor windows, nor a dialog lie over the universe. */
function isInSight(): boolean {
  const { classList } = document.body;
  return !classList.contains('tx-view-hub') && !classList.contains('wm-covered') && !isCovered();
}
