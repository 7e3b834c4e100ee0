// A small live picture of a page or a script: the page itself in a frame that runs nothing, or how the
// code begins.

import { injectPreviewCsp } from '#features/rendering/common/preview-policy.ts';
import type { Artifact, ArtifactKey } from './artifacts.ts';

/** Pages are laid out at this width and then made smaller. */
export const PAGE_THUMB_WIDTH = 1200;
const PAGE_THUMB_HEIGHT = (PAGE_THUMB_WIDTH * 3) / 4;
const CODE_PREVIEW_LINES = 14;

/** Undefined when it cannot be read. */
export type ReadArtifact = (artifact: ArtifactKey) => Promise<string | undefined>;

export async function fillPageThumbnail(
  artifact: Artifact,
  plate: HTMLElement,
  read: ReadArtifact,
): Promise<void> {
  const text = await read(artifact);
  if (!text || !plate.isConnected) return;
  if (artifact.kind === 'page') {
    plate.replaceChildren(pageFrame(text, artifact.title));
    return;
  }
  const source = document.createElement('pre');
  source.className = 'np-card-src';
  source.textContent = text.split('\n', CODE_PREVIEW_LINES).join('\n');
  plate.replaceChildren(source);
}

function pageFrame(html: string, title: string): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.className = 'np-card-frame';
  frame.setAttribute('sandbox', '');
  frame.setAttribute('aria-hidden', 'true');
  frame.setAttribute('scrolling', 'no');
  frame.tabIndex = -1;
  frame.title = title;
  frame.width = String(PAGE_THUMB_WIDTH);
  frame.height = String(PAGE_THUMB_HEIGHT);
  frame.srcdoc = injectPreviewCsp(html);
  return frame;
}
