// Walks over all words of a drawing, in the order in which people read them.

import type { TreeNode, VisualLabel, VisualSpec } from './format.ts';

export type LabelRole = 'title' | 'node' | 'name' | 'event' | 'when' | 'detail' | 'cell' | 'edge';

export interface LabelPlace {
  role: LabelRole;
  /** Where it stands in the record: `root.children[0].label`. */
  path: string;
  /** The same label in an edited drawing, wherever its element went: `node:a`. */
  key: string;
}

type Change = (label: VisualLabel, place: LabelPlace) => VisualLabel;

/** The drawing with each label replaced by what `change` makes of it. */
export function mapLabels<Spec extends VisualSpec>(spec: Spec, change: Change): Spec;
export function mapLabels(spec: VisualSpec, change: Change): VisualSpec {
  const at = (label: VisualLabel, role: LabelRole, path: string, key: string) =>
    change(label, { role, path, key });
  const title = at(spec.title, 'title', 'title', 'title');

  const mapNode = ({ id, label, children }: TreeNode, path: string): TreeNode => {
    const mapped: TreeNode = { id, label: at(label, 'node', `${path}.label`, `node:${id}`) };
    if (children) {
      mapped.children = children.map((child, i) => mapNode(child, `${path}.children[${i}]`));
    }
    return mapped;
  };

  switch (spec.type) {
    case 'mindmap':
    case 'hierarchy':
      return { ...spec, title, root: mapNode(spec.root, 'root') };
    case 'pipeline': {
      const steps = spec.steps.map((step, i) => {
        const [path, key] = [`steps[${i}]`, `step:${step.id}`];
        const label = at(step.label, 'node', `${path}.label`, key);
        if (!step.detail) return { ...step, label };
        return {
          ...step,
          label,
          detail: at(step.detail, 'detail', `${path}.detail`, `${key}.detail`),
        };
      });
      const edges = spec.edges?.map((edge, i) => {
        const key = `edge:${edge.from}>${edge.to}`;
        if (!edge.label) return edge;
        return { ...edge, label: at(edge.label, 'edge', `edges[${i}].label`, key) };
      });
      return { ...spec, title, steps, ...(edges && { edges }) };
    }
    case 'timeline': {
      const events = spec.events.map((event, i) => {
        const [path, key] = [`events[${i}]`, `event:${event.id}`];
        const when = at(event.when, 'when', `${path}.when`, `${key}.when`);
        return { ...event, when, label: at(event.label, 'event', `${path}.label`, key) };
      });
      return { ...spec, title, events };
    }
    case 'comparison': {
      const items = spec.items.map((item, i) => at(item, 'node', `items[${i}]`, `item:${i}`));
      const criteria = spec.criteria.map(({ label, values }, i) => {
        const path = `criteria[${i}]`;
        return {
          label: at(label, 'node', `${path}.label`, `criterion:${i}`),
          values: values.map((value, j) =>
            at(value, 'cell', `${path}.values[${j}]`, `cell:${i}:${j}`),
          ),
        };
      });
      return { ...spec, title, items, criteria };
    }
    case 'chart': {
      const series = spec.series.map((one, i) => {
        const path = `series[${i}]`;
        const name = one.name && at(one.name, 'name', `${path}.name`, `series:${i}`);
        const points = one.points.map((point, j) => {
          const place = `${path}.points[${j}].label`;
          return { ...point, label: at(point.label, 'node', place, `point:${i}:${j}`) };
        });
        return { ...(name && { name }), points };
      });
      return { ...spec, title, series };
    }
  }
}

/** Whether some words do not stand in the source. */
export function hasAddedLabels(spec: VisualSpec): boolean {
  let isFound = false;
  mapLabels(spec, (label) => {
    isFound ||= label.added_by_kivo === true;
    return label;
  });
  return isFound;
}
