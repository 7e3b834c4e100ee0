// Whether the user asked for stillness, in the system or in the settings.

let query: MediaQueryList | undefined;

export function prefersStillness(): boolean {
  query ??= matchMedia('(prefers-reduced-motion: reduce)');
  return query.matches || document.body.classList.contains('tx-reduce-motion');
}
