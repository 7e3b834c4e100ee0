// The notes that are open in the reader, and the way back through the links that were followed.

import { rebasePath } from '#vault/common/paths/entries.ts';

export function createOpenTabs() {
  let tabs: readonly string[] = [];
  let trail: string[] = [];
  /** Shown when the window left the view. */
  let resting: string | null = null;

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
      if (resting !== null) resting = moved(resting);
    },
    /** The window leaves the view, and its tabs wait. */
    rest(shown: string | null): void {
      resting = shown;
    },
    /** Where it goes on; undefined when no tab waits. */
    resume: () => tabs.find((tab) => tab === resting) ?? tabs.at(-1),
    clear(): void {
      tabs = [];
      trail = [];
    },
  };
}
