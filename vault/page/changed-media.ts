// Shows a picture, a sound or a video anew once its file has changed, wherever it is shown.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { renewVaultMedia, vaultMediaURL } from '../common/links/media-paths.ts';

/** An address as it stands in an attribute, with its path; players have one of the web. */
const ADDRESS =
  /(?:orvane-vault:\/|https:\/\/orvane-vault\.invalid)\/v\/([^"')\s?#]+)(?:\?[^"')\s#]*)?/g;
const SHOWN_IN = ['src', 'poster', 'style'] as const;

export function followChangedMedia(): void {
  getOrvane()?.vault?.onMediaChanged?.(({ paths }) => {
    const changed = new Set(paths);
    for (const path of changed) renewVaultMedia(path);
    for (const attribute of SHOWN_IN) showAnew(attribute, changed);
  });
}

function showAnew(attribute: string, changed: ReadonlySet<string>): void {
  for (const element of document.querySelectorAll(`[${attribute}*="orvane-vault"]`)) {
    const text = element.getAttribute(attribute)!;
    const renewed = text.replace(ADDRESS, (address, encoded: string) => {
      const path = decodeURIComponent(encoded);
      if (!changed.has(path)) return address;
      const name = /[?&](name=[^&]*)/.exec(address)?.[1];
      return vaultMediaURL(path) + (name ? `&${name}` : '');
    });
    if (renewed !== text) element.setAttribute(attribute, renewed);
  }
}
