// How drawings are made and kept, for all features that offer some. Null until `setupVisuals` ran: who
// finds nothing here offers no drawings.

import { handle } from '#base/page/handles.ts';
import type { GenerationFailure } from '../common/generate/candidates.ts';
import type { VisualAnchor, VisualSpec } from '../common/spec/format.ts';

export interface VisualServices {
  generation: VisualGenerationService;
  writes: VisualWrites;
}

/** What `generateVisualCandidates` and `refineVisualCandidate` reach the world through. */
export interface VisualGenerationService {
  complete(request: CompletionRequest): Promise<CompletionReply>;
  newId(): string;
}

export interface CompletionRequest {
  system: string;
  user: string;
  temperature?: number;
}

/** It never rejects. */
export type CompletionReply =
  { ok: true; text: string; model: string } | ({ ok: false } & GenerationFailure);

export interface NewVisualOptions {
  /** What the header calls the source: see `visualSourceLink`. Absent where no link can name it. */
  sourceLink?: string | undefined;
  /** One line below the drawing, above links to these notes. */
  notice?: string;
  relatedNotes?: readonly { path: string; title: string }[];
}

/** Every change of a drawing's note. All reject with a `VisualWriteError`. */
export interface VisualWrites {
  /** The id may become another one, where the name is taken. */
  create(
    spec: VisualSpec,
    options: NewVisualOptions,
  ): Promise<{ path: string; name: string; spec: VisualSpec }>;
  /** The note keeps its name and its id. Only while the stored drawing still reads `expected`. */
  replace(path: string, spec: VisualSpec, expected: string): Promise<void>;
  /** What the user made of the drawing, under the same condition. */
  saveSpec(path: string, spec: VisualSpec, expected: string): Promise<void>;
  reanchor(path: string, anchor: VisualAnchor): Promise<void>;
  /** Its file keeps its name. */
  retitle(path: string, title: string): Promise<void>;
  /** With an id and a name of its own. Answers its path; undefined when there is no sound drawing. */
  duplicate(path: string): Promise<string | undefined>;
  /** To the trash. Resolves to what brings the note and its frozen picture back, if anything can. */
  remove(path: string): Promise<(() => Promise<void>) | undefined>;
}

export const [registerVisualServices, visualServices] = handle<VisualServices>();
