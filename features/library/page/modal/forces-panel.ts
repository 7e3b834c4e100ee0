// The sliders that pull the graph apart and together.

import { iconHtml } from '#base/common/icons.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  clampLibraryForces,
  LIBRARY_FORCE_SLIDERS,
  type LibraryForces,
} from '../../common/forces.ts';

export function readLibraryForces(): LibraryForces {
  return clampLibraryForces(readStoredJson<unknown>('BIBLIO_FORCES', null));
}

export function createForcesPanel(onChange: (forces: LibraryForces) => void): HTMLElement {
  const dom = createElement(`
    <section class="biblio-forces ctl-menu" data-slot="forces" hidden>
      <h3 class="ui-label" data-i18n="library.forces.title"></h3>
      ${LIBRARY_FORCE_SLIDERS.map(
        ({ key, min, max, step }) => `
        <label><span data-i18n="library.forces.range.${key}"></span>
          <input type="range" data-force="${key}" min="${min}" max="${max}" step="${step}" /></label>`,
      ).join('')}
      <button type="button" class="btn-ghost btn-sm" data-act="forces-reset">${iconHtml('reset')}<span data-i18n="library.forces.reset"></span></button>
    </section>`);
  let forces = readLibraryForces();

  function show(): void {
    for (const slider of dom.querySelectorAll('input')) {
      slider.value = String(forces[slider.dataset.force as keyof LibraryForces]);
    }
  }

  function change(next: LibraryForces): void {
    forces = next;
    writeStoredJson('BIBLIO_FORCES', forces);
    onChange(forces);
  }

  dom.addEventListener('input', ({ target }) => {
    const { dataset, valueAsNumber } = target as HTMLInputElement;
    if (Number.isFinite(valueAsNumber)) change({ ...forces, [dataset.force!]: valueAsNumber });
  });
  dom.querySelector('button')!.addEventListener('click', () => {
    change(clampLibraryForces(null));
    show();
  });
  show();
  return dom;
}
