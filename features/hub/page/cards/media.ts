// One picture or one video of the vault, from edge to edge.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { type MediaKind, mediaKindOf, vaultMediaURL } from '#vault/common/links/media-paths.ts';
import { createWidget } from './kit/create-widget.ts';
import { emptyState } from './kit/markup.ts';

const ELEMENTS: Readonly<Record<MediaKind, (url: string) => string>> = {
  image: (url) =>
    `<img class="dash-w-media" src="${url}" alt="" loading="lazy" decoding="async" draggable="false">`,
  video: (url) =>
    `<video class="dash-w-media" src="${url}" muted playsinline controls preload="metadata"></video>`,
};

export function createMediaCard(kind: MediaKind) {
  return createWidget({
    read: (card) => ({ url: configuredMediaUrl(card.config().path, kind) }),
    draw: ({ url }) =>
      url ? ELEMENTS[kind](escapeHtml(url)) : insteadHtml(`dashgrid.w.${kind}.none`),
    finish(body) {
      const file = body.querySelector('.dash-w-media');
      file?.addEventListener('error', () => {
        body.innerHTML = insteadHtml('dashgrid.w.media.missing');
      });
    },
  });
}

function insteadHtml(key: string): string {
  return `<div class="dash-w-inset">${emptyState(translate(key))}</div>`;
}

/** Null for what is no file of this kind in the vault. */
export function configuredMediaUrl(path: string | undefined, kind: MediaKind): string | null {
  const file = (path ?? '').replace(/^\/+/, '');
  if (file === '' || /^[a-z][a-z0-9+.-]*:/i.test(file)) return null;
  return mediaKindOf(file) === kind ? vaultMediaURL(file) : null;
}
