// Why a new version is not installed: a code for the page, words for the log.

import { textIn } from '#contract/texts/lookup.ts';
import { UPDATE_TEXTS } from '../../texts/updates.ts';

type Key = keyof typeof UPDATE_TEXTS;
type CodeIn<Name> = Name extends `update.fault.${infer Code}` ? Code : never;
export type FaultCode = CodeIn<Key>;

export class UpdateFault extends Error {
  constructor(code: FaultCode) {
    super(code);
  }
}

/** In the language of the log. What is no code stays as it is. */
export function faultInWords(message: string): string {
  const key = `update.fault.${message}`;
  return Object.hasOwn(UPDATE_TEXTS, key) ? textIn('fr', UPDATE_TEXTS, key as Key) : message;
}
