// Shows a note to read inside any element: beside others, in a list, in a card.

import { escapeHtml } from '#base/common/escape-html.ts';
import { handle } from '#base/page/handles.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { noteDirOf } from '#vault/common/links/media-paths.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { isFileLink } from '#vault/page/linked-files.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { type KnownNotes, noteFinder, renderMarkdown } from '../common/markdown.ts';
import { renderFrontmatterProperties } from '../common/properties.ts';
import { getStrictLineBreaks } from './display-prefs.ts';
import { enhanceRenderedNote } from './enhance.ts';

/** Fills the places that a rendered note holds for drawings and quizzes. */
export type MountEmbeds = (root: HTMLElement, note: { path: string; text: string }) => void;

/** For every note that is shown to read, once the page can draw them. */
export const [setEmbedMounter, embedMounter] = handle<MountEmbeds>();

const pathSets = new WeakMap<NoteIndexManifest, KnownNotes>();

/** The notes of the index; null while there is none, and then no link counts as broken. */
export function indexPathSet(): KnownNotes | null {
  const manifest = getNoteIndexManifest();
  if (!manifest) return null;
  let paths = pathSets.get(manifest);
  if (!paths) {
    paths = new Set(Object.keys(manifest.entries));
    pathSets.set(manifest, paths);
  }
  return paths;
}

export function renderReadMode(
  element: HTMLElement,
  text: string,
  path: string | null,
  notes: KnownNotes | null = indexPathSet(),
): void {
  const wasOpen = notePropsDetails(element)?.open;
  element.dataset.surfaceMode = 'read';
  element.innerHTML = readModeHtml(text, path, notes);
  const properties = notePropsDetails(element);
  if (properties) properties.open = wasOpen ?? false;
  enhanceRenderedNote(element, { animate: false });
  embedMounter()?.(element, { path: path ?? '', text });
  makeWikilinksReachable(element);
}

function readModeHtml(text: string, path: string | null, notes: KnownNotes | null): string {
  const labels = {
    title: translate('noteProps.title'),
    count: (n: number) => translatePlural('noteProps.count', n),
  };
  const assetBase = noteDirOf(path ?? '');
  return (
    renderFrontmatterProperties(text, notes, { labels }) +
    renderMarkdown(text, notes, { assetBase, breaks: !getStrictLineBreaks() })
  );
}

/** An element for `renderReadMode`; `wait` shows until the note is there. */
export function readHostHtml(extraClass: string, path: string, wait = ''): string {
  const waiting = wait && `<p class="zr-read-wait">${escapeHtml(wait)}</p>`;
  const place = path && ` data-note-path="${escapeHtml(path)}"`;
  return `<div class="zr-read-host ${extraClass}"><div class="zr-content" data-surface-mode="read"${place}>${waiting}</div></div>`;
}

function notePropsDetails(element: Element): HTMLDetailsElement | null {
  return element.querySelector<HTMLDetailsElement>(':scope > details.zr-props');
}

/** Notes come and go while a text stays on screen. */
export function markBrokenLinks(root: ParentNode, notes: KnownNotes | null): void {
  const leadsToNote = noteFinder(notes);
  for (const link of root.querySelectorAll<HTMLElement>('a.zr-wiki')) {
    const { target = '' } = link.dataset;
    const isBroken = !leadsToNote(target) && !isFileLink(target);
    link.classList.toggle('zr-broken', isBroken);
    link.ariaDisabled = isBroken ? 'true' : null;
  }
}

export function makeWikilinksReachable(root: ParentNode): void {
  for (const link of root.querySelectorAll<HTMLElement>('a.zr-wiki')) {
    link.tabIndex = 0;
    link.role = 'link';
    if (isFileLink(link.dataset.target ?? '')) link.classList.remove('zr-broken');
    if (link.classList.contains('zr-broken')) link.ariaDisabled = 'true';
  }
}
