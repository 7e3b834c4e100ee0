// A pipeline: steps joined by arrows, from left to right or from the top down.

import type { PipelineSpec, VisualLabel } from '../spec/format.ts';
import { el, group, path, pt, rect, svgId, textBlock } from '../svg/build.ts';
import { layoutText } from '../svg/measure.ts';
import {
  drawWords,
  markedPaint,
  marksOf,
  type Scene,
  type SceneContext,
  textFlags,
} from './frame.ts';
import { mixColor } from './palette.ts';
import type { FlowEdge, FlowNode, PipelineGraph } from './pipeline-graph.ts';

interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

type Point = readonly [x: number, y: number];

/** Room that an arrow takes where it crosses a layer. */
const CROSSING = 14;
/** Between the labels of two arrows. */
const LABEL_GAP = 6;
/** From the steps to the arrow that leads back. */
const RETURN_LANE = 22;

/**
 * Both directions share one layout, in terms of along the flow and across it; x and y are assigned
 * only when a box or point is made. Texts are measured first, then nodes are placed, and only then
 * can arrows, labels and steps be drawn.
 */
export function layoutPipeline(
  spec: PipelineSpec,
  graph: PipelineGraph,
  context: SceneContext,
  wrap: number,
  isHorizontal: boolean,
): Scene {
  const { profile, palette, specHash } = context;
  const { margin, padX, padY, base, small, radius } = profile;
  const { steps } = spec;

  // `height` is the words alone, `h` the box with its padding. The 4 between label and detail is
  // repeated in drawStep, and the two must agree.
  const stepTexts = steps.map((step) => {
    const label = layoutText(step.label.text, wrap, base, 600);
    const detail = step.detail && layoutText(step.detail.text, wrap, small, 400);
    const height = label.height + (detail ? 4 + detail.height : 0);
    const width = Math.max(label.width, detail?.width ?? 0);
    return { label, detail, height, w: Math.max(64, width + 2 * padX), h: height + 2 * padY };
  });
  // Keyed by the FlowEdge object itself, so look-ups need the very objects of `graph.edges`. Edges
  // without a label have no entry. The 12 and 6 added are padding: 6 at each side, 3 above and
  // below.
  const edgeTexts = new Map(
    graph.edges.flatMap((edge) => {
      if (!edge.edge.label) return [];
      const block = layoutText(edge.edge.label.text, 100, small, 500, 2);
      return [[edge, { block, w: block.width + 12, h: block.height + 6 }] as const];
    }),
  );

  const boxes = new Map<FlowNode, Box>();
  /** From where to where each layer lies along the flow. */
  const bands: { start: number; end: number }[] = [];
  // Fills `boxes` and `bands`, so it must run after both are declared and before boxOf, exitOf or
  // entryOf is used.
  const size = placeNodes();
  const boxOf = (node: FlowNode) => boxes.get(node)!;
  const stepBoxes = graph.steps.map(boxOf);

  /** Gives each node its box; answers the room that they take, without the margin. */
  function placeNodes(): { along: number; across: number } {
    const sizeOf = ({ step }: FlowNode) => {
      // A passing arrow needs room only across the flow; it adds nothing to the depth of its
      // layer.
      if (step === undefined) return { along: 0, across: CROSSING };
      const { w, h } = stepTexts[step]!;
      return isHorizontal ? { along: w, across: h } : { along: h, across: w };
    };
    const middles = spreadLayers((node) => sizeOf(node).across);
    // Where each layer ends across the flow. The last node decides, because spreadLayers sets each
    // node beyond the one before it.
    const lengths = graph.layers.map((layer) => {
      const last = layer.at(-1)!;
      return middles.get(last)! + sizeOf(last).across / 2;
    });
    const longest = Math.max(...lengths);
    let start = margin;
    let end = margin;
    for (const [at, layer] of graph.layers.entries()) {
      const depth = Math.max(...layer.map((node) => sizeOf(node).along));
      // Centres shorter layers against the longest: with lengths 100 and 60, the second begins 20
      // further in.
      const edge = margin + (longest - lengths[at]!) / 2;
      for (const node of layer) {
        const { along, across } = sizeOf(node);
        // A crossing is stretched over the whole depth of its layer, while a step keeps its own
        // size and is centred in that depth.
        const room = node.step === undefined ? depth : along;
        const first = start + (depth - room) / 2;
        const side = edge + middles.get(node)! - across / 2;
        boxes.set(
          node,
          isHorizontal
            ? { x: first, y: side, w: room, h: across }
            : { x: side, y: first, w: across, h: room },
        );
      }
      end = start + depth;
      bands.push({ start, end });
      // A label stands in the gap just after the layer where its arrow starts, so that gap has to
      // hold it. Left to right, a label box 50 wide makes the gap 50 + 22 = 72; one of 20 would
      // need only 42, so the minimum of 46 stays.
      const labels = [...edgeTexts].filter(([{ chain }]) => chain[0]!.layer === at);
      const rooms = labels.map(([, { w, h }]) => (isHorizontal ? w + 22 : h + 18));
      start = end + Math.max(isHorizontal ? 46 : 40, ...rooms);
    }
    // `end` is still the end of the last layer, so the gap reserved behind it is not counted.
    return { along: end - margin, across: longest };
  }

  /** The middle of each node across the flow, from where its layer begins. */
  function spreadLayers(acrossOf: (node: FlowNode) => number): Map<FlowNode, number> {
    const gap = profile.gap + (isHorizontal ? 2 : 6);
    const middles = new Map<FlowNode, number>();
    const labels = [...edgeTexts].map(([{ chain }, { w, h }]) => {
      // Only the first stretch of a long arrow matters, because its label stands there.
      const [from, to] = chain as [FlowNode, FlowNode];
      return { from, to, room: (isHorizontal ? h : w) + LABEL_GAP };
    });
    const entering = Map.groupBy(labels, ({ to }) => to);
    const leaving = Map.groupBy(labels, ({ from }) => from);

    /** A label stands halfway: two nodes lie twice as far apart as the labels between them. */
    function distanceFor(first: FlowNode, second: FlowNode): number {
      let distance = 0;
      for (const one of entering.get(first) ?? []) {
        for (const other of entering.get(second) ?? []) {
          // The sources are in an earlier layer and already have their middles. Labels lie
          // halfway, so distance between the sources also separates them and is subtracted. Two
          // labels 20 across have room 26 each: from one shared source the nodes must lie 52
          // apart, which puts the labels 26 apart and leaves 6 clear.
          const given = middles.get(other.from)! - middles.get(one.from)!;
          distance = Math.max(distance, one.room + other.room - given);
        }
      }
      // The next layer is not placed yet, so only arrows to the same node can be judged here. The
      // other pairs are handled as entering labels when that layer's turn comes.
      for (const one of leaving.get(first) ?? []) {
        const other = leaving.get(second)?.find(({ to }) => to === one.to);
        if (other) distance = Math.max(distance, one.room + other.room);
      }
      return distance;
    }

    for (const layer of graph.layers) {
      // Cancels the gap in front of the first node, so that its near side lies at 0.
      let end = -gap;
      for (const [at, node] of layer.entries()) {
        const half = acrossOf(node) / 2;
        // Looks at all earlier nodes, not just the neighbour: a node without labels may stand
        // between two that have them.
        const clear = layer
          .slice(0, at)
          .map((before) => middles.get(before)! + distanceFor(before, node));
        // The larger demand wins. With a gap of 20, a first node 30 across has its middle at 15
        // and ends at 30; a second one 20 across would have its middle at 60, but a label distance
        // of 52 moves it to 67.
        const middle = Math.max(end + gap + half, ...clear);
        middles.set(node, middle);
        end = middle + half;
      }
    }
    return middles;
  }

  /** Where the arrows of a node leave its layer: labels stand between the layers, beside no step. */
  function exitOf(node: FlowNode): Point {
    // Uses the end of the band, not of the box: a step shallower than its layer is first left in a
    // straight line, so that curves bend only between layers.
    const { x, y, w, h } = boxOf(node);
    const { end } = bands[node.layer]!;
    return isHorizontal ? [end, y + h / 2] : [x + w / 2, end];
  }

  function entryOf(node: FlowNode): Point {
    const { x, y, w, h } = boxOf(node);
    const { start } = bands[node.layer]!;
    return isHorizontal ? [start, y + h / 2] : [x + w / 2, start];
  }

  const arrow = {
    id: svgId(specHash, 'arrow'),
    color: mixColor(palette.line, palette.inkMuted, 0.55),
  };
  const back = { id: svgId(specHash, 'back'), color: palette.accent };

  // Goes straight from the step to the end of its layer, curves to the next layer, crosses that
  // one straight if the arrow only passes, and ends straight at the last step.
  function drawEdge({ chain }: FlowEdge): string {
    const [first, last] = [boxOf(chain[0]!), boxOf(chain.at(-1)!)];
    let here = isHorizontal
      ? pt(first.x + first.w, first.y + first.h / 2)
      : pt(first.x + first.w / 2, first.y + first.h);
    let d = `M${here}`;
    const goTo = (there: string, curve = '') => {
      // Skips a stretch of no length, as happens where a step fills the depth of its layer.
      if (there !== here) d += curve === '' ? `L${there}` : `C${curve} ${there}`;
      here = there;
    };
    // After the slice, index i points at the node before `node` in the full chain.
    for (const [i, node] of chain.slice(1).entries()) {
      const [[x1, y1], [x2, y2]] = [exitOf(chain[i]!), entryOf(node)];
      const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2];
      // Both control points lie halfway along the flow, so the curve leaves and arrives in its
      // direction. From 100,20 to 160,60 the controls are 130,20 and 130,60.
      const controls = isHorizontal ? `${pt(x, y1)} ${pt(x, y2)}` : `${pt(x1, y)} ${pt(x2, y)}`;
      goTo(pt(x1, y1));
      goTo(pt(x2, y2), controls);
    }
    goTo(isHorizontal ? pt(last.x, last.y + last.h / 2) : pt(last.x + last.w / 2, last.y));
    const paint = {
      fill: 'none',
      stroke: arrow.color,
      strokeWidth: 1.5,
      linecap: 'round',
    } as const;
    return path(d, paint, arrow.id);
  }

  // Call it only for edges found in `edgeTexts`; the filter on `labelled` sees to that.
  function drawEdgeLabel(flow: FlowEdge): string {
    const { edge, chain } = flow;
    const { block, w, h } = edgeTexts.get(flow)!;
    // The middle between both ends is also the middle of the symmetric curve, so the label sits
    // right on its arrow.
    const [[x1, y1], [x2, y2]] = [exitOf(chain[0]!), entryOf(chain[1]!)];
    const [left, top] = [(x1 + x2) / 2 - w / 2, (y1 + y2) / 2 - h / 2];
    const marks = marksOf(context, `${edge.from}>${edge.to}`, edge.label);
    // A transparent fill would not soften the arrow behind the words, so another colour of the
    // palette stands in.
    const fill = palette.background === 'transparent' ? palette.surfaceAlt : palette.background;
    const isMarked = marks.isHole || marks.isAdded;
    // The arrow is seen to go on below its words: labels that stand close would leave stubs of it.
    const paint = isMarked
      ? { fill, stroke: palette.inkMuted, strokeWidth: 1 }
      : { fill, fillOpacity: 0.7 };
    const box = rect(left, top, w, h, 6, markedPaint(paint, marks, palette.inkMuted));
    if (marks.isHole) return box;
    return (
      box + textBlock(block, left + w / 2, top + 3, { fill: palette.inkMuted, anchor: 'middle' })
    );
  }

  function drawStep(step: (typeof steps)[number], at: number): string {
    const { x, y, w, h } = stepBoxes[at]!;
    const { label, detail, height } = stepTexts[at]!;
    const { surface, accent, line, ink, inkMuted } = palette;
    const marks = marksOf(context, step.id, step.label);
    const paint =
      at === 0
        ? { fill: mixColor(surface, accent, 0.22), stroke: accent, strokeWidth: 1.6 }
        : { fill: surface, stroke: mixColor(line, accent, 0.35), strokeWidth: 1.2 };
    const top = y + (h - height) / 2;
    const middle = x + w / 2;
    // A hole keeps its box but loses the words. The detail has its own key and may be shown or
    // hidden independently.
    const words = marks.isHole
      ? ''
      : textBlock(label, middle, top, { fill: ink, anchor: 'middle' });
    return group(
      rect(x, y, w, h, radius, markedPaint(paint, marks, inkMuted)) +
        words +
        (detail ? drawDetail(detail, middle, top + label.height + 4, step.id, step.detail) : ''),
    );
  }

  function drawDetail(
    block: ReturnType<typeof layoutText>,
    x: number,
    top: number,
    id: string,
    detail: VisualLabel | undefined,
  ): string {
    const marks = marksOf(context, `${id}.detail`, detail);
    return drawWords(block, x, top, { fill: palette.inkMuted, anchor: 'middle' }, marks, palette);
  }

  // A single step has nothing to return from.
  const isCyclic = spec.cyclic === true && steps.length > 1;
  const lane =
    RETURN_LANE + Math.max(...stepBoxes.map(({ x, y, w, h }) => (isHorizontal ? y + h : x + w)));
  const paint = { fill: 'none', stroke: back.color, strokeWidth: 1.5, linecap: 'round' } as const;
  const returning = isCyclic
    ? path(returnPath(stepBoxes.at(-1)!, stepBoxes[0]!, lane, isHorizontal), paint, back.id)
    : '';
  const along = size.along + 2 * margin;
  // The lane is a position, with the near margin already in it, so only the far margin is added.
  // If the steps end at 80, the lane lies at 102.
  const across = isCyclic ? lane + margin : size.across + 2 * margin;
  const markers = [...(graph.edges.length > 0 ? [arrow] : []), ...(isCyclic ? [back] : [])];
  const labelled = graph.edges.filter((edge) => edgeTexts.has(edge));
  // The order of the body is the order of painting: arrows lie lowest, labels cover them, and
  // steps come last.
  return {
    ...(isHorizontal ? { width: along, height: across } : { width: across, height: along }),
    defs: markers.map(drawMarker).join(''),
    body: [
      ...graph.edges.map(drawEdge),
      returning,
      ...labelled.map(drawEdgeLabel),
      ...steps.map(drawStep),
    ].join(''),
    ...textFlags([
      ...stepTexts.flatMap(({ label, detail }) => [label, detail]),
      ...[...edgeTexts.values()].map(({ block }) => block),
    ]),
    penalty: isHorizontal ? 0 : 0.15,
  };
}

/** From the last step back to the first, around all others. */
function returnPath(last: Box, first: Box, lane: number, isHorizontal: boolean): string {
  // Drawn as if the steps went from left to right; else both directions change places.
  const at = (x: number, y: number) => (isHorizontal ? pt(x, y) : pt(y, x));
  // Where the path touches each box: its lower side when steps go from left to right, its right
  // side when they go down. In the second case x and y are swapped here and `at` swaps them back.
  const ends = [last, first].map(({ x, y, w, h }) =>
    isHorizontal ? { x: x + w / 2, y: y + h } : { x: y + h / 2, y: x + w },
  );
  const [from, to] = [ends[0]!, ends[1]!];
  const distances = [from.x - to.x, lane - from.y, lane - to.y];
  // Each stretch may have a corner at both ends, so the radius is at most half of the shortest
  // one: a stretch of 10 allows 5, not 8.
  const r = Math.max(0, Math.min(8, ...distances.map((distance) => Math.abs(distance) / 2)));
  // Turns the corners towards the first step, on whichever side of the last step it lies.
  const side = to.x < from.x ? -r : r;
  return (
    `M${at(from.x, from.y)}L${at(from.x, lane - r)}Q${at(from.x, lane)} ${at(from.x + side, lane)}` +
    `L${at(to.x - side, lane)}Q${at(to.x, lane)} ${at(to.x, lane - r)}L${at(to.x, to.y)}`
  );
}

/**
 * The tip of the triangle is at 9,5, the reference point, so it lands exactly on the end of the
 * path. `userSpaceOnUse` keeps the size at 8 whatever the width of the stroke.
 */
function drawMarker({ id, color }: { id: string; color: string }): string {
  const place = { viewBox: '0 0 10 10', refX: 9, refY: 5, markerWidth: 8, markerHeight: 8 };
  const attributes = { id, ...place, orient: 'auto', markerUnits: 'userSpaceOnUse' };
  return el('marker', attributes, path('M0 1L9 5L0 9z', { fill: color }));
}
