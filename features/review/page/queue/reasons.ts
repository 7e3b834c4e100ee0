// Reason codes of the review's sources, in words. Whatever is no code is a text already.

import { translate, translatePlural } from '#base/page/i18n.ts';

const TEXTS: Readonly<Record<string, string>> = {
  'classer:classify-failed': 'review.code.classifyFailed',
  'classer:unreadable': 'review.code.unreadable',
  'classer:unclassified': 'review.code.unclassified',
  'classer:discard': 'review.code.discard',
  'classer:conflict': 'review.code.conflict',
  'classer:error': 'review.code.moveFailed',
  'lier:no-ipc': 'review.code.noIpc',
  'lier:budget': 'vlink.budgetHit',
  'lier:llm-failed': 'vlink.llmDown',
  'lier:unreadable': 'inboxTriage.error.answer',
  'lier:stopped': 'review.code.stopped',
  'lier:remaining': 'vlink.remaining',
  'lier:complete': 'review.pending.bodyNone',
  'lier:write-failed': 'review.code.writeFailed',
  'lier:undo-partly': 'review.code.linksStay',
  'lier:unknown-source': 'review.code.unknownSource',
  'ranger:no-ipc': 'review.code.noIpc',
  'ranger:nothing-selected': 'review.code.nothingSelected',
  'ranger:broken-links': 'review.code.broken',
  'ranger:invalid': 'review.code.invalid',
  'ranger:error': 'review.code.rangerError',
  'ranger:stale': 'review.code.stale',
  'ranger:undo-partly': 'review.code.partlyBack',
  'ranger:undo-superseded': 'review.code.superseded',
  'similarity-unavailable': 'review.code.noIndex',
  'fusion-hors-lot': 'review.code.noBatch',
  'no-index': 'review.code.noNoteIndex',
  aborted: 'review.code.aborted',
};

const PLAN_TEXTS: Readonly<Record<string, string>> = {
  required: 'inboxTriage.error.required',
  invalid: 'inboxTriage.error.invalid',
  same: 'inboxTriage.error.same',
};

export interface ReasonCode {
  code: string;
  value: string;
}

export function parseReason(reason: string): ReasonCode {
  const [, code = '', value = ''] =
    /^((?:classer|lier|ranger):[a-z-]+|[a-z-]+)(?::(.*))?$/s.exec(reason) ?? [];
  return { code, value };
}

/** Several codes about one load. */
export function parseReasons(note = ''): ReasonCode[] {
  const parts = note.split(' · ').map((part) => part.trim());
  return parts.filter(Boolean).map(parseReason);
}

export function reasonText(reason: string): string {
  const { code, value } = parseReason(reason);
  if (code === 'classer:plan') return translate(PLAN_TEXTS[value] ?? PLAN_TEXTS.invalid!);
  if (code === 'lier:processed') return translatePlural('review.code.processed', Number(value));
  const key = TEXTS[code];
  return key === undefined ? reason : translate(key, { value, n: value });
}
