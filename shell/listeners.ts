// Those who want to hear of something, called in the order in which they came.

export interface Listeners<Args extends unknown[], Answer = void> {
  /** Returns what detaches the listener. */
  add(listener: (...args: Args) => Answer): () => void;
  /** One failing listener does not keep the others from hearing. */
  call(...args: Args): Answer[];
  readonly size: number;
}

export function createListeners<Args extends unknown[], Answer = void>(): Listeners<Args, Answer> {
  const known = new Set<{ listener: (...args: Args) => Answer }>();
  return {
    add(listener) {
      const entry = { listener };
      known.add(entry);
      return () => void known.delete(entry);
    },
    call(...args) {
      const answers: Answer[] = [];
      for (const { listener } of [...known]) {
        try {
          answers.push(listener(...args));
        } catch (error) {
          console.error('[shell] listener failed:', error);
        }
      }
      return answers;
    },
    get size() {
      return known.size;
    },
  };
}
