// Why two notes are alike, in a few words.

import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import {
  type SimilarityReason,
  type SimilarityResult,
  similarityReasons,
} from '#vault/common/similarity.ts';

const LONGEST_WORD = 28;

export function nearReasonsText(result: SimilarityResult | null | undefined): string {
  return result ? similarityReasons(result).map(nearReasonText).join(' · ') : '';
}

function nearReasonText({ kind, shared }: SimilarityReason): string {
  const words = shared.map((word) => clipText(word, LONGEST_WORD)).join(', ');
  if (kind === 'title' && words === '') return translate('near.reason.nearTitle'); // only letters
  return translate(`near.reason.${kind === 'same-title' ? 'sameTitle' : kind}`, { words });
}
