// A drawing of the richest among fresh notes.

import type { Language } from '#contract/texts/languages.ts';
import { anchorSelection } from '#features/visuals/common/text/anchors.ts';
import {
  generateVisualCandidates,
  refineVisualCandidate,
} from '#features/visuals/page/create/generation.ts';
import { visualSourceLink } from '#features/visuals/page/create/source-link.ts';
import { visualServices } from '#features/visuals/page/services.ts';
import { renderPreviewImage, type VisualImage } from '#features/visuals/page/show/images.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import type { NodeMap } from '#vault/common/links/wikilinks.ts';
import type { FreshNote } from '../../common/first-dump/relation.ts';

/**
 * `image` is missing when the drawing was stored but could not be rendered; `path` is valid all
 * the same.
 */
export type DumpVisual =
  | { kind: 'diagram'; path: string; title: string; image?: VisualImage | undefined }
  /** `none`: there was nothing to draw. */
  | { kind: 'notice'; reason: 'failed' | 'none' };

/** Undefined where nothing can be drawn at all. It never rejects. */
export async function drawFreshNotes(
  notes: readonly FreshNote[],
  nodes: NodeMap,
  outputLanguage: Language,
): Promise<DumpVisual | undefined> {
  const services = visualServices();
  // Picks the note with the longest text below its frontmatter. Notes that could not be read come
  // with empty content and drop out here. Sorting works on the new array, so the caller's order
  // stays.
  const [host] = notes
    .map((note) => ({ ...note, passage: frontmatterBody(note.content) }))
    .filter(({ passage }) => passage.trim() !== '')
    .sort((a, b) => b.passage.trim().length - a.passage.trim().length);
  if (!services || !host) return undefined;
  const { generation, writes } = services;
  const { path, content, passage } = host;
  try {
    // The anchor is made from the full content, frontmatter included, while the model gets only
    // the passage.
    const source = anchorSelection(content, 'whole', path);
    const input = { source, passage, wholeNote: true, noteBody: passage, outputLanguage };
    const { status, candidates } = await generateVisualCandidates(generation, input);
    let spec = candidates.find((one) => one.status === 'ok')?.spec;
    const fixable = candidates.find((one) => one.status === 'fixable');
    // A single attempt at repair, and only when no candidate was fine as it came.
    if (!spec && fixable) {
      const { candidate } = await refineVisualCandidate(generation, input, fixable);
      if (candidate.status === 'ok') ({ spec } = candidate);
    }
    if (!spec) {
      // Only an unparsable reply without any candidate counts as nothing to draw; every other way
      // to end without a spec is a failure.
      const isEmpty = status === 'parse-failed' && candidates.length === 0;
      return { kind: 'notice', reason: isEmpty ? 'none' : 'failed' };
    }
    const made = await writes.create(spec, { sourceLink: visualSourceLink(path, nodes) });
    // The note is stored by now, so `draw` catches its own errors: otherwise a failed preview
    // would reach the outer catch and report the stored drawing as failed.
    return { kind: 'diagram', path: made.path, title: spec.title.text || made.name, image: draw() };

    function draw(): VisualImage | undefined {
      try {
        return renderPreviewImage(made.spec);
      } catch (error) {
        console.warn('[dump] the drawing cannot be shown', error);
        return undefined;
      }
    }
  } catch (error) {
    // Catches what generating, refining or storing throws, which keeps the promise from rejecting.
    console.warn('[dump] no drawing', error);
    return { kind: 'notice', reason: 'failed' };
  }
}
