// Why notes do not go online: a code, for which the page has the words.

import type { HostedExclusion, HostedPublishErrorCode } from '../../common/hosted-contract.ts';

const LONGEST_DETAIL = 200;

export class PublishError extends Error {
  override readonly name = 'PublishError';
  readonly reason: HostedPublishErrorCode;
  /** Empty when there is nothing more to tell. */
  readonly detail: string;
  /** Notes that had been left out by then. */
  readonly excluded: HostedExclusion[] | undefined;

  constructor(reason: HostedPublishErrorCode, detail: unknown = '', excluded?: HostedExclusion[]) {
    super(reason);
    this.reason = reason;
    this.detail = typeof detail === 'string' ? detail.slice(0, LONGEST_DETAIL) : '';
    this.excluded = excluded;
  }
}
