// The parts of the site's bar carry their names.

export function part<Kind extends HTMLElement = HTMLElement>(root: Element, name: string): Kind {
  const found = root.querySelector<Kind>(`[data-zrw="${name}"]`);
  if (!found) throw new Error(`Élément du shell absent : ${name}`);
  return found;
}
