// What a run has left for later, since no model answered, in sentences for the user.

import { translate, translatePlural } from '#base/page/i18n.ts';
import type { IngestWriteOutcome } from '../../common/checkpoint.ts';

/** Empty when all is done. */
export function waitingMessage(outcome: IngestWriteOutcome): string {
  const { unread, passages: total, unwritten, unplanned, isUnfinished } = outcome;
  return [
    unread > 0 && translatePlural('ingest.concepts.unread', unread, { total }),
    unplanned > 0 && translatePlural('ingest.concepts.unplanned', unplanned),
    unwritten > 0 && translatePlural('ingest.concepts.unwritten', unwritten),
    isUnfinished && unwritten === 0 && translate('ingest.concepts.unfinished'),
  ]
    .filter(Boolean)
    .join(' ');
}
