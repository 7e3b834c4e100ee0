// Learning from a drawing: questions beside it, and flashcards of them.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { tellPage } from '#base/page/page-events.ts';
import type { VisualizeOptions } from '#features/notes/page/note/additions.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { recallCards, type VisualDeck, visualDeck, visualDeckPrefix } from '../../common/recall.ts';
import { findVisualEmbeds } from '../../common/text/embeds.ts';
import { surfaceForVisual } from '../create/sessions.ts';
import { coverFigures } from '../show/figures.ts';
import { type ResolvedVisual, resolveVisual } from '../show/resolve.ts';
import { visualsRuntime } from '../show/runtime.ts';
import { createRecallDrawer } from './drawer.ts';

/** The user's flashcards, as far as drawings need them. */
export interface FlashcardStore {
  getDeck(id: string): { cards: readonly { front: string; back: string }[] } | null;
  /** Newest first. */
  listDeckIds(): readonly string[];
  upsertGeneratedDeck(deck: VisualDeck): unknown;
}

type Drawer = ReturnType<typeof createRecallDrawer>;

const FAILURES = {
  'ref-missing': 'visuals.error.notFound',
  'not-a-visual': 'visuals.error.notFound',
  'invalid-spec': 'visuals.error.invalidSpec',
  'unsupported-version': 'visuals.state.unsupportedVersion',
} as const;

/** One for each sheet. */
const drawers = new WeakMap<HTMLElement, Drawer>();
const DECK_TOAST_MS = 8000;

export async function recallVisual(path: string, store: FlashcardStore): Promise<void> {
  const found = await read(path);
  if (!found) return;
  const surface = surfaceForVisual(path);
  if (!surface) {
    tell('error', 'visuals.guided.unavailable');
    return;
  }
  const { spec } = found;
  const cards = recallCards(spec);
  if (cards.length === 0) {
    tell('info', 'visuals.guided.nothing');
    return;
  }
  const { sheet, restoreFocus } = surface;
  const drawer = drawers.get(sheet) ?? createRecallDrawer({ sheet, restoreFocus });
  drawers.set(sheet, drawer);
  drawer.open({
    title: spec.title.text,
    lang: spec.lang,
    cards,
    createDeck: () => createFlashcards(path, store),
    onLeave: () => uncover(),
  });
  // The answers would stand beside the questions.
  const shown = `.zv-figure[data-visual-path="${CSS.escape(path)}"]`;
  const uncover = coverFigures(surface.mount.querySelectorAll<HTMLElement>(shown));
  closeWithDrawing(drawer, path, surface);
}

/** Whatever else changes in the note, the answers stay. */
function closeWithDrawing(drawer: Drawer, path: string, host: VisualizeOptions): void {
  const name = noteBaseName(path);
  const isShown = () =>
    host.hostPath() === path ||
    findVisualEmbeds(host.markdown() ?? '').some(({ target }) => target === name);
  const observer = new MutationObserver(() => {
    if (drawer.isOpen() && isShown()) return;
    observer.disconnect();
    drawer.close();
  });
  observer.observe(host.mount, { childList: true, subtree: true });
}

/** Drawings whose cards are being made. */
const making = new Set<string>();

/** True when the cards lie among the flashcards now; the user hears of the rest. */
export async function createFlashcards(path: string, store: FlashcardStore): Promise<boolean> {
  if (making.has(path)) return false;
  making.add(path);
  try {
    const found = await read(path);
    return found !== undefined && keepDeck(found, store);
  } finally {
    making.delete(path);
  }
}

function keepDeck(found: ResolvedVisual, store: FlashcardStore): boolean {
  const { spec, path, sourceText, sourcePath } = found;
  const deck = visualDeck(spec, sourceText === null ? path : (sourcePath ?? path));
  if (deck.cards.length === 0) {
    tell('info', 'visuals.guided.nothing');
    return false;
  }
  const { deckId } = deck;
  const textOf = (cards: readonly { front: string; back: string }[] = []) =>
    JSON.stringify(cards.map(({ front, back }) => [front, back]));
  const related = store.listDeckIds().filter((id) => id.startsWith(visualDeckPrefix(spec)));
  const same = related.find((id) => textOf(store.getDeck(id)?.cards) === textOf(deck.cards));
  const known = store.getDeck(deckId) ? deckId : same;
  if (known !== undefined) {
    tell('info', 'visuals.guided.exists');
    tellPage('orvane:sr-open', { deckId: known });
    return true;
  }
  try {
    store.upsertGeneratedDeck(deck);
  } catch (error) {
    console.warn('[visuals] flashcards : écriture en échec', error);
  }
  if (store.getDeck(deckId)?.cards.length !== deck.cards.length) {
    eventBus.emit('toast:error', {
      message: translate('visuals.guided.failed'),
      sub: translate('visuals.guided.failedSub'),
    });
    return false;
  }
  eventBus.emit('toast:success', {
    message: translate('visuals.guided.created', { n: deck.cards.length }),
    ...(related.length > 0 && { sub: translate('visuals.guided.previousDeck') }),
    action: {
      label: translate('visuals.guided.review'),
      onClick: () => tellPage('orvane:sr-open', { deckId }),
    },
    duration: DECK_TOAST_MS,
  });
  return true;
}

async function read(path: string): Promise<ResolvedVisual | undefined> {
  const runtime = visualsRuntime();
  if (!runtime) return undefined;
  try {
    const request = { target: noteBaseName(path), hostPath: '' };
    const found = await resolveVisual(request, runtime.io);
    if (found.state === 'ok') return found;
    tell('error', FAILURES[found.state]);
  } catch (error) {
    console.warn('[visuals] mode guidé : lecture impossible', error);
    tell('error', 'visuals.state.readFailed');
  }
  return undefined;
}

function tell(kind: 'info' | 'error', key: string): void {
  eventBus.emit(`toast:${kind}`, { message: translate(key) });
}
