// The ritual of the day: one card after the other, each done or passed, and a short account at the end.

import '../sitting.css';
import './ritual.css';
import { localDateIso } from '#base/common/local-date.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { tellPage } from '#base/page/page-events.ts';
import { writeStoredString } from '#base/page/storage/index.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay, topOverlayElement } from '#base/ui/overlays.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import type { RitualPhase } from '../../common/resurface/briefing.ts';
import {
  type FullCard,
  type LateCard,
  type ResurfaceCard,
  type ReviewDueCard,
  ritualCardPaths,
} from '../../common/resurface/ritual-cards.ts';
import { pickRitualCards } from '../../common/resurface/ritual-deck.ts';
import {
  composeDayDeck,
  type DayRitualProfile,
  insertLateCard,
  loadDayRitualProfile,
  recordClosedRitual,
  ritualWhyLine,
} from '../profile.ts';
import { recallAct, wireRecallCard } from '../recall/controls.ts';
import type { RecallContext } from '../recall/flow.ts';
import type { RecallServices } from '../recall/services.ts';
import { cardBodyHtml } from './card-body.ts';
import { readCachedModelLens } from './cards/model-lens.ts';
import { buildReviewDueCard } from './cards/review-due.ts';
import { createDecisions } from './decisions.ts';
import { emptyDeckHtml, greetingText, RITUAL_HTML } from './frame.ts';
import {
  daysSinceLastRitual,
  type GatheredRitual,
  gatherRitualInputs,
  type RitualSources,
} from './inputs.ts';
import { actionQueueCard, askForLateCards, noteInserted } from './late-cards.ts';
import { awardRitual, recapHtml } from './recap.ts';
import {
  clearRitualSession,
  loadRitualSession,
  noStats,
  recordRecentPicks,
  saveRitualSession,
} from './saved.ts';
import { createStepAside } from './step-aside.ts';
import { followSwipe } from './swipe.ts';
import { counterOf, openTarget, type RitualTargets, refusalOf, showNote } from './targets.ts';
import { logRitualEvent, type RitualAction } from './telemetry.ts';
import { createRitualTimer } from './timer.ts';

export interface RitualOptions extends RitualTargets {
  sources: RitualSources;
  recall: RecallServices;
}

/** A date that has come is asked for beforehand where nothing else may open the ritual. */
type KnownRitual = GatheredRitual & { reviewDue?: ReviewDueCard | null };

const EXIT_MS = 240;
/** The first card is on screen by then. */
const LATE_CARDS_MS = 200;

export function createDailyResurface(options: RitualOptions) {
  const dom = createElement(RITUAL_HTML);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const [greeting, progress, stage] = [slot('greeting'), slot('progress'), slot('stage')];
  const controls = slot('controls');
  const timer = createRitualTimer(slot('timer'));
  const aside = createStepAside(dom);
  const actButton = dom.querySelector<HTMLButtonElement>('.dr-act')!;
  const core = createBrandMark({ className: 'dr-mark', partPrefix: 'dr-mark' });
  document.getElementById(dom.id)?.remove();
  document.body.append(dom);

  let deck: ResurfaceCard[] = [];
  let index = 0;
  let profile: DayRitualProfile | undefined;
  let stats = noStats();
  let phase: RitualPhase | undefined;
  let daysSinceLast = 0;
  let startedAt = 0;
  /** When the deck was shown; 0 before. */
  let openedAt = 0;
  /** Each opening has a number: what an earlier one still gathers is of no use. */
  let opening = 0;
  let shownIndex = -1;
  let isLeaving = false;
  let hasFinished = false;
  /** Since the last Act. */
  let hasReviewed = false;

  const isOpen = () => dom.classList.contains('on');
  const current = () => deck[index];
  const isPlaying = () => isOpen() && current() !== undefined && !aside.isAside() && !isLeaving;
  const track = (action: RitualAction) => {
    logRitualEvent('card_action', { kind: current()?.kind, action });
  };
  const decisions = createDecisions({
    settle,
    track,
    advance: (card) => card === current() && leave('left'),
    skip: () => skip(),
    openNote: (path) => openBeside(() => showNote(path, options)),
  });

  /** By itself it only opens for something to do: news alone would stand in the way. False when it stayed away. */
  async function showIfAny(): Promise<boolean> {
    if (isOpen()) return false;
    const asksSomething = (cards: ResurfaceCard[]) => cards.some(({ kind }) => kind !== 'briefing');
    const saved = savedRitual();
    if (saved) {
      if (!asksSomething(saved.cards.slice(saved.idx))) return false;
      await show();
      return true;
    }
    const known: KnownRitual = await gatherRitualInputs(options.sources);
    if (!asksSomething(planDeck(known).deck)) {
      if (getNoteIndexManifest()) known.reviewDue = await buildReviewDueCard();
      if (!asksSomething(planDeck(known).deck)) return false;
    }
    await show(known);
    return true;
  }

  /** Until the universe has notes, nobody knows which are gone. */
  function savedRitual() {
    const { nodes, nodeById } = options.sources;
    return loadRitualSession((path) => nodes.length === 0 || nodeById.has(path));
  }

  async function show(known?: KnownRitual): Promise<void> {
    if (isOpen()) {
      if (aside.isAside()) aside.comeBack();
      return;
    }
    const turn = ++opening;
    deck = [];
    index = 0;
    shownIndex = -1;
    openedAt = 0;
    hasFinished = isLeaving = false;
    decisions.lines.clear();
    dom.hidden = false;
    dom.classList.add('on');
    const saved = savedRitual();
    if (saved) {
      ({ cards: deck, idx: index, stats, phase } = saved);
      daysSinceLast = saved.daysSinceLastResurface;
      startedAt = Date.now() - saved.elapsedMs;
      profile = loadDayRitualProfile(deck.flatMap(ritualCardPaths));
      showDeck();
      return;
    }
    stats = noStats();
    phase = undefined;
    startedAt = Date.now();
    daysSinceLast = daysSinceLastRitual(startedAt);
    showLoading();
    try {
      const gathered = known ?? (await gatherRitualInputs(options.sources));
      if (turn === opening && isOpen()) play(gathered, turn);
    } catch (error) {
      console.error('[daily-resurface] the ritual could not be planned', error);
      if (turn === opening && isOpen()) showDeck();
    }
  }

  function planDeck({ input, notes, reviewDue = null }: KnownRitual) {
    const planned = loadDayRitualProfile(notes.map(({ path }) => path));
    const modelLens = readCachedModelLens() ?? undefined;
    let deck = composeDayDeck(planned, pickRitualCards({ ...input, modelLens }), input);
    const queued = input.phased.phase === 'first-run' ? null : actionQueueCard();
    for (const card of [queued, reviewDue]) {
      deck = (card && insertLateCard(planned, deck, card, deck.length > 0 ? 0 : -1)) ?? deck;
    }
    return { profile: planned, deck };
  }

  function play(gathered: KnownRitual, turn: number): void {
    const { input, notes, pendingTensionPaths } = gathered;
    phase = input.phased.phase;
    ({ profile, deck } = planDeck(gathered));
    writeStoredString('RESURFACE_LAST_SHOWN', String(Date.now()));
    showDeck();
    persist();
    if (phase === 'first-run') return;
    const lens = { notes, pendingTensionPaths, hasTension: input.tensions.length > 0 };
    const isWanted = () => turn === opening && isOpen();
    setTimeout(() => {
      if (isWanted()) askForLateCards(lens, (card) => isWanted() && take(card));
    }, LATE_CARDS_MS);
  }

  /** Behind the card on screen, once of each kind. What waited already also ends an empty ritual. */
  function take(card: LateCard): boolean {
    const isWaiting =
      card.kind === 'review-due' ||
      card.kind === 'ext-task' ||
      (card.kind === 'identity' && card.coldStart);
    const isFirst = deck.length === 0 && isWaiting;
    const isWanted =
      isOpen() && (isFirst || index < deck.length) && deck.every(({ kind }) => kind !== card.kind);
    const at = isFirst ? -1 : index;
    const next = isWanted && profile ? insertLateCard(profile, deck, card, at) : null;
    if (!next) return false;
    if (card.kind === 'identity') decisions.lines.clear();
    deck = next;
    noteInserted(card);
    persist();
    if (isFirst) startPlaying();
    else drawProgress();
    return true;
  }

  function persist(): void {
    if (deck.length === 0) return;
    saveRitualSession({
      dateKey: localDateIso(new Date()),
      cards: deck,
      idx: index,
      stats,
      phase,
      elapsedMs: Math.max(0, Date.now() - startedAt),
      daysSinceLastResurface: daysSinceLast,
    });
  }

  function settle(card: ResurfaceCard): void {
    persist();
    if (isOpen() && current() === card) drawCard();
  }

  function showLoading(): void {
    greeting.textContent = greetingText(daysSinceLast, phase, new Date());
    drawProgress();
    controls.hidden = true;
    stage.innerHTML = `<div class="dr-card dr-loading" aria-busy="true"><p class="dr-why">${translate('resurface.loading.reading')}</p>
      <div class="dr-card-body"><div class="ui-skel"></div><div class="ui-skel"></div></div></div>`;
  }

  function showDeck(): void {
    greeting.textContent = greetingText(daysSinceLast, phase, new Date());
    openedAt = Date.now();
    logRitualEvent('ritual_open', {
      phase,
      n_cards: deck.length,
      kinds: deck.map(({ kind }) => kind),
    });
    if (deck.length === 0) {
      drawProgress();
      controls.hidden = true;
      stage.innerHTML = emptyDeckHtml();
      stage.querySelector('button')!.focus();
      return;
    }
    startPlaying();
  }

  function startPlaying(): void {
    controls.hidden = false;
    drawCard();
    timer.start(startedAt);
    focusAct();
  }

  function drawProgress(): void {
    const dots = deck.map((_, at) => {
      const state = at < index ? ' done' : at === index ? ' active' : '';
      return createElement(`<i class="dr-dot${state}" style="--i:${at}"></i>`);
    });
    progress.ariaValueMax = String(deck.length);
    progress.ariaValueNow = String(index);
    progress.style.setProperty('--at', String(index));
    progress.style.setProperty('--of', String(Math.max(1, deck.length)));
    for (const dot of progress.querySelectorAll('.dr-dot')) dot.remove();
    progress.prepend(...dots);
    if (deck.length > 0 && !core.isConnected) progress.append(core);
    core.toggleAttribute('hidden', deck.length === 0);
  }

  function drawCard(): void {
    const card = current();
    if (!card) {
      finish();
      return;
    }
    drawProgress();
    const isNew = index !== shownIndex;
    const scrollTop = isNew ? 0 : (stage.firstElementChild?.scrollTop ?? 0);
    if (isNew) logRitualEvent('card_view', { kind: card.kind });
    shownIndex = index;
    const element =
      createElement(`<article class="dr-card${isNew ? ' dr-card-enter' : ''}" data-kind="${card.kind}">
      ${cardBodyHtml(card, decisions.lines)}${profile ? ritualWhyLine(profile, card) : ''}</article>`);
    const focused = document.activeElement;
    const hadFocus = focused === actButton || stage.contains(focused);
    stage.replaceChildren(element);
    // Who compares for themselves decides on the card.
    actButton.disabled =
      card.kind === 'recall' && !card.empty && card.active?.stage === 'selfcheck';
    element.scrollTop = scrollTop;
    requestAnimationFrame(() => element.classList.remove('dr-card-enter'));
    element.addEventListener('click', (event) => pressCard(card, event));
    followSwipe(element, (side) => (side === 'left' ? act() : skip()));
    if (isRecall(card)) wireRecallCard(element, card, recallContext(card));
    if (hadFocus) focusAct();
  }

  const isRecall = (card: ResurfaceCard): card is FullCard & { kind: 'recall' } =>
    card.kind === 'recall' && (card.active !== undefined || !(card.revealed || card.resolved));

  function recallContext(card: ResurfaceCard): RecallContext {
    return {
      services: options.recall,
      format: profile?.format ?? 'typed',
      persist,
      rerender: () => settle(card),
      track,
      openPassage(path, passage) {
        track('open');
        openBeside(() => options.recall.openPassage(path, passage));
      },
    };
  }

  function pressCard(card: ResurfaceCard, event: MouseEvent): void {
    const button = (event.target as Element).closest<HTMLElement>('button');
    if (!button || aside.isAside()) return;
    const { open } = button.dataset;
    if (open) {
      track('open');
      openBeside(() => showNote(open, options));
    } else if (!isRecall(card)) decisions.press(card, button);
  }

  /** The ritual makes way; `after` is not called once it is closed. */
  function openBeside(open: () => void, after?: () => void): void {
    if (aside.isAside()) return;
    aside.openBeside(open, () => {
      focusAct();
      after?.();
    });
  }

  function act(): void {
    const card = current();
    if (!card || !isPlaying()) return;
    track('act');
    const element = stage.querySelector<HTMLElement>('.dr-card')!;
    if (card.empty || card.kind === 'briefing' || card.kind === 'universe-today') leave('left');
    else if (card.kind === 'recall') {
      if (!isRecall(card) || recallAct(element, card, recallContext(card))) leave('left');
    } else if (!decisions.act(card)) {
      hasReviewed = false;
      openBeside(
        () => openTarget(card, options),
        () => credit(card),
      );
    }
  }

  function credit(card: FullCard): void {
    const refused = refusalOf(card, hasReviewed);
    if (refused) {
      eventBus.emit('toast:info', {
        message: translate(`resurface.refuse.${refused}`),
        sub: translate(`resurface.refuse.${refused}.sub`),
      });
      focusAct();
      return;
    }
    const counter = counterOf(card);
    if (counter) stats[counter]++;
    persist();
    leave('left');
  }

  function focusAct(): void {
    if (controls.hidden || aside.isAside()) return;
    const target = actButton.disabled ? stage.querySelector<HTMLElement>('input') : actButton;
    target?.focus({ preventScroll: true });
  }

  function leave(side: 'left' | 'right', to = index + 1): void {
    if (isLeaving || !isOpen()) return;
    isLeaving = true;
    const turn = opening;
    index = Math.min(to, deck.length); // what is done stays done if the ritual is closed now
    persist();
    stage.querySelector('.dr-card')?.classList.add(`dr-card-exit-${side}`);
    setTimeout(() => {
      if (turn !== opening || !isOpen()) return;
      isLeaving = false;
      drawCard();
      if (side === 'left') focusAct();
    }, EXIT_MS);
  }

  function skip(toEnd = false): void {
    if (!isPlaying()) return;
    track(toEnd ? 'skip-all' : 'skip');
    leave('right', toEnd ? deck.length : index + 1);
  }

  function finish(): void {
    timer.stop();
    const elapsed = Math.floor((Date.now() - startedAt) / 1000);
    countOnce(elapsed);
    clearRitualSession();
    drawProgress();
    controls.hidden = true;
    stage.innerHTML = recapHtml(stats, deck, elapsed);
    stage.querySelector<HTMLElement>('[data-act="close"]')!.focus();
  }

  function countOnce(elapsed: number): void {
    if (hasFinished) return;
    hasFinished = true;
    awardRitual(stats, elapsed, daysSinceLast);
    recordRecentPicks(deck);
  }

  function close(): void {
    if (!isOpen()) return;
    if (deck.length > 0 && index >= deck.length) {
      countOnce(Math.floor((Date.now() - startedAt) / 1000)); // the last card may still be leaving
    }
    opening++;
    aside.stay();
    timer.stop();
    persist();
    dom.classList.remove('on');
    dom.hidden = true;
    if (openedAt > 0) {
      logRitualEvent('ritual_close', {
        at_index: Math.min(index, deck.length),
        n_cards: deck.length,
        completed: deck.length > 0 && index >= deck.length,
      });
    }
    recordClosedRitual(openedAt, Date.now());
    openedAt = 0;
    eventBus.emit('resurface:closed', {});
  }

  dom.addEventListener('click', ({ target }) => {
    const pressed = target as Element;
    const what = pressed.closest<HTMLElement>('[data-act]')?.dataset.act;
    if (what === 'act') act();
    else if (what === 'skip') skip();
    else if (what === 'skip-all') skip(true);
    else if (what === 'capture') {
      close();
      tellPage('orvane:new-note');
    } else if (what === 'close' || pressed.matches('.tx-backdrop')) close();
  });
  window.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey, defaultPrevented } = event;
    if ((key !== 'ArrowLeft' && key !== 'ArrowRight') || defaultPrevented || isTypingTarget())
      return;
    if (ctrlKey || metaKey || altKey || shiftKey) return;
    if (!isPlaying() || topOverlayElement() !== dom) return;
    event.preventDefault();
    if (key === 'ArrowLeft') act();
    else skip();
  });
  eventBus.on('flashcards:session-ended', ({ completed }) => {
    hasReviewed ||= completed; // whoever asks for more cards may find none
  });
  registerOverlay({ el: dom, close, isOpen, onEscape: aside.isAside });

  return { show: () => show(), showIfAny, hide: close, isOpen };
}
