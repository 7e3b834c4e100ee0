// The conversations that were continued last.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { createWidget } from './kit/create-widget.ts';
import { relativeDayLabel } from './kit/formats.ts';
import { actionList, ctaButton, emptyState, unavailableState } from './kit/markup.ts';

const ROWS = 5;

export const createChatsCard = createWidget({
  async read() {
    const list = getOrvane()?.kivoChats?.list;
    if (!list) return { chats: null };
    const answer = await list();
    const chats = answer.ok ? answer.chats : [];
    return { chats: chats.toSorted((a, b) => b.updatedAt - a.updatedAt).slice(0, ROWS) };
  },
  draw({ chats }, { host: { openChat } }) {
    if (!chats) return unavailableState();
    if (chats.length === 0) {
      const start = ctaButton(translate('dashgrid.w.chats.new'), 'new', openChat);
      return emptyState(translate('dashgrid.w.chats.none'), start);
    }
    const rows = chats.map(({ filename, title, updatedAt }) => {
      const meta = relativeDayLabel(updatedAt);
      return { act: `chat:${filename}`, title: title || withoutMd(filename), meta };
    });
    return actionList(rows);
  },
  act(action, _data, { host }) {
    host.openChat?.(action === 'new' ? undefined : action.slice('chat:'.length));
  },
});
