// A quiet line: this note stays private, since it is made of a private one, unless the user says otherwise.

import './privacy-line.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { keptPrivateAmong, type NoteText } from '../common/registry/kept-private.ts';
import { allowPublishing, findPrivateSource, readNotes } from './private-sources.ts';
import { onVaultChange } from './vault-changes.ts';

export interface Privacy {
  /** What the private note is called. */
  source: string;
  /** How many notes it is about. Defaults to 1. */
  n?: number;
  /** The user said that the new one may be published all the same. */
  isAllowed?: boolean;
}

/** Hidden while there is nothing to say. Its one button changes what it says: the caller shows that. */
function createPrivacyLine(onChange: () => void) {
  const dom = createElement(`
    <div class="privacy-line ui-hint" role="status" hidden>
      ${iconHtml('lock')}
      <span class="privacy-line-text"></span>
      <button type="button" class="btn-ghost btn-sm"></button>
    </div>`);
  const text = dom.querySelector('.privacy-line-text')!;
  const button = dom.querySelector('button')!;
  button.addEventListener('mousedown', (event) => event.preventDefault()); // whoever writes goes on
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    onChange();
  });
  return {
    dom,
    show(privacy: Privacy | undefined): void {
      dom.hidden = privacy === undefined;
      if (!privacy) return;
      const { source: title, n = 1, isAllowed = false } = privacy;
      const [one, many] = isAllowed
        ? ['mayBePublished', 'manyMayBePublished']
        : ['stays', 'manyStay'];
      text.textContent = translate(`keptPrivate.${n === 1 ? one : many}`, { title, n });
      button.textContent = translate(`keptPrivate.${isAllowed ? 'keep' : 'allow'}`);
    },
  };
}

/** Beside notes that are written. It follows what becomes of them, wherever that is decided. */
export function createPrivacyNotice() {
  let followed: readonly string[] = [];
  let kept: readonly string[] = [];
  let leader: string | undefined;
  let stopFollowing: (() => void) | undefined;
  const line = createPrivacyLine(async () => {
    line.show(undefined);
    await allowPublishing(...kept, ...(leader ? [leader] : []));
    await look();
  });

  /** `index` leads to them, and is let go with them. */
  function show(notes: readonly NoteText[], index?: string | null): void {
    draw(notes);
    followed = kept;
    leader = index ?? undefined;
    stopFollowing?.();
    stopFollowing =
      kept.length === 0
        ? undefined
        : onVaultChange(({ paths }) => {
            if (!line.dom.isConnected)
              stopFollowing?.(); // what it stood in is gone
            else if (followed.some((path) => paths.includes(path))) void look();
          });
  }

  function draw(notes: readonly NoteText[]): void {
    const found = keptPrivateAmong(notes);
    kept = found.map(({ path }) => path);
    line.show(found[0] && { source: found[0].source, n: found.length });
  }

  /** What was allowed may be taken back. */
  async function look(): Promise<void> {
    const before = followed;
    const notes = await readNotes(before);
    if (followed === before) draw(notes);
  }

  return { dom: line.dom, show };
}

/** Beside notes that are only offered yet. */
export function createPrivacyChoice() {
  let sources: readonly string[] = [];
  let privacy: Privacy | undefined;
  const line = createPrivacyLine(() => {
    privacy = privacy && { ...privacy, isAllowed: !privacy.isAllowed };
    line.show(privacy);
  });
  return {
    dom: line.dom,
    /** The notes whose text the model was given. What was allowed for others does not count for them. */
    async update(paths: readonly string[], n = 1): Promise<void> {
      sources = paths;
      privacy = undefined;
      line.show(undefined);
      const source = await findPrivateSource(paths);
      if (sources !== paths || source === undefined) return;
      privacy = { source, n };
      line.show(privacy);
    },
    /** For the context of the write: none once the user allowed publishing. */
    madeFrom: (): readonly string[] => (privacy?.isAllowed ? [] : sources),
  };
}
