// Says on a card what becomes of private notes in what is proposed.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { createPrivacyChoice, createPrivacyLine } from '#vault/page/privacy-line.ts';
import { allowPublishing, findPrivateSource } from '#vault/page/private-sources.ts';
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
    /** The same for the note that was written; undefined when it may be published. */
    async written(path: string): Promise<HTMLElement | undefined> {
      const source = isNewNote ? await findPrivateSource(choice.madeFrom()) : undefined;
      if (source === undefined) return undefined;
      const line = createPrivacyLine(() => {
        line.dom.remove();
        void allowPublishing(path);
      });
      line.show({ source });
      return line.dom;
    },
  };
}
