// Which step of a pipeline comes before which: steps stand in layers, arrows lead from layer to layer.

import type { PipelineEdge, PipelineSpec } from '../spec/format.ts';
import { arrowsOf } from '../spec/graph.ts';
import { sum } from './frame.ts';

/** A step, or the place where a long arrow crosses a layer. */
export interface FlowNode {
  /** Index of the step; undefined where an arrow only passes. */
  step?: number;
  layer: number;
}

export interface FlowEdge {
  edge: PipelineEdge;
  /** From the first step to the last one, through each layer between them. */
  chain: readonly FlowNode[];
}

export interface PipelineGraph {
  /** One for each step, in their order. */
  steps: readonly FlowNode[];
  edges: readonly FlowEdge[];
  /** The nodes of each layer, in their order. */
  layers: readonly (readonly FlowNode[])[];
}

export function buildPipelineGraph(spec: PipelineSpec): PipelineGraph {
  const { steps } = spec;
  const indexes = new Map(steps.map(({ id }, i) => [id, i]));
  const pairs = arrowsOf(spec).map((edge) => ({
    edge,
    from: indexes.get(edge.from)!,
    to: indexes.get(edge.to)!,
  }));
  const layerOf = longestWays(steps.length, pairs);
  const nodes = steps.map((_step, step): FlowNode => ({ step, layer: layerOf[step]! }));
  const all = [...nodes];
  const flow = pairs.map(({ edge, from, to }): FlowEdge => {
    const way: FlowNode[] = [];
    for (let layer = layerOf[from]! + 1; layer < layerOf[to]!; layer++) way.push({ layer });
    all.push(...way);
    return { edge, chain: [nodes[from]!, ...way, nodes[to]!] };
  });
  return { steps: nodes, edges: flow, layers: orderedLayers(all, flow) };
}

/** The layer of each step: behind all that lead to it. */
function longestWays(count: number, pairs: readonly { from: number; to: number }[]): number[] {
  const layers = Array<number>(count).fill(0);
  const waiting = layers.map((_, step) => pairs.filter(({ to }) => to === step).length);
  const ready = [...waiting.keys()].filter((step) => waiting[step] === 0);
  for (const step of ready) {
    for (const { to } of pairs.filter(({ from }) => from === step)) {
      layers[to] = Math.max(layers[to]!, layers[step]! + 1);
      if (--waiting[to]! === 0) ready.push(to);
    }
  }
  return layers;
}

/** Each node stands near those that lead to it, so that fewer arrows cross. */
function orderedLayers(nodes: readonly FlowNode[], edges: readonly FlowEdge[]): FlowNode[][] {
  const before = new Map<FlowNode, FlowNode[]>(nodes.map((node) => [node, []]));
  for (const { chain } of edges) {
    for (const [i, node] of chain.entries()) if (i > 0) before.get(node)!.push(chain[i - 1]!);
  }
  const ranks = new Map<FlowNode, number>();
  const layers = Array.from(
    { length: Math.max(...nodes.map(({ layer }) => layer)) + 1 },
    () => [] as FlowNode[],
  );
  for (const node of nodes) layers[node.layer]!.push(node);
  for (const [at, layer] of layers.entries()) {
    const placeOf = (node: FlowNode) => {
      const leading = before.get(node)!;
      return sum(leading.map((one) => ranks.get(one)!)) / Math.max(1, leading.length);
    };
    if (at > 0) {
      const places = new Map(layer.map((node) => [node, placeOf(node)]));
      layer.sort((a, b) => places.get(a)! - places.get(b)!);
    }
    for (const [rank, node] of layer.entries()) ranks.set(node, rank);
  }
  return layers;
}
