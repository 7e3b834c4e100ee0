// Which of two versions is newer.

/** Major, minor and patch; undefined unless there are exactly these three. */
function coreVersion(text: string): readonly [number, number, number] | undefined {
  const found = /^v?(\d+)\.(\d+)\.(\d+)(?:[-+].*)?$/s.exec(text.trim());
  return found ? [Number(found[1]), Number(found[2]), Number(found[3])] : undefined;
}

/** Never true when either is no version: an update is announced only when there is one. */
export function isNewerVersion(current: string, latest: string): boolean {
  const [installed, published] = [coreVersion(current), coreVersion(latest)];
  if (!installed || !published) return false;
  const differing = published.findIndex((number, at) => number !== installed[at]);
  return differing >= 0 && published[differing]! > installed[differing]!;
}
