// The notes that are open in a window, and the way back through the links that were followed.

import { rebasePath } from '#vault/common/paths/entries.ts';

export function createOpenTabs() {
  let tabs: readonly string[] = [];
  let trail: string[] = [];
  /** What was shown each time that the window left a view. */
  let resting: { id: string | null }[] = [];

  return {
    list: () => tabs,
    has: (id: string) => tabs.includes(id),

    /** Asked for from outside: a tab of its own, and no way back. */
    open(id: string): void {
      trail = [];
      if (!tabs.includes(id)) tabs = [...tabs, id];
    },
    /** Reached from `previous`, whose tab it takes over. */
    follow(id: string, previous: string | null, remembers: boolean): void {
      if (remembers && previous !== null && previous !== id) trail.push(previous);
      if (tabs.includes(id)) return;
      const at = previous === null ? -1 : tabs.indexOf(previous);
      tabs = at === -1 ? [...tabs, id] : tabs.with(at, id);
    },
    /** The note before the one shown; undefined at the start. */
    back: () => trail.pop(),
    /** Gives the tab that stands next to the closed one. */
    close(id: string): string | undefined {
      const at = tabs.indexOf(id);
      tabs = tabs.filter((tab) => tab !== id);
      return tabs[Math.max(0, at - 1)];
    },
    /** Notes or folders have new places. */
    move(from: string, to: string): void {
      const moved = (id: string) => rebasePath(id, from, to) ?? id;
      tabs = tabs.map(moved);
      trail = trail.map(moved);
      for (const place of resting) if (place.id !== null) place.id = moved(place.id);
    },
    /** The window leaves the view, and its tabs wait. Answers where it goes on; undefined when none waits. */
    rest(shown: string | null): () => string | undefined {
      const place = { id: shown };
      resting.push(place);
      return () => {
        resting = resting.filter((other) => other !== place);
        return tabs.find((tab) => tab === place.id) ?? tabs.at(-1);
      };
    },
    clear(): void {
      tabs = [];
      trail = [];
      resting = [];
    },
  };
}
