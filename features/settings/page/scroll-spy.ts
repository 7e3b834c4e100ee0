// Which section one reads, while all of them scroll by in one column.

import { prefersStillness } from '#base/page/motion.ts';

/** In pixels: with less of it in view, a section has been read. */
const LEFTOVER = 40;

/** `onReach` hears of each section that comes to the top. */
export function spyOnScroll(
  area: HTMLElement,
  sections: readonly HTMLElement[],
  onReach: (section: HTMLElement) => void,
) {
  /** A section that is marked already, and still on its way to the top. */
  let goal: HTMLElement | undefined;

  const reach = () => {
    const top = area.getBoundingClientRect().top + LEFTOVER;
    onReach(sections.find((section) => section.getBoundingClientRect().bottom > top)!);
  };
  // Whoever scrolls by hand goes where they like, also from where nothing had to move.
  for (const type of ['wheel', 'pointerdown', 'keydown', 'touchmove']) {
    area.addEventListener(
      type,
      (event) => {
        if (!event.defaultPrevented) goal = undefined; // else the key itself led here
      },
      { passive: true },
    );
  }
  area.addEventListener('scroll', () => {
    if (!goal) reach();
  });
  area.addEventListener('scrollend', () => {
    goal?.scrollIntoView({ block: 'start', behavior: 'instant' }); // what lies above may have grown
    goal = undefined;
    reach();
  });

  return {
    toTop(): void {
      goal = undefined;
      area.scrollTo({ top: 0, behavior: 'instant' });
      onReach(sections[0]!);
    },
    to(section: HTMLElement): void {
      goal = section;
      onReach(section);
      section.scrollIntoView({
        block: 'start',
        behavior: prefersStillness() ? 'instant' : 'smooth',
      });
    },
  };
}
