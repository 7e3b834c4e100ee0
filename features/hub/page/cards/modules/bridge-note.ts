// The note that holds the most domains together.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { runInSlices } from '#base/page/slices.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import {
  type BridgeNote,
  findBridgeNote,
  type Neighbour,
} from '../../../common/modules/bridge-note.ts';
import { createWidget } from '../kit/create-widget.ts';
import { compactNumber } from '../kit/formats.ts';
import { actionList, emptyState, statTile } from '../kit/markup.ts';
import { moduleFrame } from './frame.ts';
import { ownNotes, titleOf } from './notes.ts';

/** Once for each state of the index. */
let latest: { of: NoteIndexManifest; found: Promise<BridgeNote | null> } | undefined;

export const createBridgeCard = createWidget({
  isKept: true,
  async read({ host }) {
    const own = ownNotes();
    if (!own) return undefined;
    if (latest?.of !== own.manifest) {
      latest = { of: own.manifest, found: runInSlices(findBridgeNote(own.manifest)) };
    }
    const found = await latest.found;
    if (!found) return { bridge: null };
    const neighbours = found.neighbours.map((note) => ({ ...note, title: titleOf(note, host) }));
    return { bridge: { ...found, title: titleOf(found, host), neighbours } };
  },
  draw({ bridge }) {
    if (!bridge) {
      const shape = starHtml({ title: '', neighbours: UNKNOWN });
      return moduleFrame('graph', emptyState(translate('dashmod.graph.empty'), '', shape));
    }
    const meta = translate('dashmod.graph.domains', { n: bridge.domains });
    return moduleFrame(
      'graph',
      statTile(
        compactNumber(bridge.bridges),
        translatePlural('dashmod.graph.unit', bridge.bridges),
      ) +
        starHtml(bridge) +
        actionList([{ act: 'open', title: clipText(bridge.title, 48), meta }]),
    );
  },
  act: (_action, { bridge }, { host }) => host.openNote(bridge!.path),
});

const UNKNOWN = Array.from({ length: 6 }, () => ({ title: '', isHome: false }));

function starHtml({
  title,
  neighbours,
}: {
  title: string;
  neighbours: readonly Omit<Neighbour, 'path'>[];
}): string {
  const rays = neighbours.map(({ title, isHome }, i) => {
    const angle = (i / neighbours.length) * 2 * Math.PI - Math.PI / 2;
    const x = (100 + 64 * Math.cos(angle)).toFixed(1);
    const y = (52 + 38 * Math.sin(angle)).toFixed(1);
    const home = isHome ? 'class="is-home"' : '';
    return `<line ${home} x1="100" y1="52" x2="${x}" y2="${y}"/><circle ${home} cx="${x}" cy="${y}" r="5"><title>${escapeHtml(title)}</title></circle>`;
  });
  return `
    <svg class="dash-m-star" viewBox="0 0 200 104" role="img" aria-label="${escapeHtml(title)}">
      ${rays.join('')}<circle class="is-bridge" cx="100" cy="52" r="8"/>
    </svg>`;
}
