// A list on screen that follows a list of things: what shows a thing stays as long as the thing does.

import { arrangeChildren } from '#base/ui/arrange-children.ts';

export interface Item<Thing> {
  dom: HTMLElement;
  update?(thing: Thing): void;
}

export function createItems<Thing>(
  parent: HTMLElement,
  keyOf: (thing: Thing) => unknown,
  create: (thing: Thing) => Item<Thing>,
) {
  let items = new Map<unknown, Item<Thing>>();
  return {
    show(things: readonly Thing[]): void {
      items = new Map(
        things.map((thing) => [keyOf(thing), items.get(keyOf(thing)) ?? create(thing)]),
      );
      arrangeChildren(
        parent,
        [...items.values()].map(({ dom }) => dom),
      );
      for (const thing of things) items.get(keyOf(thing))!.update?.(thing);
    },
    find: (key: unknown) => items.get(key)?.dom,
  };
}
