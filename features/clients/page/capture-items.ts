// What outside assistants noted for the user: each capture becomes a note only after a yes.

import { translate } from '#base/page/i18n.ts';
import type { CaptureItem, CaptureSource } from '#features/review/page/proposals/captures.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import type { createPrivacyChoices } from './privacy-choices.ts';
import type { TodoItem } from './todo-list.ts';

/** `load` takes them from their source; `onChange` hears of it. */
export function createCaptureItems(
  source: CaptureSource,
  privacy: ReturnType<typeof createPrivacyChoices>,
  onChange: () => void,
) {
  let captures: readonly CaptureItem[] = [];
  const errors = new Map<string, string>();
  const deciding = new Set<string>();
  return { load, list: () => captures.map(captureItem) };

  function captureItem(capture: CaptureItem): TodoItem {
    const { id, title, ref } = capture;
    const { client, draft } = ref.item;
    const kind = translate(`review.ia.kind.${draft.kind}`);
    /** A second click while the first is at work would write a second note. */
    const once = async (decide: () => unknown) => {
      if (deciding.has(id)) return;
      deciding.add(id);
      try {
        await decide();
      } finally {
        deciding.delete(id);
      }
      await load();
    };
    const wanted = (): CaptureItem =>
      privacy.mayBePublished(id)
        ? { ...capture, ref: { ...ref, item: { ...ref.item, madeFrom: [] } } }
        : capture;
    return {
      id,
      client,
      sentence: translate('assist.capture', { client, kind, title }),
      ...privacy.linesOf(id, ref.staysPrivateFor),
      preview: frontmatterBody(ref.note.content).replace(/^\n+/, ''),
      error: errors.get(id),
      accept: () =>
        once(async () => {
          const { failed } = await source.accept([wanted()]);
          if (failed.length > 0) errors.set(id, translate('assist.conn.failed'));
          else errors.delete(id);
        }),
      refuse: () => once(() => source.dismiss([capture])),
    };
  }

  async function load(): Promise<void> {
    try {
      captures = (await source.load()).items;
    } catch {
      return; // those shown stay
    }
    onChange();
  }
}
