// Plays gestures one after the other. A gesture goes on until it waits, for some seconds or for something.

export type Wait = number | (() => boolean);
export type Gesture = Generator<Wait, void>;

export interface PlayerOptions {
  next(): Gesture | undefined;
  /** Lets time pass for all that moves. */
  live(seconds: number): void;
  /** Time that only passes is left out, and little is waited for. */
  hurries(): boolean;
}

const MOST_PASSES = 256;
/** Between two looks at whether something is there. */
const LOOK_SECONDS = 0.05;
const HURRIED_LOOKS = 3;

export function createPlayer({ next, live, hurries }: PlayerOptions) {
  let gesture: Gesture | undefined;
  let wait: Wait = 0;
  let looks = 0;

  /** What `wait` takes of the seconds left; undefined once it is over. */
  function secondsToWait(): number | undefined {
    if (typeof wait === 'number') return wait > 0 && !hurries() ? wait : undefined;
    if (wait() || (hurries() && looks >= HURRIED_LOOKS)) return undefined;
    looks++;
    return LOOK_SECONDS;
  }

  return {
    isActing: () => gesture !== undefined,
    play(seconds: number): void {
      let left = seconds;
      for (let pass = 0; pass < MOST_PASSES; pass++) {
        gesture ??= next();
        if (!gesture) break;
        const wanted = secondsToWait();
        if (wanted !== undefined) {
          if (left <= 0) return;
          const spent = Math.min(wanted, left);
          live(spent);
          left -= spent;
          if (typeof wait === 'number') wait -= spent;
          continue;
        }
        const { done, value } = gesture.next();
        if (done) gesture = undefined;
        [wait, looks] = [done ? 0 : value, 0];
        if (done && hurries()) break; // laying out one page a frame is enough
      }
      if (left > 0) live(left);
    },
  };
}
