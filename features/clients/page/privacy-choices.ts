// Which new notes of assistants may be published although they are made of private ones: the user's
// word, given before the yes.

import { translate } from '#base/page/i18n.ts';
import type { TodoItem } from './todo-list.ts';

export function createPrivacyChoices(onChange: () => void) {
  /** Ids of their items. */
  const publishable = new Set<string>();
  return {
    mayBePublished: (id: string) => publishable.has(id),
    /** `title` is that of the private note, if there is one. */
    linesOf(id: string, title: string | undefined): Pick<TodoItem, 'fate' | 'extra'> {
      if (title === undefined) return {};
      const isAllowed = publishable.has(id);
      const run = () => {
        if (!publishable.delete(id)) publishable.add(id);
        onChange();
      };
      return {
        fate: translate(`keptPrivate.${isAllowed ? 'mayBePublished' : 'stays'}`, { title }),
        extra: { label: translate(`keptPrivate.${isAllowed ? 'keep' : 'allow'}`), run },
      };
    },
  };
}
