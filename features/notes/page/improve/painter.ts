// Paints at most once a frame, and less often while more is still to come.

const INTERVAL_MS = 150;

export function createPainter(paint: () => void) {
  let frame = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let last = Number.NEGATIVE_INFINITY;

  function schedule(isStreaming: boolean): void {
    if (frame || timer) return;
    const wait = isStreaming ? last + INTERVAL_MS - performance.now() : 0;
    if (wait > 0) {
      timer = setTimeout(() => {
        timer = undefined;
        schedule(false);
      }, wait);
      return;
    }
    frame = requestAnimationFrame(() => {
      frame = 0;
      last = performance.now();
      paint();
    });
  }

  return {
    schedule,
    cancel(): void {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
      frame = 0;
      timer = undefined;
    },
  };
}
