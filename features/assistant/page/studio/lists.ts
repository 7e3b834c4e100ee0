// All that is kept, as the Studio shows it: beside a page, and in place of one. A list that cannot be
// had leaves the last one known.

import { translate } from '#base/page/i18n.ts';
import type { ArtifactSummary, PageSummary } from '#contract/channels/kivo.ts';
import { type Artifact, type ArtifactKey, mergeArtifactLists } from './artifacts.ts';
import type { MenuPlace } from './card-menu.ts';
import { createPagesGallery } from './gallery.ts';
import type { StudioShelf } from './shelf.ts';
import { createWarning } from './warning.ts';

export interface ArtifactListsOptions {
  shelf: StudioShelf;
  /** Beside what is shown. */
  side: HTMLElement;
  /** Where nothing is shown. */
  main: HTMLElement;
  onOpen(artifact: Artifact): void;
  onMenu(artifact: Artifact, place: MenuPlace): void;
  onCreate(): void;
}

export function createArtifactLists(options: ArtifactListsOptions) {
  const { shelf, side, main, onOpen, onMenu, onCreate } = options;
  const warning = createWarning('np-list-warn');
  let pages: readonly PageSummary[] = [];
  let code: readonly ArtifactSummary[] = [];
  let isStale = false;
  let latest = 0;
  let current: ArtifactKey | null = null;

  async function refresh(): Promise<void> {
    const turn = ++latest;
    const [pageList, codeList] = await Promise.all([shelf.list(), shelf.listCode()]);
    if (turn !== latest) return;
    if (pageList.ok) pages = pageList.pages;
    if (codeList.ok) code = codeList.artifacts;
    isStale = !pageList.ok || !codeList.ok;
    render();
  }

  function render(): void {
    const artifacts = mergeArtifactLists(pages, code);
    if (isStale) {
      const state = artifacts.length > 0 ? 'stale' : 'unavailable';
      warning.show(translate(`kivoPages.list.${state}`), refresh);
    } else warning.hide();
    const shown = { onOpen, onMenu, read: shelf.read, isUnavailable: isStale };
    const returnFocus = [side, main].map(cardFocus);
    side.replaceChildren(createPagesGallery(artifacts, shown));
    main.replaceChildren(createPagesGallery(artifacts, { ...shown, onCreate }));
    for (const giveBack of returnFocus) giveBack();
    mark(current);
  }

  /** Which one stands beside the list; null for none. */
  function mark(next: ArtifactKey | null): void {
    current = next;
    for (const card of side.querySelectorAll<HTMLElement>('.np-card')) {
      const isCurrent = card.dataset.kind === next?.kind && card.dataset.id === next?.id;
      card.querySelector('.np-card-open')!.ariaCurrent = isCurrent ? 'true' : null;
    }
  }

  return { warning: warning.dom, refresh, render, mark };
}

/** Call it before the cards of `list` are drawn anew: it answers what puts the keyboard back on its card. */
function cardFocus(list: HTMLElement): () => void {
  const button = list.contains(document.activeElement) ? document.activeElement : null;
  const card = button?.closest<HTMLElement>('.np-card');
  const cards = () => [...list.querySelectorAll<HTMLElement>('.np-card')];
  const at = card ? cards().indexOf(card) : -1;
  return () => {
    if (!card || !button) return;
    const next = cards();
    // Renamed or deleted, it leaves its place to another.
    const same =
      next.find(({ dataset }) => dataset.id === card.dataset.id) ?? next[at] ?? next.at(-1);
    const target = button.matches('.np-card-more') ? '.np-card-more' : '.np-card-open';
    const heir = same?.querySelector<HTMLElement>(target) ?? list.closest<HTMLElement>('.np-panel');
    heir?.focus();
  };
}
