// Resting the pointer on a wikilink shows the note that it leads to.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import { isFileLink } from '#vault/page/linked-files.ts';
import { headingOfLink, headingStart } from '../common/headings.ts';
import { noteBeginning } from '../common/pieces.ts';
import { indexPathSet, readHostHtml, renderReadMode } from './read-mode.ts';

const OPEN_MS = 400;
const CLOSE_MS = 150;
const CARD_WIDTH = 380;
const GAP = 6;
const MARGIN = 8;
const COPYING = /^(?:Control|Meta|c)$/i;
const LINKS = 'a.zr-wiki[data-target], .cm-lp-wiki[data-wiki]';

/** For the whole page; returns what ends it. */
export function attachWikilinkPreview(page: Document = document): () => void {
  let card: HTMLElement | undefined;
  let shownFor: Element | undefined;
  let waiting: Element | undefined;
  let openTimer: ReturnType<typeof setTimeout> | undefined;
  let closeTimer: ReturnType<typeof setTimeout> | undefined;
  let forgetOverlay: (() => void) | undefined;
  let latest = 0;

  function close(): void {
    stopWaiting();
    hide();
  }

  function stopWaiting(): void {
    clearTimeout(openTimer);
    waiting = undefined;
  }

  /** The next link may be waiting already. */
  function hide(): void {
    clearTimeout(closeTimer);
    latest++;
    card?.remove();
    card = shownFor = undefined;
    forgetOverlay?.();
    forgetOverlay = undefined;
  }

  function closeSoon(): void {
    stopWaiting();
    clearTimeout(closeTimer);
    closeTimer = setTimeout(hide, CLOSE_MS);
  }

  async function open(link: HTMLElement): Promise<void> {
    const turn = ++latest;
    const made = await makeCard(link);
    const dialog = page.querySelector('dialog:modal');
    if (turn !== latest || !link.isConnected || (dialog && !dialog.contains(link))) return;
    close();
    card = made;
    shownFor = link;
    card.addEventListener('mouseenter', () => clearTimeout(closeTimer));
    card.addEventListener('mouseleave', closeSoon);
    page.body.append(card);
    place(card, link.getBoundingClientRect());
    forgetOverlay = registerTransientOverlay({ el: card, close });
  }

  function onOver({ target, ctrlKey, metaKey }: MouseEvent): void {
    if (ctrlKey || metaKey) return; // a shortcut is on its way
    const element = target as Element;
    const link = element.closest<HTMLElement>(LINKS);
    if (card?.contains(element) || !link || !leadsToOtherNote(wikilinkTargetOf(link))) return;
    if (link === shownFor) clearTimeout(closeTimer);
    else if (link !== waiting) {
      clearTimeout(openTimer);
      waiting = link;
      openTimer = setTimeout(() => void open(link), OPEN_MS);
    }
  }

  function onOut({ target, relatedTarget }: MouseEvent): void {
    const link = (target as Element).closest(LINKS);
    const next = relatedTarget as Node | null;
    if (link && !link.contains(next) && !card?.contains(next)) closeSoon();
  }

  function onElsewhere({ target }: Event): void {
    if ((card || waiting) && !card?.contains(target as Node)) close();
  }

  /** A key is meant for what lies below; only Escape, and copying from the card, are its own. */
  function onKey({ key }: KeyboardEvent): void {
    const isCopying = COPYING.test(key) && hasSelection(card);
    if ((card || waiting) && key !== 'Escape' && !isCopying) close();
  }

  // It waits for the pointer to move: a link that comes to lie under it was not pointed at.
  page.addEventListener('mousemove', onOver);
  page.addEventListener('mouseout', onOut);
  page.addEventListener('scroll', onElsewhere, { capture: true, passive: true });
  page.addEventListener('pointerdown', onElsewhere, true);
  page.addEventListener('keydown', onKey, true);
  const forgetNotes = eventBus.on('note:opened', close); // its link is gone
  return () => {
    forgetNotes();
    close();
    page.removeEventListener('mousemove', onOver);
    page.removeEventListener('mouseout', onOut);
    page.removeEventListener('scroll', onElsewhere, true);
    page.removeEventListener('pointerdown', onElsewhere, true);
    page.removeEventListener('keydown', onKey, true);
  };
}

function hasSelection(element: HTMLElement | undefined): boolean {
  const selection = getSelection();
  return !selection?.isCollapsed && element?.contains(selection?.anchorNode ?? null) === true;
}

function leadsToOtherNote(target: string): boolean {
  return !/^(?:#|$)/.test(target) && !isFileLink(target);
}

/** What a link in a note or in the editor says between its brackets. */
function wikilinkTargetOf(link: HTMLElement): string {
  return (link.dataset.target ?? link.dataset.wiki ?? link.textContent ?? '').trim();
}

function hostNotePathOf(element: Element): string | null {
  return element.closest<HTMLElement>('[data-note-path]')?.dataset.notePath ?? null;
}

async function makeCard(link: HTMLElement): Promise<HTMLElement> {
  const target = wikilinkTargetOf(link);
  const name = target.replace(/[|#].*/s, '');
  const notes = indexPathSet();
  const path = notes && wikilinkIndexFor(notes).resolve(target, hostNotePathOf(link));
  const text = path
    ? await getOrvane()
        ?.vault?.readNote?.(path)
        .catch(() => undefined)
    : undefined;
  const card = document.createElement('div');
  card.className = 'ui-link-preview';
  card.role = 'dialog';
  card.ariaLabel = translate('ui.linkPreview.label', { name });
  if (path && text !== undefined) {
    card.innerHTML = readHostHtml('ui-link-preview-body', path);
    const part = text.slice(Math.max(0, headingStart(text, headingOfLink(target))));
    renderReadMode(card.querySelector('.zr-content')!, noteBeginning(part), path, notes);
  } else {
    const missing = document.createElement('p');
    missing.className = 'ui-link-preview-missing';
    missing.textContent = translate('ui.linkPreview.missing', { name });
    card.append(missing);
  }
  return card;
}

/** Below the link, or above where there is more room. */
function place(card: HTMLElement, link: DOMRect): void {
  const rightmost = window.innerWidth - CARD_WIDTH - MARGIN;
  const { height } = card.getBoundingClientRect();
  const below = link.bottom + GAP;
  const above = link.top - GAP - height;
  const fitsBelow = below + height <= window.innerHeight - MARGIN;
  card.style.left = `${Math.max(MARGIN, Math.min(link.left, rightmost))}px`;
  card.style.top = `${fitsBelow || above <= MARGIN ? below : above}px`;
}
