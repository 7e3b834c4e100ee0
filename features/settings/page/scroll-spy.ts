// Which section one reads, while all of them scroll by in one column.

/** In pixels: with less of it in view, a section has been read. */
const LEFTOVER = 40;

/** `onReach` hears of each section that comes to the top. */
export function spyOnScroll(
  area: HTMLElement,
  sections: readonly HTMLElement[],
  onReach: (section: HTMLElement) => void,
) {
  let isOnItsWay = false; // to a section that is marked already

  const reach = () => {
    const top = area.getBoundingClientRect().top + LEFTOVER;
    onReach(sections.find((section) => section.getBoundingClientRect().bottom > top)!);
  };
  area.addEventListener('scroll', () => {
    if (!isOnItsWay) reach();
  });
  area.addEventListener('scrollend', () => {
    isOnItsWay = false;
    reach();
  });

  return {
    toTop(): void {
      isOnItsWay = false;
      area.scrollTo({ top: 0, behavior: 'instant' });
      onReach(sections[0]!);
    },
    to(section: HTMLElement): void {
      isOnItsWay = true;
      onReach(section);
      const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
      section.scrollIntoView({ block: 'start', behavior: isStill ? 'instant' : 'smooth' });
    },
  };
}
