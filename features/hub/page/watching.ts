// Whether anybody can see the home page: it is shown, its window is not hidden, and no other window of
// the page covers it.

export function createWatch(onChange: (isWatched: boolean) => void) {
  let isShown = false;
  let wasWatched = false;
  const look = () => {
    const isCovered = document.body.classList.contains('wm-covered');
    const isWatched = isShown && !document.hidden && !isCovered;
    if (isWatched === wasWatched) return;
    wasWatched = isWatched;
    onChange(isWatched);
  };
  document.addEventListener('visibilitychange', look);
  const covers = new MutationObserver(look);
  covers.observe(document.body, { attributeFilter: ['class'] });
  return {
    isWatched: () => wasWatched,
    show(shown: boolean): void {
      isShown = shown;
      look();
    },
    destroy(): void {
      document.removeEventListener('visibilitychange', look);
      covers.disconnect();
    },
  };
}
