// Numbers of tokens, short enough to compare at a glance.

/** 1234567 is "1.23M", 12000 is "12k". */
export function formatTokenCount(count: number): string {
  if (count >= 1_000_000) return `${Number((count / 1_000_000).toFixed(2))}M`;
  if (count >= 1000) return `${Number((count / 1000).toFixed(1))}k`;
  return String(count);
}
