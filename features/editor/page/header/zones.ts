// Which places of a note its header cannot do without: the two fences and their line breaks.

import type { Text } from '@codemirror/state';
import { perDocument } from '../scans.ts';
import { frontmatterSpanOf } from './range.ts';

export interface Zone {
  from: number;
  to: number;
}

export interface HeaderZones {
  /** What no edit removes. */
  zones: readonly Zone[];
  /** Where the header begins: behind a byte-order mark, if there is one. */
  start: number;
  /** The line of the closing fence. */
  closeFrom: number;
  closeTo: number;
  /** Where the YAML begins; -1 while the first key is still being written. */
  yamlFrom: number;
}

/** Null where there is nothing to protect. */
export const headerGuardZones = perDocument((doc): HeaderZones | null => {
  const span = frontmatterSpanOf(doc);
  const isClosed = span.kind === 'ok';
  const isOpen = span.kind === 'none' || span.reason === 'prose';
  const close = isClosed ? span.closeFrom : isOpen ? span.tolerantClose : -1;
  if (close < 0) return null;

  const line = doc.lineAt(close);
  const closing = { from: line.from - 1, to: lineEnd(doc, line) };
  const opening = { from: 0, to: span.yamlFrom };
  const zones = !isClosed
    ? [closing]
    : opening.to >= closing.from
      ? [{ from: 0, to: closing.to }]
      : [opening, closing];
  return {
    zones,
    start: span.bom,
    closeFrom: line.from,
    closeTo: line.to,
    yamlFrom: isClosed ? span.yamlFrom : -1,
  };
});

/** With its line break, if it has one. */
function lineEnd(doc: Text, line: { number: number; to: number }): number {
  return line.number < doc.lines ? line.to + 1 : line.to;
}

export function overlapsHeader({ zones }: HeaderZones, from: number, to: number): boolean {
  return from < to && zones.some((zone) => from < zone.to && to > zone.from);
}

/** Whether text put in here would become part of a fence. */
export function isForbidden({ yamlFrom, closeFrom, closeTo }: HeaderZones, at: number): boolean {
  return at < yamlFrom || (at >= closeFrom && at <= closeTo);
}

export function coversHeader({ start, closeTo }: HeaderZones, from: number, to: number): boolean {
  return from <= start && to >= closeTo;
}

/** What is left of a stretch without the fences, in order. */
export function outsideHeader({ zones }: HeaderZones, from: number, to: number): Zone[] {
  const parts: Zone[] = [];
  let at = from;
  for (const zone of zones) {
    if (zone.from > at) parts.push({ from: at, to: Math.min(zone.from, to) });
    at = Math.max(at, zone.to);
    if (at >= to) break;
  }
  if (at < to) parts.push({ from: at, to });
  return parts.filter((part) => part.from < part.to);
}

/** Whether a place lies in the header, a header still being written included. */
export function isInHeader({ doc }: { doc: Text }, at: number): boolean {
  return at <= (headerGuardZones(doc)?.closeTo ?? -1);
}
