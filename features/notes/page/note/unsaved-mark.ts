// The mark beside a note's name while its newest text is not in the file yet. A dot is enough while
// one types; once a save has failed, it says so until one succeeds.

import { translate } from '#base/page/i18n.ts';

export function createUnsavedMark(dom: HTMLElement) {
  const dot = dom.textContent;

  function calm(): void {
    dom.classList.remove('is-failed');
    dom.textContent = dot;
    dom.title = translate('notePane.dirty');
  }

  return {
    show(isDirty: boolean): void {
      dom.hidden = !isDirty;
      if (!isDirty) calm();
    },
    /** One save succeeded; newer text may wait already. */
    calm,
    fail(reason: string): void {
      if (dom.hidden) return; // not about a save
      dom.classList.add('is-failed');
      dom.textContent = translate('notePane.dirty');
      dom.title = reason;
    },
  };
}
