// Drawings for tests: one of each kind as a reader would meet it, and sound ones at random, up to the largest
// that may be made.

import { type TreeNode, VISUAL_LIMITS, type VisualLabel, type VisualSpec } from './spec/format.ts';

type Body<Spec> = Spec extends VisualSpec
  ? Omit<Spec, 'v' | 'id' | 'lang' | 'source' | 'title'>
  : never;

export function specOf(body: Body<VisualSpec>, title = 'Cycle'): VisualSpec {
  const source = { path: 'Cycle.md', anchor: { kind: 'whole', hash: '0' } } as const;
  const head = {
    v: 1,
    id: 'v_3fa9c2e1b7d0',
    type: body.type,
    lang: 'fr',
    title: { text: title },
    source,
  };
  return { ...head, ...body } as VisualSpec;
}

export const say = (text: string): VisualLabel => ({ text });

/** From 0 to below 1, the same for the same seed. */
export function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}

const LETTERS = [...'abcdefghijklmnopqrstuvwxyzéèàçœßñ’<&">0123456789漢🜚'];

/** A sound drawing of each kind. With `fullness` 1 it is as large as drawings may be. */
export function randomSpecs(random: () => number, fullness = random()): VisualSpec[] {
  const limits = VISUAL_LIMITS;
  const count = (least: number, most: number) => least + Math.round(fullness * (most - least));
  const label = (most: number): VisualLabel => {
    let text = '';
    const length = count(1, most);
    while ([...text].length < length) {
      const isBlank = /\S$/.test(text) && random() < 0.18 && [...text].length < length - 1;
      text += isBlank ? ' ' : LETTERS[Math.floor(random() * LETTERS.length)];
    }
    return random() < 0.5 ? { text } : { text, added_by_kivo: true };
  };
  const list = <Item>(length: number, make: (i: number) => Item) =>
    Array.from({ length }, (_, i) => make(i));

  function tree({
    nodes,
    depth,
    children,
  }: {
    nodes: number;
    depth: number;
    children: number;
  }): TreeNode {
    const root: TreeNode = { id: 'n0', label: label(limits.labelChars) };
    const open = [{ node: root, level: 0 }];
    for (let made = 1; made < count(2, nodes); made++) {
      const free = open.filter(
        ({ node, level }) => level < depth && (node.children?.length ?? 0) < children,
      );
      const { node, level } = free[Math.floor(random() * free.length)]!;
      const child: TreeNode = { id: `n${made}`, label: label(limits.labelChars) };
      node.children = [...(node.children ?? []), child];
      open.push({ node: child, level: level + 1 });
    }
    return root;
  }

  const steps = list(count(2, limits.pipeline.steps), (i) => ({
    id: `s${i}`,
    label: label(limits.labelChars),
    detail: label(limits.cellChars),
  }));
  const pairs = steps.flatMap(({ id: from }, i) =>
    [1, 2].flatMap((by) => (steps[i + by] ? [{ from, to: steps[i + by]!.id }] : [])),
  );
  const edges = pairs
    .slice(0, limits.pipeline.edges)
    .map((edge) => ({ ...edge, label: label(limits.edgeLabelChars) }));
  const items = list(count(2, limits.comparison.items), () => label(limits.labelChars));
  const names = list(count(2, limits.chart.points), () => label(limits.labelChars));
  const chart = (kind: 'bar' | 'line') =>
    specOf({
      type: 'chart',
      kind,
      unit: 'km/h',
      series: list(count(1, limits.chart.series), () => ({
        name: label(limits.labelChars),
        points: names.map((name) => {
          const value = Math.round((random() - 0.3) * 1e6);
          return { label: name, value, raw: String(value) };
        }),
      })),
    });
  return [
    specOf({ type: 'mindmap', root: tree(limits.mindmap) }),
    specOf({ type: 'hierarchy', root: tree(limits.hierarchy) }),
    specOf({ type: 'pipeline', steps, edges, cyclic: true }),
    specOf({
      type: 'timeline',
      events: list(count(2, limits.timeline.events), (i) => ({
        id: `e${i}`,
        when: label(limits.whenChars),
        label: label(limits.eventLabelChars),
      })),
    }),
    specOf({
      type: 'comparison',
      items,
      criteria: list(count(1, limits.comparison.criteria), () => ({
        label: label(limits.labelChars),
        values: items.map(() => (random() < 0.1 ? say('') : label(limits.cellChars))),
      })),
    }),
    chart('bar'),
    chart('line'),
  ];
}
