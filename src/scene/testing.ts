// A small vault for tests of the universe.

import type { GraphData, GraphNode } from '../../common/graph/types.ts';

/** Notes of one folder, all linked to each other but those called "Lone". */
export function kitchenGraph(names: readonly string[]): GraphData {
  const ids = names.map((name) => `Kitchen/${name}.md`);
  const linked = ids.filter((id) => !id.includes('Lone'));
  const nodes = ids.map((id, i): GraphNode => {
    const links = linked.includes(id) ? linked.filter((other) => other !== id) : [];
    return {
      ...{ id, title: names[i]!, connections: links.length, tags: [], frontmatter: {} },
      ...{ outgoing_links: links, incoming_links: links, outgoing: links.length },
      ...{ backlinks: links.length, layer_index: 0, mtime: i },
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
