// Those who want to hear of something. One that throws is told in the console; the others still hear.

export function createListeners<Value>(name: string) {
  const listeners = new Set<(value: Value) => void>();
  return {
    /** Answers what unsubscribes. */
    add(listener: (value: Value) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell(value: Value): void {
      for (const listener of listeners) {
        try {
          listener(value);
        } catch (error) {
          console.warn(`[${name}] listener:`, error);
        }
      }
    },
  };
}
