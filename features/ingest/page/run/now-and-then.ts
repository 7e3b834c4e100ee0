// Saves what changes all the time: soon after a change, and the more rarely the longer a save takes.

const LEAST_MS = 1000;
/** Between two saves, so many times as long as one of them takes. */
export const SAVE_SHARE = 10;

/** `save` never runs twice at once; a save that fails is tried again with the next change. */
export function saveNowAndThen(save: () => Promise<void>) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let saving = Promise.resolve();
  let isChanged = false;
  let pause = LEAST_MS;

  async function saveNow(): Promise<void> {
    isChanged = false;
    const start = performance.now();
    await save().catch((error) => console.warn('[ingest] reading not kept:', error));
    pause = Math.max(LEAST_MS, SAVE_SHARE * (performance.now() - start));
    timer = undefined;
    if (isChanged) plan();
  }

  function plan(): void {
    timer ??= setTimeout(() => void (saving = saveNow()), pause);
  }

  return {
    changed(): void {
      isChanged = true;
      plan();
    },
    /** Resolves once the last change is saved. */
    async close(): Promise<void> {
      clearTimeout(timer);
      await saving;
      clearTimeout(timer);
      if (isChanged) await saveNow();
    },
  };
}
