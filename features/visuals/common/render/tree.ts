// The boxes of a tree, before they have a place.

import type { TreeNode, VisualLabel } from '../spec/format.ts';
import { type DisplayProfile, type NodeBox, nodeBox, sum } from './frame.ts';

export interface LayoutNode {
  id: string;
  label: VisualLabel;
  /** 0 for the root. */
  depth: number;
  /** Which child of the root it belongs to; 0 for the root. */
  branch: number;
  box: NodeBox;
  children: LayoutNode[];
  leaves: number;
  /** Top left corner. */
  x: number;
  y: number;
}

const MOST_NODES = 64;
const DEEPEST = 8;

export function buildLayoutTree(root: TreeNode, profile: DisplayProfile, wrap: number): LayoutNode {
  let count = 0;

  function build(
    { id, label, children = [] }: TreeNode,
    depth: number,
    branch: number,
  ): LayoutNode {
    if (depth > DEEPEST) throw new RangeError('visual tree too deep to render');
    if (++count > MOST_NODES) throw new RangeError('visual tree too large to render');
    const box =
      depth === 0
        ? nodeBox(label.text, wrap + 24, profile.large, 600, profile, 76)
        : nodeBox(
            label.text,
            wrap,
            profile.base,
            depth === 1 ? 600 : depth === 2 ? 500 : 400,
            profile,
            40,
          );
    const built = children.map((child, i) => build(child, depth + 1, depth === 0 ? i : branch));
    const leaves = built.length === 0 ? 1 : sum(built.map((child) => child.leaves));
    return { id, label, depth, branch, box, children: built, leaves, x: 0, y: 0 };
  }
  return build(root, 0, 0);
}

/** A node, then all below it. */
export function preorder(node: LayoutNode): LayoutNode[] {
  return [node, ...node.children.flatMap(preorder)];
}
