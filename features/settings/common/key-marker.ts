// The marker that stands for a stored key in its field.

import { SECRET_PRESENT } from '#base/common/storage/secrets.ts';

/** What a first edit put into a field that held the marker: none of the marker stays with it. */
export function textBesideMarker(edited: string): string {
  let start = 0;
  while (start < SECRET_PRESENT.length && edited[start] === SECRET_PRESENT[start]) start++;
  let end = 0;
  const most = Math.min(SECRET_PRESENT.length, edited.length) - start;
  while (end < most && edited.at(-1 - end) === SECRET_PRESENT.at(-1 - end)) end++;
  return edited.slice(start, edited.length - end);
}
