// Where the covers are, as the page can show them: each is asked for once, a few at a time. One that
// failed is asked for again after the next loading.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { currentMediaURL } from '#vault/page/changed-media.ts';

const AT_ONCE = 6;

export function createCoverUrls(resolve: (ref: string) => Promise<string | null>) {
  const asked = new Map<string, Promise<string | null>>();
  const known = new Map<string, string>();

  function find(ref: string): Promise<string | null> {
    const running = asked.get(ref);
    if (running) return running;
    const answer = resolve(ref).catch(() => null);
    asked.set(ref, answer);
    void answer.then((url) => {
      if (url && asked.get(ref) === answer) known.set(ref, url);
    });
    return answer;
  }

  return {
    async find(ref: string): Promise<string | null> {
      const url = await find(ref);
      return url && currentMediaURL(url);
    },
    /** Undefined until it was found. */
    known(ref: string | undefined): string | undefined {
      const url = ref === undefined ? undefined : known.get(ref);
      return url && currentMediaURL(url);
    },
    /** `onFound` hears of each in its turn, as long as `isWanted`. */
    async findAll(
      refs: readonly string[],
      onFound: (ref: string) => void,
      isWanted: () => boolean,
    ): Promise<void> {
      for (const ref of asked.keys()) if (!known.has(ref)) asked.delete(ref);
      await mapWithConcurrency([...new Set(refs)], AT_ONCE, async (ref) => {
        if (known.has(ref) || !isWanted()) return;
        if ((await find(ref)) && isWanted()) onFound(ref);
      });
    },
    /** The picture behind it is another now. */
    forget(ref: string): void {
      asked.delete(ref);
      known.delete(ref);
    },
  };
}

export type CoverUrls = ReturnType<typeof createCoverUrls>;
