// Changes of what is known of the user. Each file is read, changed and written as a whole: two changes at
// once, in one window or in two, would lose one of them.

import type { DomainSlug } from '../common/domains.ts';

/** Begins when the changes before it are done. */
export function changeDomain<Result>(
  slug: DomainSlug,
  change: () => Promise<Result>,
): Promise<Result> {
  return navigator.locks.request(`orvane-domain-${slug}`, change);
}

/** The same for the profile. */
export function changeProfile<Result>(change: () => Promise<Result>): Promise<Result> {
  return navigator.locks.request('orvane-profile', change);
}
