// The year in review: the universe grows back, then a card says what the year was.

import './wrapped.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { VaultAnalytics } from '#contract/channels/vault-scans.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { readCognitiveXp } from '#features/learning/page/cognitive-xp.ts';
import { readReviews } from '#features/learning/page/schedule.ts';
import { isOpenTension } from '#vault/common/tensions.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import { loadVaultAnalytics } from '#vault/page/analytics.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import {
  computeWrappedStats,
  type WrappedStats,
  wrappedPeriodLabel,
} from '../../common/wrapped.ts';
import { replayUniverse } from './replay.ts';

export interface WrappedOptions {
  universe: PanelHandles;
  /** Shows the universe; answers what leads back to where one was. */
  showUniverse(): () => void;
}

const CONTROLS_MS = 2800;
const COUNT_MS = 1100;
const FIRST_COUNT_MS = 420;
const NEXT_COUNT_MS = 90;
const TURN_SPEED = 0.5;

export function createWrapped({ universe, showUniverse }: WrappedOptions) {
  const dom = createElement(WRAPPED_HTML);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.ow-${name}`)!;
  const [veil, caption, card, empty] = [part('veil'), part('caption'), part('card'), part('empty')];
  const controls = part('controls');
  document.body.append(dom);
  registerOverlay({ el: dom, close, isOpen });

  /** Each opening has its own: what an earlier one still waits for is of no use. */
  let opening = 0;
  let stats: WrappedStats | null = null;
  let stopReplay: (() => void) | undefined;
  let counting = 0;
  let hiding: ReturnType<typeof setTimeout> | undefined;
  let leaveFilm: (() => void) | undefined;

  function isOpen(): boolean {
    return dom.classList.contains('on');
  }

  async function open(): Promise<void> {
    if (isOpen()) return;
    const turn = ++opening;
    clear();
    caption.textContent = '';
    dom.hidden = false;
    dom.classList.add('on');
    dom.focus();
    leaveFilm = enterFilm();
    const found = await loadStats().catch((error) => {
      console.warn('[wrapped]', error);
      return null;
    });
    if (turn !== opening) return;
    stats = found;
    if (stats?.missing === null) {
      card.innerHTML = cardHtml(stats);
      play();
      return;
    }
    const reason = stats?.missing === 'connections' ? 'connections' : 'body';
    empty.querySelector('p')!.textContent = translate(`wrapped.empty.${reason}`);
    veil.classList.add('solid');
    empty.hidden = false;
    empty.querySelector('button')!.focus();
  }

  async function loadStats(): Promise<WrappedStats> {
    const { analytics, topology } = await loadVaultAnalytics();
    const { contentStats, writingPatterns } = analytics as VaultAnalytics;
    const isOwn = ({ id }: { id: string }) => !isStarterOrTemplatePath(id);
    const shipped = universe.data.nodes.filter((note) => !isOwn(note)).length;
    return computeWrappedStats({
      topology: {
        ...topology,
        nodeCount: topology.nodeCount - shipped,
        hubs: topology.hubs.filter(isOwn),
      },
      events: readCognitiveXp().events,
      topTags: contentStats.topTags,
      streakBest: writingPatterns.streak.best,
      settledTensions: readContradictionList().filter((tension) => !isOpenTension(tension)).length,
      learntCards: Object.entries(readReviews()).filter(
        ([id, { state }]) => id.startsWith('flashcard:') && state === 'review',
      ).length,
      times: universe.data.nodes.map(({ mtime }) => mtime * 1000),
      now: Date.now(),
    });
  }

  /** Nothing moves by itself for who asked for stillness, or froze the universe. */
  function play(): void {
    clear();
    if (prefersStillness() || document.body.classList.contains('tx-frozen')) {
      showCard();
      return;
    }
    caption.textContent = wrappedPeriodLabel(stats!);
    stopReplay = replayUniverse(universe, showCard);
  }

  function clear(): void {
    stopReplay?.();
    stopReplay = undefined;
    cancelAnimationFrame(counting);
    clearTimeout(hiding);
    card.hidden = empty.hidden = controls.hidden = true;
    veil.classList.remove('solid', 'on');
  }

  function showCard(): void {
    caption.textContent = '';
    veil.classList.add('on');
    card.hidden = false;
    dom.focus();
    countUp();
    showControls();
  }

  function countUp(): void {
    const figures = [...card.querySelectorAll<HTMLElement>('.ow-stat-num')];
    const startedAt = performance.now();
    const isStill = prefersStillness();
    const step = (now: number) => {
      let isOver = true;
      for (const [at, figure] of figures.entries()) {
        const since = now - startedAt - FIRST_COUNT_MS - at * NEXT_COUNT_MS;
        const t = isStill ? 1 : Math.min(1, Math.max(0, since / COUNT_MS));
        figure.textContent = numberText(Math.round(Number(figure.dataset.n) * (1 - (1 - t) ** 3)));
        if (t < 1) isOver = false;
      }
      if (!isOver) counting = requestAnimationFrame(step);
    };
    step(startedAt);
  }

  function showControls(): void {
    if (card.hidden) return;
    controls.hidden = false;
    controls.classList.remove('rest');
    clearTimeout(hiding);
    hiding = setTimeout(() => {
      if (controls.contains(document.activeElement)) showControls();
      else controls.classList.add('rest');
    }, CONTROLS_MS);
  }

  function enterFilm(): () => void {
    const leaveUniverse = showUniverse();
    universe.resetView();
    const { autoRotate, autoRotateSpeed } = universe.controls;
    Object.assign(universe.controls, { autoRotate: true, autoRotateSpeed: TURN_SPEED });
    document.body.classList.add('tx-wrapped');
    return () => {
      Object.assign(universe.controls, { autoRotate, autoRotateSpeed });
      document.body.classList.remove('tx-wrapped');
      leaveUniverse();
    };
  }

  function close(): void {
    if (!isOpen()) return;
    opening++;
    clear();
    leaveFilm?.(); // before the focus goes back to what it hides
    dom.classList.remove('on');
    dom.hidden = true;
  }

  for (const type of ['pointermove', 'pointerdown', 'focusin', 'keydown']) {
    dom.addEventListener(type, showControls);
  }
  dom.addEventListener('click', ({ target }) => {
    const pressed = target as Element;
    if (pressed.closest('[data-ow="replay"]')) play();
    else if (pressed === veil || pressed.closest('[data-ow="close"]')) close();
  });
  return { open, close, isOpen };
}

function numberText(n: number): string {
  return n.toLocaleString(currentLocale());
}

function cardHtml(stats: WrappedStats): string {
  const say = (key: string, values?: Record<string, string | number>) =>
    escapeHtml(translate(`wrapped.${key}`, values));
  const figures = (['notes', 'connections', 'tensions', 'cards'] as const).map((name) => {
    const label = say(`stat.${name}`);
    return `<div class="ow-stat" role="img" aria-label="${label} : ${stats[name]}">
      <b class="ow-stat-num" data-n="${stats[name]}">0</b><span class="ow-stat-label">${label}</span></div>`;
  });
  const { territory, hub, xp, sources, streakBest } = stats;
  const highlights = [
    territory && say('highlight.territory', { name: territory }),
    hub && say('highlight.hub', { name: hub }),
    xp > 0 && say('highlight.xp', { n: numberText(xp) }),
    sources > 0 && translatePlural('wrapped.highlight.sources', sources),
    streakBest > 0 && translatePlural('wrapped.highlight.streak', streakBest),
  ].filter(Boolean);
  return `<p class="ow-kicker">${say('kicker')}</p><h2 class="ow-title">${say('title')}</h2>
    <p class="ow-period">${wrappedPeriodLabel(stats)}</p><div class="ow-stats">${figures.join('')}</div>
    <div class="ow-highlights">${highlights.map((text) => `<p class="ow-highlight">${text}</p>`).join('')}</div>`;
}

const WRAPPED_HTML = `<div id="orvane-wrapped" class="ow-root" role="dialog" aria-modal="true" tabindex="-1" hidden
    data-i18n-aria-label="wrapped.aria.dialog">
  <div class="ow-veil"></div><p class="ow-caption" role="status"></p><div class="ow-card" hidden></div>
  <div class="ow-empty" hidden>${iconHtml('spark')}<h2 class="ui-headline" data-i18n="wrapped.empty.title"></h2><p></p>
    <button type="button" class="btn-secondary" data-ow="close" data-i18n="wrapped.empty.close"></button></div>
  <div class="ow-controls" hidden>
    <button type="button" class="btn-ghost" data-ow="replay"><span aria-hidden="true">⟲</span> <span data-i18n="wrapped.control.replay"></span></button>
    <button type="button" class="btn-ghost" data-ow="close"><span aria-hidden="true">✕</span> <span data-i18n="wrapped.control.quit"></span></button></div>
</div>`;
