// Whether anyone looks at the page: its window is visible and has the focus.

const listeners = new Set<(active: boolean) => void>();
let isFocused = true;
let isActive = true;
let isTracking = false;

/** Always true where there is no page. */
export function isPageActive(): boolean {
  trackActivity();
  return isActive;
}

/** Tells of each change until the returned function is called. */
export function onPageActiveChange(listener: (active: boolean) => void): () => void {
  trackActivity();
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function trackActivity(): void {
  if (isTracking || typeof document === 'undefined') return;
  isTracking = true;
  isFocused = document.hasFocus();
  isActive = isFocused && !document.hidden;
  window.addEventListener('focus', () => update(true));
  window.addEventListener('blur', () => update(false));
  document.addEventListener('visibilitychange', () => update(document.hasFocus()));
}

function update(focused: boolean): void {
  isFocused = focused;
  const active = isFocused && !document.hidden;
  if (active === isActive) return;
  isActive = active;
  for (const listener of [...listeners]) {
    try {
      listener(active);
    } catch (error) {
      console.warn('[raf-gate] listener a levé :', error);
    }
  }
}
