// The cards of the board that is shown: each reads when something changed that it shows, and only while
// somebody can see it. One that became old unseen reads when it is seen again.

import { localDateIso } from '#base/common/local-date.ts';
import type { BusTopic } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { onPageActiveChange } from '#base/page/page-activity.ts';
import { createSlices } from '#base/page/slices.ts';
import { findWidget } from '../cards/index.ts';
import type { DashboardWidget } from '../cards/kit/definition.ts';
import type { HubOptions } from '../options.ts';

const MINUTE_MS = 60_000;
/** Whoever comes back after so long sees nothing that is old. */
const OLD_AFTER_MS = 30 * MINUTE_MS;
/** The note index changes often while people write. */
const GATHER_MS = 1000;

interface MountedCard {
  widget: DashboardWidget;
  everyMinute: boolean;
  isOld: boolean;
  stop(): void;
}

export function createMountedCards(host: HubOptions) {
  const cards = new Map<string, MountedCard>();
  let isWatched = false;
  let day = '';
  let leftAt = Date.now();
  let minute: ReturnType<typeof setTimeout> | undefined;

  const unsubscribe = onPageActiveChange((active) => {
    if (active && isWatched) followTime(Date.now() - leftAt);
    else if (!active) leftAt = Date.now();
  });

  /** Those that are to read, each once. */
  const waiting = new Set<MountedCard>();

  function refresh(card: MountedCard): void {
    card.isOld = true;
    if (!isWatched) return;
    waiting.add(card);
    if (waiting.size === 1) void readWaiting();
  }

  /** All at once would hold up a frame on a large vault. */
  async function readWaiting(): Promise<void> {
    const breathe = createSlices();
    for (const card of waiting) {
      waiting.delete(card);
      if (isWatched) {
        card.isOld = false;
        void card.widget.refresh();
      }
      await breathe();
    }
  }

  /** A new day or a long absence makes every card old, a new minute only those that tell the time. */
  function followTime(awayMs = 0): void {
    const today = localDateIso(new Date());
    const isLate = today !== day || awayMs > OLD_AFTER_MS;
    day = today;
    for (const card of cards.values()) {
      if (isLate || card.isOld || card.everyMinute) refresh(card);
    }
  }

  function startMinute(): void {
    const now = new Date();
    const passed = now.getSeconds() * 1000 + now.getMilliseconds();
    minute = setTimeout(() => {
      followTime();
      startMinute();
    }, MINUTE_MS - passed);
  }

  function subscribe(id: string, topics: readonly BusTopic[], card: MountedCard): () => void {
    let gathering: ReturnType<typeof setTimeout> | undefined;
    const gather = () => {
      gathering ??= setTimeout(() => {
        gathering = undefined;
        refresh(card);
      }, GATHER_MS);
    };
    const subscriptions = [
      ...topics.map((topic) =>
        eventBus.on(topic, topic === 'provenance:updated' ? gather : () => refresh(card)),
      ),
      eventBus.on('widget:refresh', ({ id: meant }) => {
        if (meant === undefined || meant === id) refresh(card);
      }),
    ];
    return () => {
      clearTimeout(gathering);
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }

  return {
    has: (id: string) => cards.has(id),
    mount(id: string, body: HTMLElement): void {
      const { create, everyMinute = false, refreshOn = [] } = findWidget(id)!;
      const widget = create(host, id);
      widget.render(body);
      const card: MountedCard = { widget, everyMinute, isOld: true, stop: () => {} };
      card.stop = subscribe(id, refreshOn, card);
      cards.set(id, card);
      refresh(card);
    },
    /** All but those in `kept`. */
    unmount(kept: ReadonlySet<string> = new Set()): void {
      for (const [id, { widget, stop }] of cards) {
        if (kept.has(id)) continue;
        stop();
        widget.destroy();
        cards.delete(id);
      }
    },
    /** The texts in the language of now, then what is read in it. */
    redraw(bodyOf: (id: string) => HTMLElement): void {
      for (const [id, card] of cards) {
        card.widget.render(bodyOf(id));
        refresh(card);
      }
    },
    watch(watched: boolean): void {
      isWatched = watched;
      clearTimeout(minute);
      if (!watched) {
        leftAt = Date.now();
        return;
      }
      followTime(Date.now() - leftAt);
      startMinute();
    },
    destroy(): void {
      clearTimeout(minute);
      unsubscribe();
      this.unmount();
    },
  };
}
