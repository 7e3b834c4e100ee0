// Which addresses are documents of the application itself.

/** True when `url` is one of `documents`, whatever its query and fragment. */
export function matchesAppDocument(url: string, documents: readonly string[]): boolean {
  try {
    const asked = new URL(url);
    if (asked.username || asked.password) return false;
    const known = documents.map((document) => new URL(document));
    return known.some(
      ({ protocol, host, pathname }) =>
        protocol === asked.protocol && host === asked.host && pathname === asked.pathname,
    );
  } catch {
    return false;
  }
}
