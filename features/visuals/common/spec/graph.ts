// Whether the parts of a drawing fit together: each id once, each arrow between two steps, one cell an item.

import type { PipelineEdge, PipelineSpec, TreeNode, VisualIssue, VisualSpec } from './format.ts';

/** Of a pipeline. Without any of its own, each step leads to the next. */
export function arrowsOf({ steps, edges = [] }: PipelineSpec): readonly PipelineEdge[] {
  if (edges.length > 0) return edges;
  return steps.slice(1).map(({ id }, i) => ({ from: steps[i]!.id, to: id }));
}

export function checkVisualGraph(spec: VisualSpec): VisualIssue[] {
  switch (spec.type) {
    case 'mindmap':
    case 'hierarchy':
      return repeatedIds(nodesOf(spec.root, 'root'));
    case 'pipeline':
      return checkPipeline(spec);
    case 'timeline':
      return repeatedIds(spec.events.map(({ id }, i) => ({ id, path: `events[${i}]` })));
    case 'comparison': {
      const items = spec.items.length;
      return spec.criteria.flatMap(({ values: { length } }, i) =>
        length === items
          ? []
          : fault(
              `criteria[${i}] has ${length} values for ${items} items`,
              `criteria[${i}].values`,
            ),
      );
    }
    case 'chart': {
      const labelsOf = (at: number) => spec.series[at]!.points.map(({ label }) => label.text);
      return spec.series.flatMap((_series, i) =>
        JSON.stringify(labelsOf(i)) === JSON.stringify(labelsOf(0))
          ? []
          : fault(`series[${i}] point labels differ from series[0]`, `series[${i}].points`),
      );
    }
  }
}

function fault(detail: string, path: string): [VisualIssue] {
  return [{ code: 'graph-invalid', detail, path }];
}

function repeatedIds(elements: readonly { id: string; path: string }[]): VisualIssue[] {
  const seen = new Set<string>();
  return elements.flatMap(({ id, path }) => {
    const isRepeated = seen.has(id);
    seen.add(id);
    return isRepeated ? fault(`duplicate id "${id}"`, `${path}.id`) : [];
  });
}

function nodesOf(node: TreeNode, path: string): { id: string; path: string }[] {
  const below = node.children?.flatMap((child, i) => nodesOf(child, `${path}.children[${i}]`));
  return [{ id: node.id, path }, ...(below ?? [])];
}

function checkPipeline({ steps, edges = [] }: PipelineSpec): VisualIssue[] {
  const issues = repeatedIds(steps.map(({ id }, i) => ({ id, path: `steps[${i}]` })));
  const ids = new Set(steps.map(({ id }) => id));
  const seen = new Set<string>();
  for (const [i, { from, to }] of edges.entries()) {
    const path = `edges[${i}]`;
    if (!ids.has(from)) issues.push(...fault(`edge from unknown step "${from}"`, `${path}.from`));
    if (!ids.has(to)) issues.push(...fault(`edge to unknown step "${to}"`, `${path}.to`));
    if (from === to) issues.push(...fault(`self-loop on "${from}"`, path));
    const pair = `${from} ${to}`;
    if (seen.has(pair)) issues.push(...fault(`duplicate edge "${from}" -> "${to}"`, path));
    seen.add(pair);
  }
  const joins = edges.filter(({ from, to }) => from !== to && ids.has(from) && ids.has(to));
  if (hasCycle(ids, joins)) issues.push(...fault('cycle outside "cyclic"', 'edges'));
  return issues;
}

function hasCycle(
  ids: ReadonlySet<string>,
  edges: readonly { from: string; to: string }[],
): boolean {
  let left = [...ids];
  let open = edges;
  for (;;) {
    const entered = new Set(open.map(({ to }) => to));
    const still = left.filter((id) => entered.has(id));
    if (still.length === left.length) return still.length > 0;
    left = still;
    const waiting = new Set(still);
    open = open.filter(({ from }) => waiting.has(from));
  }
}
