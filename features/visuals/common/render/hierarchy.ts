// A hierarchy: from the top down, in rows, each child below its one parent.

import type { TreeSpec } from '../spec/format.ts';
import { group, path, pt } from '../svg/build.ts';
import {
  drawNodeBox,
  marksOf,
  rowLength,
  type Scene,
  type SceneContext,
  textFlags,
} from './frame.ts';
import { mixColor } from './palette.ts';
import { buildLayoutTree, type LayoutNode, preorder } from './tree.ts';

const ROW_GAP = 34;

export function layoutHierarchy(spec: TreeSpec, context: SceneContext, wrap: number): Scene {
  const { profile, palette } = context;
  const { margin, radius } = profile;
  const gap = profile.gap + 2;
  const root = buildLayoutTree(spec.root, profile, wrap);
  const nodes = preorder(root);
  const widthOf = (node: LayoutNode): number => Math.max(node.box.w, rowOf(node.children));
  const rowOf = (row: readonly LayoutNode[]): number => rowLength(row.map(widthOf), gap);

  function place(node: LayoutNode, left: number, slot: number): void {
    const [first, last] = [node.children[0], node.children.at(-1)];
    if (!first || !last) {
      node.x = left + (slot - node.box.w) / 2;
      return;
    }
    let at = left + (slot - rowOf(node.children)) / 2;
    for (const child of node.children) {
      place(child, at, widthOf(child));
      at += widthOf(child) + gap;
    }
    node.x = (middleOf(first) + middleOf(last)) / 2 - node.box.w / 2;
  }
  place(root, margin, widthOf(root));

  /** Where each row ends. */
  const bottoms: number[] = [];
  for (const row of Object.values(Object.groupBy(nodes, ({ depth }) => depth))) {
    const top = bottoms.length === 0 ? margin : bottoms.at(-1)! + ROW_GAP;
    const height = Math.max(...row!.map(({ box }) => box.h));
    for (const node of row!) node.y = top + (height - node.box.h) / 2;
    bottoms.push(top + height);
  }

  const stroke = mixColor(palette.line, palette.inkMuted, 0.55);
  const connectors = nodes.flatMap((parent) =>
    parent.children.map((child) => {
      const d = elbow(parent, child, bottoms[parent.depth]! + ROW_GAP / 2);
      return path(d, { fill: 'none', stroke, strokeWidth: 1.5, linejoin: 'round' });
    }),
  );
  const { surface, accent, line } = palette;
  const paints = [
    { fill: mixColor(surface, accent, 0.3), stroke: accent, strokeWidth: 1.6 },
    { fill: mixColor(surface, accent, 0.13), stroke: mixColor(line, accent, 0.6) },
  ];
  const boxes = nodes.map((node) => {
    const paint = paints[node.depth] ?? { fill: surface, stroke: line };
    const marks = marksOf(context, node.id, node.label);
    return drawNodeBox(node.box, node.x, node.y, radius, paint, marks, palette);
  });
  return {
    width: widthOf(root) + 2 * margin,
    height: bottoms.at(-1)! + margin,
    body: connectors.join('') + group(boxes.join('')),
    ...textFlags(nodes.map(({ box }) => box.block)),
  };
}

/** Down, along `middle`, and down again, with round corners. */
function elbow(parent: LayoutNode, child: LayoutNode, middle: number): string {
  const [x1, y1] = [middleOf(parent), parent.y + parent.box.h];
  const [x2, y2] = [middleOf(child), child.y];
  if (Math.abs(x1 - x2) < 1) return `M${pt(x1, y1)}L${pt(x2, y2)}`;
  const r = Math.max(0, Math.min(8, Math.abs(x2 - x1) / 2, middle - y1, y2 - middle));
  const side = x2 > x1 ? r : -r;
  return (
    `M${pt(x1, y1)}L${pt(x1, middle - r)}Q${pt(x1, middle)} ${pt(x1 + side, middle)}` +
    `L${pt(x2 - side, middle)}Q${pt(x2, middle)} ${pt(x2, middle + r)}L${pt(x2, y2)}`
  );
}

function middleOf({ x, box }: LayoutNode): number {
  return x + box.w / 2;
}
