// A conversation that has not begun: a greeting, and questions to begin with.

import { isMd } from '#vault/common/paths/entries.ts';
import { isSourceIndex } from '#vault/common/similarity.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';
import './empty-state.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { isInfrastructureNote } from '#vault/common/structure/system-notes.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import type { ChatController } from '../controller/types.ts';

/**
 * Greets the user in an empty conversation and offers three questions, each a button whose words
 * go to `pick` when clicked. General questions are drawn at once, so the list is filled while the
 * source loads. When the source answers, the rows are drawn again with questions about the user's
 * own notes, provided the greeting is still on the page. Paths pass through isNote before they may
 * be named in a question.
 */
const SUGGESTION_LIMIT = 3;

/**
 * `id` marks the button in the page; `text` is both what it shows and what is handed to `pick`.
 */
export interface Suggestion {
  id: string;
  text: string;
}

export type SuggestionSource = Awaited<ReturnType<ChatController['suggestions']>>;

/**
 * Hours 5 to 11 are morning, 12 to 17 afternoon, and 18 to 4 evening, across midnight.
 */
function greetingKey(hour: number): string {
  if (hour < 5 || hour >= 18) return 'kivoChat.greeting.evening';
  return hour < 12 ? 'kivoChat.greeting.morning' : 'kivoChat.greeting.afternoon';
}

/** What is open in the user's notes comes first. */
export function emptyStateSuggestions({ recent, tensions }: SuggestionSource): Suggestion[] {
  const suggestions: Suggestion[] = [];
  const add = (id: string, key: string, values?: Record<string, string>) =>
    suggestions.push({ id, text: translate(`kivoChat.suggest.${key}`, values) });
  // At most one tension becomes a question: the first that is unresolved and has a usable note on
  // both sides. The fields are read as unknown, and a null entry as an empty object, so malformed
  // entries are passed over.
  for (const tension of tensions) {
    const { a, b, resolved } = (tension ?? {}) as { a?: unknown; b?: unknown; resolved?: unknown };
    if (resolved || !isNote(a) || !isNote(b)) continue;
    add('tension', 'tension', { a: noteOrSourceName(a), b: noteOrSourceName(b) });
    break;
  }
  // Filtering comes before picking, so an unusable path does not take one of the two places. The
  // set drops repeats and keeps the order, so the two questions name different paths.
  const [newest, next] = [...new Set(recent.filter(isNote))];
  if (newest) add('summarize', 'summarize', { title: noteOrSourceName(newest) });
  if (next) add('extend', 'extend', { title: noteOrSourceName(next) });
  // Fills up to three. A tension and one recent note leave room for static1; with nothing found,
  // static1 to static3 are used. The steps above add three at most, so the limit is not passed.
  for (let n = 1; suggestions.length < SUGGESTION_LIMIT; n += 1) add(`static-${n}`, `static${n}`);
  return suggestions;
}

/** `pick` gets the words of the chosen question. */
export function renderEmptyState(
  list: HTMLElement,
  { source, pick }: { source(): Promise<SuggestionSource>; pick(text: string): void },
): void {
  const dom = createElement(`
    <div class="kchat-empty">
      <h2 class="kchat-empty-title" data-i18n="${greetingKey(new Date().getHours())}"></h2>
      <p class="kchat-empty-hint" data-i18n="kivoChat.emptyHint"></p>
      <ul class="kchat-suggestions"></ul>
    </div>`);
  const rows = dom.querySelector('.kchat-suggestions')!;
  // One listener on the list itself, because the buttons inside are replaced when the source
  // answers.
  rows.addEventListener('click', ({ target }) => {
    const row = (target as Element).closest('.kchat-suggestion');
    if (row) pick(row.textContent ?? '');
  });
  const show = (found: SuggestionSource) => {
    // Note names end up in these texts, so they are escaped before they become markup. Reading
    // textContent on a click gives the plain words back.
    const markup = emptyStateSuggestions(found).map(
      ({ id, text }) =>
        `<li><button type="button" class="kchat-suggestion ui-row" data-suggestion="${id}">${escapeHtml(text)}</button></li>`,
    );
    rows.innerHTML = markup.join('');
  };
  show({ recent: [], tensions: [] });
  list.append(dom);
  // If the greeting was removed while the source was loading, the answer is dropped.
  void source().then(
    (found) => dom.isConnected && show(found),
    () => {}, // the questions that always hold stay
  );
}

/**
 * The string check must come first, as the others take a path. The last one refuses notes whose
 * name is blank, which would leave a gap in the question.
 */
function isNote(path: unknown): path is string {
  return (
    typeof path === 'string' &&
    isMd(path) &&
    !isKivoBlindPath(path) &&
    !isInfrastructureNote(path) &&
    !isStarterOrTemplatePath(path) &&
    !isSourceIndex(path) &&
    noteOrSourceName(path).trim() !== ''
  );
}
