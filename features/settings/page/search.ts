// Finds settings by what their rows say.

import { foldLetters } from '#base/common/prose/letters.ts';

const ROWS = '.set-key-panel, .set-beh-row, .set-vis-row, .set-route-row, .vh-mcp-item';

export interface SearchedTab {
  section: HTMLElement;
  badge: HTMLElement;
}

/**
 * Hides the rows without the words of `text`, and tells beside the name of each tab how many are left. A
 * tab of that name stays whole. Answers where to look first.
 */
export function searchSettings(
  tabs: readonly SearchedTab[],
  text: string,
): HTMLElement | undefined {
  const words = foldLetters(text).split(/\s+/).filter(Boolean);
  const says = (said: string) => {
    const folded = foldLetters(said);
    return words.every((word) => folded.includes(word));
  };
  const sections = { named: [] as HTMLElement[], holding: [] as HTMLElement[] };
  for (const { section, badge } of tabs) {
    const isNamed = says(section.querySelector('h3')!.textContent);
    const rows = [...section.querySelectorAll<HTMLElement>(ROWS)];
    const found = rows.filter((row) => {
      const isFound = isNamed || says(`${row.textContent} ${row.dataset.words ?? ''}`);
      row.classList.toggle('set-row-hidden', !isFound);
      return isFound;
    });
    section.classList.toggle('set-tab-area-empty', words.length > 0 && found.length === 0);
    badge.hidden = words.length === 0 || found.length === 0 || found.length === rows.length;
    badge.textContent = badge.hidden ? '' : String(found.length);
    if (found.length > 0) sections[isNamed ? 'named' : 'holding'].push(section);
  }
  return [...sections.named, ...sections.holding][0];
}

export interface FoundSetting {
  tab: string;
  label: string;
  /** Its name, its choices and what else it is looked for by. */
  words: string;
  hint?: string;
  row: HTMLElement;
}

/** The settings of a tab by their names. */
export function settingsIn(section: HTMLElement, tab: string): FoundSetting[] {
  return [...section.querySelectorAll<HTMLElement>(ROWS)].flatMap((row) => {
    const label = row.querySelector('b')?.textContent.trim();
    const parts = row.querySelectorAll('b, button, option');
    const words = [...Array.from(parts, ({ textContent }) => textContent), row.dataset.words];
    const hint = row.querySelector('p.ui-hint')?.textContent.trim();
    return label ? { tab, label, words: words.join(' '), ...(hint && { hint }), row } : [];
  });
}
