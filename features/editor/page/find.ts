// Finding and replacing in the text, also where it is not drawn yet.

import {
  closeSearchPanel,
  findNext,
  findPrevious,
  getSearchQuery,
  openSearchPanel,
  replaceAll,
  replaceNext,
  SearchCursor,
  SearchQuery,
  search,
  setSearchQuery,
} from '@codemirror/search';
import { EditorState, type Extension, Prec, type Text } from '@codemirror/state';
import { type EditorView, keymap, type Panel, runScopeHandlers } from '@codemirror/view';
import { iconHtml } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import './find.css';

const scope = 'editor search-panel';

export const findAndReplace: Extension = [
  search({ top: true, literal: true, createPanel: createFindPanel }),
  // However it was asked for: typed, or selected before.
  EditorState.transactionExtender.of(({ effects }) => {
    const query = effects.findLast((effect) => effect.is(setSearchQuery))?.value;
    if (!query || query instanceof ApostropheQuery || !/['’]/.test(query.search)) return null;
    const { search, replace } = query;
    return { effects: setSearchQuery.of(new ApostropheQuery({ search, replace, literal: true })) };
  }),
  Prec.high(
    keymap.of([
      { key: 'Mod-f', run: openSearchPanel, scope },
      { key: 'F3', run: findNext, shift: findPrevious, scope, preventDefault: true },
      { key: 'Escape', run: closeSearchPanel, scope },
    ]),
  ),
];

interface Match {
  from: number;
  to: number;
}

/** The apostrophe of the keyboard finds the curved one of written texts, and the other way round. */
class ApostropheQuery extends SearchQuery {
  override getCursor(place: EditorState | Text, from = 0, to?: number): SearchCursor {
    const doc = place instanceof EditorState ? place.doc : place;
    const fold = (sign: string) => (sign === '’' ? "'" : sign.toLowerCase());
    return new SearchCursor(doc, this.search.replaceAll('’', "'"), from, to, fold);
  }

  /** Here the library's commands and marks get their matches; its types do not tell. */
  create() {
    const { replace, search } = this;
    const matches = (state: EditorState, from?: number, to?: number): Match[] => [
      ...this.getCursor(state, from, to),
    ];
    const unlessChosen = (match: Match | undefined, from: number, to: number) =>
      match && (match.from !== from || match.to !== to) ? match : null;
    return {
      spec: this,
      getReplacement: () => replace,
      matchAll: (state: EditorState) => matches(state),
      nextMatch: (state: EditorState, from: number, to: number) =>
        unlessChosen(matches(state, to)[0] ?? matches(state)[0], from, to),
      prevMatch: (state: EditorState, from: number, to: number) =>
        unlessChosen(matches(state, 0, from).at(-1) ?? matches(state).at(-1), from, to),
      highlight(state: EditorState, from: number, to: number, mark: (...match: number[]) => void) {
        const end = Math.min(state.doc.length, to + search.length);
        const seen = matches(state, Math.max(0, from - search.length), end);
        for (const match of seen) mark(match.from, match.to);
      },
    };
  }
}

const ACTIONS = {
  previous: findPrevious,
  next: findNext,
  replace: replaceNext,
  replaceAll,
  close: closeSearchPanel,
} as const;

type Action = keyof typeof ACTIONS;

function createFindPanel(view: EditorView): Panel {
  const iconButton = (action: Action, icon: 'arrowUp' | 'close', label: string) =>
    `<button type="button" class="btn-icon btn-sm cm-find-${action}" data-find="${action}" data-i18n-title="${label}" data-i18n-aria-label="${label}">${iconHtml(icon)}</button>`;
  const textButton = (action: Action) =>
    `<button type="button" class="btn-ghost btn-sm" data-find="${action}" data-i18n="editor.find.${action}"></button>`;
  const field = (name: string, attribute = '') =>
    `<input class="ctl-field ctl-sm" name="${name}" ${attribute} spellcheck="false" autocomplete="off" data-i18n-placeholder="editor.find.${name}" data-i18n-aria-label="editor.find.${name}">`;
  const dom = createElement(`
    <div class="cm-find" role="search">
      <div class="cm-find-part">
        ${field('wanted', 'main-field="true"')}
        ${iconButton('previous', 'arrowUp', 'editor.find.previous')}
        ${iconButton('next', 'arrowUp', 'editor.find.next')}
        ${iconButton('close', 'close', 'common.closeEsc')}
      </div>
      <div class="cm-find-part">
        ${field('replacement')}
        ${textButton('replace')}
        ${textButton('replaceAll')}
      </div>
    </div>`);
  const wanted = dom.querySelector<HTMLInputElement>('[name="wanted"]')!;
  const replacement = dom.querySelector<HTMLInputElement>('[name="replacement"]')!;

  const show = (): void => {
    const query = getSearchQuery(view.state);
    if (wanted.value !== query.search) wanted.value = query.search;
    if (replacement.value !== query.replace) replacement.value = query.replace;
    const isMissing = query.valid && query.getCursor(view.state).next().done === true;
    wanted.ariaInvalid = String(isMissing);
  };
  dom.addEventListener('input', () => {
    const query = { search: wanted.value, replace: replacement.value, literal: true };
    view.dispatch({ effects: setSearchQuery.of(new SearchQuery(query)) });
  });
  dom.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-find]');
    if (button) ACTIONS[button.dataset.find as Action](view);
  });
  dom.addEventListener('keydown', (event) => {
    const isField = event.target === wanted || event.target === replacement;
    if (runScopeHandlers(view, event, 'search-panel')) {
      event.preventDefault();
    } else if (event.key === 'Enter' && isField && !event.isComposing) {
      event.preventDefault();
      if (event.target === replacement) replaceNext(view);
      else (event.shiftKey ? findPrevious : findNext)(view);
    }
  });

  show();
  return {
    dom,
    top: true,
    mount: () => wanted.select(),
    update({ docChanged, transactions }) {
      const isNew = transactions.some(({ effects }) =>
        effects.some((one) => one.is(setSearchQuery)),
      );
      if (docChanged || isNew) show();
    },
  };
}
