// The frame of the first conversations: the dial of their steps, one screen at a time, and the way on.

import './interview/interview.css';
import { iconHtml } from '#base/common/icons.ts';
import { translateIn } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import type { Language } from '#contract/texts/languages.ts';
import { dialHtml, type Hour, hoursHtml } from './dial.ts';

export interface WayOn {
  text?: string;
  isDisabled?: boolean;
  isHidden?: boolean;
  /** It does what it says at this moment. */
  isWorking?: boolean;
}

export type Way = 'demo' | 'prev' | 'skip' | 'next';

export interface FrameOptions {
  /** The way back has room for its words, and the arrows to the left and right lead back and on. */
  isWide?: boolean;
}

export function createFrame({ isWide = false }: FrameOptions = {}) {
  const back = isWide
    ? '<button type="button" class="btn-secondary" data-action="prev"></button>'
    : `<button type="button" class="btn-icon" data-action="prev">${iconHtml('back')}</button>`;
  const dom = createElement(`
    <div id="onboarding-setup" class="osf-root osf-v2">
      <div class="osf-shell">
        <div class="onbw-drag" aria-hidden="true"></div>
        <aside class="osf-aside">
          ${dialHtml()}
        </aside>
        <main class="osf-main">
          <div class="onbw-progress" aria-hidden="true"><i data-slot="progress" style="width: 0%"></i></div>
          <div class="osf-body" data-slot="body"></div>
          <footer class="osf-foot fw-foot">
            <button type="button" class="btn-secondary" data-action="demo" hidden></button>
            ${back}
            <div class="osf-dots" data-slot="dots" aria-hidden="true"></div>
            <button type="button" class="btn-ghost" data-action="skip"></button>
            <button type="button" class="btn-primary" data-action="next"></button>
          </footer>
        </main>
      </div>
    </div>`);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const button = (way: Way) => dom.querySelector<HTMLButtonElement>(`[data-action="${way}"]`)!;
  let shown: string | undefined;
  /** It had the focus when it could no longer be pressed, and gets it back. */
  let paused: HTMLButtonElement | undefined;

  function setDisabled(button: HTMLButtonElement, isDisabled: boolean): void {
    if (isDisabled && document.activeElement === button) paused = button;
    button.disabled = isDisabled;
    if (isDisabled || paused !== button) return;
    paused = undefined;
    if (document.activeElement === document.body) button.focus();
  }

  slot('body').addEventListener('keydown', (event) => {
    const step = UPRIGHT_ARROWS[event.key] ?? (isWide ? undefined : LEVEL_ARROWS[event.key]);
    if (step) stepThroughAnswers(event, step);
  });

  return {
    dom,
    slot,

    nameIn(language: Language): void {
      const say = (key: string) => translateIn(language, key);
      const name = `${say('onboarding.brand')} · ${say('onboarding.brandTag')}`;
      slot('brand').querySelector('span')!.textContent = name;
      slot('steps').ariaLabel = say('onboarding.steps');
    },

    /** The labels are ready for markup. Behind the last step all are done. */
    showSteps(labels: readonly string[], at: number): void {
      const hours = labels.map((label, index): Hour => {
        if (index < at) return { state: 'done', label: `✓ ${label}` };
        return { state: index === at ? 'on' : 'pending', label: `${index + 1} ${label}` };
      });
      slot('steps').style.setProperty('--hours', String(labels.length));
      redrawMarkup(slot('steps'), hoursHtml(hours));
      const dots = hours.map(({ state }) => `<i class="onbw-dot onbw-dot-${state}"></i>`);
      redrawMarkup(slot('dots'), dots.join(''));
    },

    /** The same screen again stays where it is, with the focus and what was typed. */
    showScreen(screen: string, markup: string): HTMLElement {
      dom.dataset.view = screen;
      if (screen !== shown) {
        const section = createElement(`
          <section class="osf-section osf-anim-in" data-screen="${screen}" aria-labelledby="osf-title"></section>`);
        slot('body').replaceChildren(section);
        shown = screen;
      }
      const section = slot('body').firstElementChild as HTMLElement;
      redrawMarkup(section, markup);
      return section;
    },

    /** The next screen comes as if none had been there. */
    clear(): void {
      shown = undefined;
    },

    showWays(ways: Readonly<Partial<Record<Way, WayOn>>>): void {
      const left = [button('prev'), button('skip')].find((way) => way === document.activeElement);
      for (const [way, state] of Object.entries(ways) as [Way, WayOn][]) {
        const { text = '', isDisabled = false, isHidden = false, isWorking = false } = state;
        const control = button(way);
        if (way === 'prev' && !isWide) control.title = control.ariaLabel = text;
        else control.textContent = text;
        control.ariaBusy = String(isWorking);
        control.hidden = isHidden;
        setDisabled(control, isDisabled);
      }
      if (left && (left.disabled || left.hidden)) button('next').focus();
    },
  };
}

type Arrows = Readonly<Record<string, 1 | -1>>;

const UPRIGHT_ARROWS: Arrows = { ArrowDown: 1, ArrowUp: -1 };
const LEVEL_ARROWS: Arrows = { ArrowRight: 1, ArrowLeft: -1 };

function stepThroughAnswers(event: KeyboardEvent, step: 1 | -1): void {
  const group = (event.target as Element).closest('[role="radiogroup"]');
  if (!group) return;
  event.preventDefault();
  stepFocus([...group.querySelectorAll<HTMLElement>('[role="radio"]')], step);
}

/** Where one is, beside the dial; `label` is ready for markup. */
export function eyebrow(label: string, step: number, steps: number): string {
  return `<p class="osf-eyebrow"><b>${label}</b> <span>${step} / ${steps}</span></p>`;
}
