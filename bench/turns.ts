// How long a process answers nobody.

/**
 * The longest turn of the event loop while `work` runs, in milliseconds of the processor: on a busy
 * machine other programs make any turn long.
 */
export async function watchTurns<Result>(
  work: () => Promise<Result>,
): Promise<{ result: Result; longest: number }> {
  let last = processorTime();
  let longest = 0;
  let isOver = false;
  const turn = () => {
    const now = processorTime();
    longest = Math.max(longest, now - last);
    last = now;
    if (!isOver) setImmediate(turn);
  };
  setImmediate(turn);
  const result = await work();
  isOver = true;
  return { result, longest };
}

function processorTime(): number {
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}
