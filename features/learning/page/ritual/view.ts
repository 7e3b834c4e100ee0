// How the ritual looks: its horizon with the way so far, and below it a card or what stands in its place.

import { translate } from '#base/page/i18n.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { createElement } from '#base/ui/markup.ts';
import { ritualWhyLine } from '../profile.ts';
import { showCardText } from '../reviewer/card-text.ts';
import { cardBodyHtml } from './card-body.ts';
import type { LineDecisions } from './cards/identity.ts';
import { emptyDeckHtml, greetingText } from './frame.ts';
import { currentCard, type PlayedRitual } from './played.ts';
import { recapHtml } from './recap.ts';
import { createRitualTimer } from './timer.ts';

/** `dom` is made of `RITUAL_HTML`. */
export function createRitualView(dom: HTMLElement) {
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const [greeting, progress, stage] = [slot('greeting'), slot('progress'), slot('stage')];
  const controls = slot('controls');
  const actButton = dom.querySelector<HTMLButtonElement>('.dr-act')!;
  const timer = createRitualTimer(slot('timer'));
  const core = createBrandMark({ className: 'dr-mark', partPrefix: 'dr-mark' });

  function greet({ daysSinceLastResurface, phase }: PlayedRitual): void {
    greeting.textContent = greetingText(daysSinceLastResurface, phase, new Date());
  }

  function drawProgress({ cards, idx }: PlayedRitual): void {
    const dots = cards.map((_, at) => {
      const state = at < idx ? ' done' : at === idx ? ' active' : '';
      return createElement(`<i class="dr-dot${state}" style="--i:${at}"></i>`);
    });
    progress.ariaValueMax = String(cards.length);
    progress.ariaValueNow = String(idx);
    progress.style.setProperty('--at', String(idx));
    progress.style.setProperty('--of', String(Math.max(1, cards.length)));
    for (const dot of progress.querySelectorAll('.dr-dot')) dot.remove();
    progress.prepend(...dots);
    if (cards.length > 0 && !core.isConnected) progress.append(core);
    core.toggleAttribute('hidden', cards.length === 0);
  }

  /** What is no card has no controls either. */
  function showInstead(ritual: PlayedRitual, html: string): void {
    timer.stop();
    drawProgress(ritual);
    controls.hidden = true;
    stage.innerHTML = html;
  }

  function focusAct(): void {
    if (controls.hidden) return;
    const target = actButton.disabled ? stage.querySelector<HTMLElement>('input') : actButton;
    target?.focus({ preventScroll: true });
  }

  return {
    greet,
    drawProgress,
    focusAct,

    showLoading(ritual: PlayedRitual): void {
      greet(ritual);
      showInstead(
        ritual,
        `<div class="dr-card dr-loading" aria-busy="true"><p class="dr-why">${translate('resurface.loading.reading')}</p>
      <div class="dr-card-body"><div class="ui-skel"></div><div class="ui-skel"></div></div></div>`,
      );
    },

    showEmpty(ritual: PlayedRitual): void {
      showInstead(ritual, emptyDeckHtml());
      stage.querySelector('button')!.focus();
    },

    showRecap(ritual: PlayedRitual, elapsed: number): void {
      showInstead(ritual, recapHtml(ritual.stats, ritual.cards, elapsed));
      stage.querySelector<HTMLElement>('[data-act="close"]')!.focus();
    },

    /** Before the first card. */
    showControls({ startedAt }: PlayedRitual): void {
      controls.hidden = false;
      timer.start(startedAt);
    },

    /** The current card, for whoever listens to it. One that is drawn again keeps its place and the focus. */
    showCard(ritual: PlayedRitual, lines: LineDecisions, isNew: boolean): HTMLElement {
      const card = currentCard(ritual)!;
      drawProgress(ritual);
      const scrollTop = isNew ? 0 : (stage.firstElementChild?.scrollTop ?? 0);
      const why = ritual.profile ? ritualWhyLine(ritual.profile, card) : '';
      const element =
        createElement(`<article class="dr-card${isNew ? ' dr-card-enter' : ''}" data-kind="${card.kind}">
      ${cardBodyHtml(card, lines)}${why}</article>`);
      const question = element.querySelector('[data-kind="srs-due"] .dr-card-title');
      if (question) showCardText(question, question.textContent);
      const focused = document.activeElement;
      const hadFocus = focused === actButton || stage.contains(focused);
      stage.replaceChildren(element);
      // Who compares for themselves decides on the card.
      actButton.disabled =
        card.kind === 'recall' && !card.empty && card.active?.stage === 'selfcheck';
      element.scrollTop = scrollTop;
      requestAnimationFrame(() => element.classList.remove('dr-card-enter'));
      if (hadFocus) focusAct();
      return element;
    },

    /** The card on screen leaves to that side. */
    sendOff(side: 'left' | 'right'): void {
      stage.querySelector('.dr-card')?.classList.add(`dr-card-exit-${side}`);
    },

    stopTimer: timer.stop,
  };
}
