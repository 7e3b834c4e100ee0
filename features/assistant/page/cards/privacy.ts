// Says on a card what becomes of private notes in what is proposed.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { createPrivacyChoice, createPrivacyNotice } from '#vault/page/privacy-line.ts';
import { readNotes } from '#vault/page/private-sources.ts';
import { privacyOf } from '../tools/private-words.ts';

export function createCardPrivacy(proposal: ToolProposal) {
  const { target, baseHash, madeFrom = [] } = proposal;
  const dom = createElement('<div class="kchat-approval-privacy"></div>');
  const choice = createPrivacyChoice();
  const isNewNote = target.kind === 'vault' && baseHash === null;
  if (isNewNote) {
    dom.append(choice.dom);
    void choice.update(madeFrom);
  } else void warn();

  async function warn(): Promise<void> {
    const { mayRepeat: title } = await privacyOf(proposal);
    if (title === undefined) return;
    const line = createElement(
      `<div class="kchat-edit-warn">${iconHtml('warn')}<span></span></div>`,
    );
    line.lastElementChild!.textContent = translate('keptPrivate.mayRepeat', { title });
    dom.append(line);
  }

  return {
    dom,
    /** For the context of the write. */
    madeFrom: () => (isNewNote ? choice.madeFrom() : madeFrom),
    /** The same of the note that was written; undefined when there is nothing to say. */
    async written(path: string): Promise<HTMLElement | undefined> {
      const notice = createPrivacyNotice();
      if (isNewNote) notice.show(await readNotes([path]));
      return notice.dom.hidden ? undefined : notice.dom;
    },
  };
}
