// A small vault for tests of the universe.

import { tellPage } from '#base/page/page-events.ts';
import type { GraphData, GraphNode } from '../common/types.ts';
import { assembleGraphView } from './assemble.ts';
import { createScene } from './setup.ts';
import { loadUniverseGraph } from './sync/load.ts';
import { createGraphViewState } from './view-state.ts';

/** Notes of one folder, all linked to each other but those called "Lone". */
export function kitchenGraph(names: readonly string[]): GraphData {
  const ids = names.map((name) => `Kitchen/${name}.md`);
  const linked = ids.filter((id) => !id.includes('Lone'));
  const nodes = ids.map((id, i): GraphNode => {
    const links = linked.includes(id) ? linked.filter((other) => other !== id) : [];
    return {
      id,
      title: names[i]!,
      connections: links.length,
      tags: [],
      frontmatter: {},
      outgoing_links: links,
      incoming_links: links,
      outgoing: links.length,
      backlinks: links.length,
      layer_index: 0,
      mtime: i,
    };
  });
  const edges = linked.flatMap((source, i) =>
    linked.slice(i + 1).map((target) => ({ source, target })),
  );
  return { nodes, edges };
}

/** The elements that the universe finds in its page. */
export const UNIVERSE_PAGE = `
  <div id="stage" style="position: fixed; inset: 0"></div>
  <div id="labels"></div>
  <div id="preview"><b id="preview-title"></b><i id="preview-summary"></i></div>`;

/** Outside of tests a page has one universe; here those before would go on drawing beside the next. */
export function restUniverses(): void {
  tellPage('orvane:mode-change', { mode: 'hub' });
}

/** The universe as the main window opens it, of the graph that the bridge gives. */
export async function openMainUniverse(onInfoRender: (id: string) => void = () => {}) {
  const setup = createScene();
  const state = createGraphViewState();
  const colorOf = () => 0x726c88;
  const { graph, revision } = await loadUniverseGraph(setup, {
    state,
    colorOf,
    islets: true,
    planets: true,
    belt: true,
    labelLayer: document.getElementById('labels')!,
    applyHiddenPaths() {},
    mark() {},
  });
  const nothing = () => {};
  const view = assembleGraphView({
    setup,
    graph,
    state,
    revision,
    anchors: {},
    colorForNote: colorOf,
    spatial: true,
    onInfoRender,
    onClickNode: nothing,
    onDblClickNode: nothing,
    onContextMenuNode: nothing,
    onClickBackground: () => false,
    suspendOnBlur: false,
  });
  view.controller.start();
  return { setup, state, graph, view };
}
