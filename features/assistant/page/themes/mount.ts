// Puts the chosen background behind the conversation, and keeps it in step with what Kivo does.

import './mount.css';
import { eventBus } from '#base/page/event-bus.ts';
import { idleActivityState } from '#features/models/page/activity/state.ts';
import { appActivity } from '#features/models/page/activity/store.ts';
import { resolveBackground } from './backgrounds.ts';
import { onBackgroundRefChange, readBackgroundRef } from './choice.ts';
import { phaseDrive } from './drive.ts';
import { watchAppearance } from './palette.ts';
import { createBackgroundRenderer } from './renderer.ts';
import { sameBackgroundRef } from './theme.ts';
import type { BackgroundRef, ColumnSpan } from './types.ts';

export type ChatBackground = ReturnType<typeof mountChatBackground>;

/**
 * Choices go through `apply`, which loads a theme and hands it to the renderer, while activity and
 * crawler events go through `followKivo`, which sets only the movement. Everything subscribed to
 * or created here is given back by `destroy`.
 */
export function mountChatBackground(host: HTMLElement) {
  const canvas = document.createElement('canvas');
  canvas.className = 'kchat-bg-canvas';
  canvas.ariaHidden = 'true';
  host.append(canvas);
  const renderer = createBackgroundRenderer({ canvas, band: () => chatColumnBand(host) });

  let activity = idleActivityState();
  let webReading = false;
  let applied: BackgroundRef | null = null;
  // Counts the calls that got past the check for the same choice. After its wait a call compares
  // its own number with this one and so learns whether it is outdated.
  let generation = 0;

  function followKivo(): void {
    renderer.setTarget(phaseDrive({ ...activity, webReading }));
  }

  async function apply(ref: BackgroundRef | null): Promise<void> {
    if (sameBackgroundRef(ref, applied)) return;
    // Noted before the wait, so the same choice made again during loading does not start a second
    // load.
    applied = ref;
    const turn = ++generation;
    host.classList.toggle('has-bg', ref !== null);
    // A failed load counts as no background. A null `ref` skips the wait, so turning the
    // background off takes effect within the call.
    const resolved = ref && (await resolveBackground(ref).catch(() => null));
    // A newer choice or `destroy` came in between. The renderer never gets this source, so it has
    // to be disposed of here.
    if (turn !== generation) {
      resolved?.source.dispose();
      return;
    }
    // The class was set ahead of loading and is taken back here if nothing could be loaded.
    host.classList.toggle('has-bg', resolved !== null);
    canvas.dataset.style = resolved?.theme.style ?? '';
    renderer.setTheme(resolved?.theme ?? null, resolved?.source ?? null);
    followKivo();
  }

  const subscriptions = [
    appActivity.subscribe((state) => {
      activity = state;
      // The end of work also ends reading, even if the crawler never reports the last page as
      // done.
      if (state.phase === 'idle' || state.phase === 'error') webReading = false;
      followKivo();
    }),
    eventBus.on('crawler:event', ({ type }) => {
      // A page that somebody has read again later belongs to no work that would end.
      const isAtWork = activity.phase !== 'idle' && activity.phase !== 'error';
      const isReading = isAtWork && type !== 'done' && type !== 'error';
      // Several pages can report the same state in a row, and the renderer needs a new target only
      // when it changes.
      if (isReading === webReading) return;
      webReading = isReading;
      followKivo();
    }),
    onBackgroundRefChange((ref) => void apply(ref)),
    watchAppearance(renderer.refreshPalette),
  ];
  // Applies the choice that stands at mounting, and comes after subscribing so that no later
  // change is missed.
  void apply(readBackgroundRef());

  return {
    /** Whether the conversation is in view. */
    setActive: renderer.setActive,
    stats: () => ({
      ...renderer.stats(),
      running: renderer.isRunning(),
      frozen: renderer.isFrozen(),
    }),
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
      // Makes a load that is still waiting outdated, so it disposes of its source and does not
      // touch the destroyed renderer.
      generation += 1;
      renderer.destroy();
      canvas.remove();
      host.classList.remove('has-bg');
    },
  };
}

/** Where the conversation stands, as the style sheet tells it: in the middle, or `--kchat-col-x` from the left. */
export function chatColumnBand(host: HTMLElement): ColumnSpan | null {
  const style = getComputedStyle(host);
  const read = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const { clientWidth } = host;
  const width = read('--kchat-col');
  // Written as a negation so that NaN, from a property that is not set, is turned away too.
  if (clientWidth === 0 || !(width > 0)) return null;
  const start = read('--kchat-col-x');
  // In a host 1000 wide a column of 700 without a start of its own lies from 150 to 850. Both ends
  // are kept within the host.
  const x0 = Math.max(0, Number.isNaN(start) ? (clientWidth - width) / 2 : start);
  return { x0, x1: Math.min(clientWidth, x0 + width) };
}
