// The texts of the scripts that run in a page before its own.

import { createCodec } from './codec.ts';
import { installManners } from './manners.ts';
import { installMenu } from './menu.ts';
import { DIALOG_PATH, LARGE, RELAY_BINDING } from './messages.ts';
import { installPageEnd, type PageEndOptions } from './page-end.ts';
import { installRelay } from './relay.ts';

/** For the relay's own world, in every frame. */
export function relayScript(): string {
  return `(${installRelay})(globalThis.${RELAY_BINDING}, ${installMenu})`;
}

/** For the page's world in every frame; `preload` runs in the main frame only. */
export function pageScript(preload: string, schemes: string[]): string {
  const options: PageEndOptions = {
    platform: process.platform,
    schemes,
    large: LARGE,
    dialogPath: DIALOG_PATH,
  };
  return `{
    ${mannersScript('(url) => void open(url)')}
    if (window === window.top) {
      (${installPageEnd})((${createCodec})(), ${JSON.stringify(options)}, (shell) => {
        ${preload}
      });
    }
  }`;
}

/** For frames of foreign documents, which have no way out. */
export function mannersScript(openLink = '() => {}'): string {
  return `(${installManners})(${process.platform === 'darwin'}, ${openLink});`;
}
