// The lines of the journal in which proposals are kept, written and read.

import { parseJson } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';
import { clampJournalEvent, type StoredProposalEvent } from './proposal-events.ts';
import { JOURNAL_SCHEMA_VERSION, validateWriteJournalEvent } from './write-event.ts';

const JOURNAL_LINE_MAX_BYTES = 4096;

/** The line without its line feed; null when it would be too long to be read again. */
export function serializeJournalEvent(event: StoredProposalEvent): string | null {
  const line = JSON.stringify(event);
  let bytes = 0;
  for (let i = 0; i < line.length; i++) {
    const unit = line.charCodeAt(i);
    bytes += unit < 0x80 ? 1 : unit < 0x800 ? 2 : 3;
  }
  return bytes > JOURNAL_LINE_MAX_BYTES ? null : line;
}

export interface ParsedJournal {
  events: StoredProposalEvent[];
  /** Lines that nobody can read: torn, too long or invalid. */
  badLines: number;
  /** Lines of a newer build. */
  newerLines: number;
  /** When the user last had the feedback forgotten; 0 for never. */
  resetTs: number;
}

/** The proposal events of one file from its last reset on, line by line: some have grown for years. */
export function createJournalParser() {
  let events: StoredProposalEvent[] = [];
  let resetTs = 0;
  let badLines = 0;
  let newerLines = 0;

  function add(text: string): void {
    const line = text.trim();
    if (line === '') return;
    const value = line.length > JOURNAL_LINE_MAX_BYTES ? undefined : parseJson(line);
    const version = recordOf(value).v;
    if (typeof version === 'number' && version > JOURNAL_SCHEMA_VERSION) {
      newerLines++;
    } else if (validateWriteJournalEvent(value)) {
      if (value.action !== 'feedback_reset' || value.phase !== 'committed') return;
      resetTs = Math.max(resetTs, value.ts);
      // What follows the reset within the same millisecond survives it.
      events = events.filter(({ ts }) => ts > resetTs);
    } else {
      const event = clampJournalEvent(value);
      if (event) events.push(event);
      else badLines++;
    }
  }

  function end(): ParsedJournal {
    return { events: events.filter(({ ts }) => ts >= resetTs), badLines, newerLines, resetTs };
  }

  return { add, end };
}
