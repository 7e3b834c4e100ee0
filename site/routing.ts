// Between the addresses of a site and its notes: the page of a note is `n/<slug>/` below the site.

const NOTE_PAGE = /^n\/([a-z0-9-]+(?:\/[a-z0-9-]+)*)\/(?:index\.html)?$/;

/** The slug that an address names, whether or not a note has it. */
export function slugFromUrl(base: string, address: string): string | null {
  const root = new URL(base).pathname;
  const { pathname } = new URL(address);
  if (!pathname.startsWith(root)) return null;
  try {
    return NOTE_PAGE.exec(decodeURIComponent(pathname.slice(root.length)))?.[1] ?? null;
  } catch {
    return null; // a broken escape
  }
}

export interface Shown {
  openId: string | null;
  homeId: string | null;
  /** The home note is shown as the front page, not as one note among others. */
  isHomeOpen: boolean;
  slugOf(id: string): string | undefined;
}

/** The address that leads back to what is shown; null when it has none. */
export function readerUrl(
  base: string,
  { openId, homeId, isHomeOpen, slugOf }: Shown,
): string | null {
  if (openId === null) return null;
  if (isHomeOpen && openId === homeId) return base;
  const slug = slugOf(openId);
  return slug === undefined ? null : pageUrl(base, slug);
}

export function pageUrl(base: string, slug: string): string {
  return new URL(`n/${slug}/`, base).href;
}
