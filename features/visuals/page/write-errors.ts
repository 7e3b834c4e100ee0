// How a change of a drawing fails, for those who tell the user.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';

/** Codes of texts below `visuals.error.`. */
export type VisualWriteFailure =
  | 'unavailable'
  | 'writeRefused'
  | 'nameTaken'
  | 'writeFailed'
  | 'conflict'
  | 'notFound'
  | 'invalidSpec';

export class VisualWriteError extends Error {
  override readonly name = 'VisualWriteError';
  readonly failure: VisualWriteFailure;

  constructor(failure: VisualWriteFailure) {
    super(`visual write: ${failure}`);
    this.failure = failure;
  }
}

export function isWriteRefused(error: unknown): boolean {
  const refusals = ['WRITE_NOT_APPROVED', 'WRITE_CONFIRMATION_REQUIRED', 'PATH_DENIED'];
  return refusals.includes(extractIpcErrorCode(error) ?? '');
}

/** What the user is told. */
export function writeFailureCode(error: unknown): VisualWriteFailure {
  if (error instanceof VisualWriteError) return error.failure;
  console.warn('[visuals] écriture en échec', error);
  return 'writeFailed';
}
