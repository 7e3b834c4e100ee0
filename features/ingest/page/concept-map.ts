// Draws the concepts of a source, from its index.

import { translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { checkCandidate } from '#features/visuals/common/generate/reply.ts';
import { anchorSelection } from '#features/visuals/common/text/anchors.ts';
import { visualServices } from '#features/visuals/page/services.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import type { IngestWriteOutcome } from '../common/checkpoint.ts';
import { conceptMapParts } from '../common/concept-map.ts';
import { ensureVaultRoot } from './run/gate.ts';

/** Answers the path of the drawing's note. */
export async function drawConceptMap(outcome: IngestWriteOutcome, at: number): Promise<string> {
  const { checkpoint, indexPath } = outcome;
  const { plan, indexReceipt } = checkpoint;
  const services = visualServices();
  if (!services) throw new Error('VISUALS_UNAVAILABLE');
  // The paths in the checkpoint belong to the vault it was made in; in another one they could lead
  // to nothing or to a different note.
  if ((await ensureVaultRoot()) !== checkpoint.vaultId) throw new Error('VAULT_CHANGED');
  // A missing path, a missing bridge and an unreadable or empty index all end as an empty text,
  // which is refused below like a changed one.
  const text = (indexPath && (await getOrvane()?.vault?.readSafe?.(indexPath))) || '';
  // Compares the index with the text its receipt keeps, leaving the stamps out on both sides, so
  // that a different stamp alone does not count as a change.
  if (!text || withoutStamp(text) !== withoutStamp(indexReceipt?.content ?? '')) {
    throw new Error('INGEST_INDEX_CHANGED');
  }
  const { parts, total } = conceptMapParts(outcome);
  // `at` counts from zero and must be below the number of parts.
  const { title, root, notes } = parts[at]!;
  const { spec } = checkCandidate(
    { type: 'mindmap', title: { text: title }, root },
    {
      passage: text,
      id: services.generation.newId(),
      lang: plan.lang,
      source: anchorSelection(text, 'whole', indexPath!),
    },
  );
  if (!spec) throw new Error('INGEST_MAP_INVALID');
  // People count from one: `at` 0 of three parts reads as page 1 of 3.
  const coverage = { shown: notes.length, total, page: at + 1, pages: parts.length };
  const { path } = await services.writes.create(spec, {
    sourceLink: withoutMd(indexPath!),
    relatedNotes: [{ path: indexPath!, title: plan.sourceTitle }, ...notes],
    notice: translateIn(plan.lang, 'ingest.concepts.mapCoverage', coverage),
  });
  return path;
}
