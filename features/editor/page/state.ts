// What the editor's extensions tell each other. It stands apart so that none of them has to import
// another.

import { Annotation, Facet, StateEffect } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

export interface LinkResolver {
  /** Whether a wikilink's target names an existing note. */
  resolveLink(target: string): boolean;
  openLink?: ((target: string) => void) | undefined;
}

export const linkResolverFacet = Facet.define<LinkResolver, LinkResolver>({
  combine: ([first]) => first ?? { resolveLink: () => true },
});

/** Notes came, went or have other names: links may lead elsewhere. */
export const linksOutdated = StateEffect.define<null>();

/** Answers the path of the note being written, if it has one. */
export type NotePath = () => string | null;

/** Null in an editor that belongs to no note: it takes no media and draws none. */
export const notePathFacet = Facet.define<NotePath, NotePath | null>({
  combine: ([first]) => first ?? null,
});

/** The block that stands for a note's header while the cursor is elsewhere. */
export interface PropertiesConfig {
  /** Markup for the header's source, fences included. */
  render(source: string): string;
  /** Makes the rendered block editable, as long as it is shown. */
  attach?(element: HTMLElement): { destroy(): void } | null | undefined;
  /** Names the button that shows the YAML itself. Defaults to "YAML". */
  rawLabel?: string;
  rawTitle?: string;
}

export const propertiesFacet = Facet.define<PropertiesConfig, PropertiesConfig | null>({
  combine: ([first]) => first ?? null,
});

/** Starts a transcription of the image at vault path `rel`, linked by `snippet` near `position`. */
export type TranscribeHook = (
  view: EditorView,
  rel: string,
  snippet: string,
  position: number,
) => unknown;

export const transcribeHookFacet = Facet.define<TranscribeHook, TranscribeHook | null>({
  combine: ([first]) => first ?? null,
});

/** Marks the replacement of the whole text. */
export const wholeReplaceAnnotation = Annotation.define<true>();

/** Marks a change whose text is in the file already: nothing needs saving. */
export const alreadySavedAnnotation = Annotation.define<boolean>();

/** Marks what a table's grid writes into the text. */
export const tableSyncAnnotation = Annotation.define<true>();

/** Shows the table that starts at this position as Markdown. */
export const showRawTable = StateEffect.define<number>({
  map: (position, changes) => changes.mapPos(position),
});
