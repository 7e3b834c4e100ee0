// Joins drawings to the window: notes show them, the editor draws them, and others find what makes them.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { tellPage } from '#base/page/page-events.ts';
import {
  setVisualsRuntime as setEditorRuntime,
  type VisualPainter,
} from '#features/editor/page/blocks/runtimes.ts';
import { type NodeMap, wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import { findVisualEmbeds } from '../common/text/embeds.ts';
import { createVisualFigure } from './show/figure.ts';
import { estimatedVisualHeight, refreshVisualFigure, renderVisualFigure } from './show/figures.ts';
import { liveDrawing, releaseDrawing } from './show/live.ts';
import { createVisualMini, refreshVisualMini, renderVisualMini } from './show/mini.ts';
import { mountVisualEmbeds } from './show/mount.ts';
import { setVisualsRuntime, type VisualActions } from './show/runtime.ts';
import { freezeVisual } from './snapshot.ts';

export interface VisualsOptions {
  /** Every note that the window knows. */
  nodes: NodeMap;
}

/** Once for each page. Answers what the notes show drawings with. */
export function setupVisuals({ nodes }: VisualsOptions) {
  const actions: VisualActions = {
    open: (path) => tellPage('orvane:open-note', { id: path }),
    snapshot: (path) => void freezeVisual(path),
  };
  setVisualsRuntime({
    io: {
      readNote,
      resolveLink: (name, fromPath) => wikilinkIndexFor(nodes).resolve(name, fromPath),
    },
    actions,
  });
  setEditorRuntime({
    findVisualEmbeds,
    open: (path) => actions.open?.(path),
    heightEstimate: estimatedVisualHeight,
    figures: painter(
      ({ display, collapseKey }) =>
        createVisualFigure({
          display: display === 'page' ? 'page' : 'block',
          actions,
          collapseKey,
        }),
      renderVisualFigure,
      refreshVisualFigure,
    ),
    minis: painter(() => createVisualMini({ isLink: false }), renderVisualMini, refreshVisualMini),
  });
  return { mountEmbeds: mountVisualEmbeds };
}

function painter(
  create: VisualPainter['create'],
  render: typeof renderVisualFigure,
  refresh: typeof refreshVisualFigure,
): VisualPainter {
  return {
    create,
    render: (element, request, signal) => render(element, request, { signal }),
    refresh(element, hostText) {
      const live = liveDrawing(element);
      if (live) live.request = { ...live.request, hostText };
      void refresh(element);
    },
    release: releaseDrawing,
  };
}

async function readNote(path: string): Promise<string | null> {
  const read = getOrvane()?.vault?.readNote;
  if (!read) throw new Error('bridge unavailable');
  try {
    return await read(path);
  } catch (error) {
    if (extractIpcErrorCode(error) === 'NOT_FOUND') return null;
    throw error;
  }
}
