// The field that says what kind of source a text is. A model is asked for it; what people chose holds.

import { readProfilePreferences } from '#vault/page/profile.ts';
import type { SourceSample, SourceType } from '../../common/source-type.ts';
import { detectSourceType } from '../run/source-type.ts';
import { ingestRunStore } from './run-store.ts';

/** For a run that begins before the type is known. After a stop it may be called again. */
export type FindType = (stop: AbortSignal) => Promise<SourceType>;

interface Search {
  call: AbortController;
  found: Promise<SourceType>;
  otherwise: SourceType;
}

export function createTypeChoice(field: HTMLSelectElement) {
  let isChosen = false;
  /** Under way until the type is known. */
  let search: Search | undefined;

  field.addEventListener('change', () => {
    isChosen = true;
  });

  function forget(): void {
    if (!ingestRunStore.isRunning()) search?.call.abort(); // else the run waits for it
    search = undefined;
  }

  return {
    /** `otherwise` is what it is when nobody can tell. Answers false when it was overtaken or stopped. */
    async find(sample: SourceSample, otherwise: SourceType): Promise<boolean> {
      forget();
      const call = new AbortController();
      const own = { call, otherwise, found: detectType(sample, otherwise, call.signal) };
      search = own;
      const type = await own.found;
      if (search !== own || call.signal.aborted) return false;
      search = undefined;
      if (!isChosen) field.value = type;
      return true;
    },
    /** Under another type, the same source would be read and paid for again: so a run waits for it. */
    take(sample: SourceSample): SourceType | FindType {
      if (!search || isChosen) return field.value as SourceType;
      const { call, found, otherwise } = search;
      return (stop) => {
        if (call.signal.aborted) return detectType(sample, otherwise, stop);
        stop.addEventListener('abort', () => call.abort());
        return found;
      };
    },
    /** The text has changed. */
    forget,
    /** It is about another source. */
    reset(): void {
      forget();
      isChosen = false;
    },
  };
}

function detectType(sample: SourceSample, otherwise: SourceType, stop: AbortSignal) {
  const { outputLanguage: lang } = readProfilePreferences();
  return detectSourceType(sample, { lang, otherwise, stop });
}
