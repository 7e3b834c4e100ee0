// The beginning of one note, as it is now.

import { escapeHtml } from '#base/common/escape-html.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { linksAsRead } from '#features/learning/common/resurface/excerpt.ts';
import { withoutOwnSigns } from '#vault/common/header/body.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import { createWidget } from './kit/create-widget.ts';
import { ctaButton, emptyState } from './kit/markup.ts';

const EXCERPT_LINES = 12;

export const createPinnedNote = createWidget({
  start(card, signal) {
    const stop = onVaultChange(({ paths }) => {
      const { path } = card.config();
      if (path && paths.includes(path)) card.becomeOld();
    });
    signal.addEventListener('abort', stop);
  },
  async read(card) {
    const path = card.config().path ?? '';
    const text = path ? ((await getOrvane()?.vault?.readSafe?.(path)) ?? null) : null;
    return {
      path,
      excerpt: text === null ? null : pinnedNoteExcerpt(text, noteOrSourceName(path)),
    };
  },
  draw({ path, excerpt }) {
    if (path === '') return emptyState(translate('dashgrid.w.pinned.none'));
    if (excerpt === null) return emptyState(translate('dashgrid.w.pinned.unreadable'));
    return `
      <div class="dash-w-pin">
        <b class="dash-w-lead">${escapeHtml(noteOrSourceName(path))}</b>
        <pre class="dash-w-excerpt">${escapeHtml(excerpt)}</pre>
        ${ctaButton(translate('dashgrid.w.pinned.open'), 'open')}
      </div>`;
  },
  act: (_action, { path }, { host }) => host.openNote(path),
});

/** Its first lines without their marks, and without a heading that only says its name. */
export function pinnedNoteExcerpt(text: string, name: string): string {
  const lines = linksAsRead(withoutOwnSigns(frontmatterBody(text)))
    .split(/\r?\n/)
    .map((line) => line.replace(/^[>\s]*\[![^\]]+\][-+]?/, '')) // says only how its box looks
    .map((line) =>
      line
        .replace(/^#{1,6}\s+/, '')
        .replace(/[*_`>]/g, '')
        .trimStart(),
    )
    .filter((line) => line.trim() !== '');
  const isNamed = lettersOf(lines[0] ?? '') === lettersOf(name);
  return lines.slice(Number(isNamed)).slice(0, EXCERPT_LINES).join('\n');
}

/** A file's name lacks some signs of the heading. */
function lettersOf(text: string): string {
  return foldLetters(text).replace(/[^\p{L}\p{N}]+/gu, '');
}
