// A few timers by name: starting one again replaces it.

export function createTimers<Name extends string>() {
  const running = new Map<Name, ReturnType<typeof setTimeout>>();

  function stop(...names: Name[]): void {
    for (const name of names) {
      // An unknown name does no harm here: clearTimeout ignores undefined.
      clearTimeout(running.get(name));
      running.delete(name);
    }
  }

  return {
    has: (name: Name) => running.has(name),
    stop,
    start(name: Name, delay: number, run: () => void): void {
      // Without this the earlier timer would still fire, and `stop` could no longer reach it.
      stop(name);
      const timer = setTimeout(() => {
        // Goes before `run`, which may start the same name again.
        running.delete(name);
        run();
      }, delay);
      running.set(name, timer);
    },
  };
}
