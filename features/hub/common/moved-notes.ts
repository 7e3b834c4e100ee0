// Which notes tell what lately happened in a vault.

import { isChatPath } from '#vault/common/chat-note.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { isSourceIndex } from '#vault/common/similarity.ts';
import { isMetricsNotePath, isStarterOrTemplatePath } from '#vault/common/young-vault.ts';

/** What Orvane notes down about each source that was read. */
const SOURCE_RECORD = /(?:^|\/)(?:_source|Sources\/log)\.md$/;

/** Not for what came with Orvane, nor for what it writes down by itself. */
export function countsAsMoved(path: string): boolean {
  return (
    isMd(path) &&
    !isIndexInfra(path) &&
    !isChatPath(path) &&
    !isMetricsNotePath(path) &&
    !isSourceIndex(path) &&
    !SOURCE_RECORD.test(path) &&
    !isStarterOrTemplatePath(path)
  );
}
