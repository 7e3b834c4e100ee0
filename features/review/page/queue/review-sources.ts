// All that proposes something to the user.

import type { ReviewKind, ReviewSource } from '../../common/sources.ts';
import { createInboxSource } from '../inbox/source.ts';
import { createLinkSource } from '../links/source.ts';
import { createMergeSource } from '../merge/source.ts';
import { createArrangementSource } from '../moves/source.ts';
import { createMcpCaptureSource } from '../proposals/captures.ts';

export function createReviewSources() {
  return {
    ia: createMcpCaptureSource(),
    classer: createInboxSource(),
    fusionner: createMergeSource(),
    ranger: createArrangementSource(),
    lier: createLinkSource(),
  } satisfies Record<ReviewKind, ReviewSource>;
}

export type ReviewSources = ReturnType<typeof createReviewSources>;
