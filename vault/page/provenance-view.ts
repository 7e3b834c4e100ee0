// Which notes the page shows: all of them, or those of one kind or origin.

import { eventBus } from '#base/page/event-bus.ts';
import {
  type HeaderMap,
  matchesProvenanceView as matchesView,
  type NoteProvenance,
  type ProvenanceView,
  resolveProvenance,
} from '../common/header/provenance.ts';
import { indexEntryAt } from '../common/note-index/model.ts';
import { getNoteIndexManifest } from './note-index/slot.ts';

export const PROVENANCE_VIEWS = ['thought', 'resource', 'ai', 'all'] as const;

let current: ProvenanceView = 'all';

export function currentProvenanceView(): ProvenanceView {
  return current;
}

export function setProvenanceView(value: unknown): void {
  const view = PROVENANCE_VIEWS.find((known) => known === value);
  if (!view || view === current) return;
  current = view;
  eventBus.emit('provenance:view-changed', { view });
}

export function matchesProvenanceView(path: string): boolean {
  return current === 'all' || matchesView(current, path, headerOf(path));
}

/** As the note index knows it, else as the path suggests. */
export function provenanceOf(path: string): NoteProvenance {
  return resolveProvenance(path, headerOf(path));
}

function headerOf(path: string): HeaderMap {
  const manifest = getNoteIndexManifest();
  const entry = manifest && indexEntryAt(manifest, path);
  return entry ? { role: entry.role, origin: entry.origin } : {};
}
