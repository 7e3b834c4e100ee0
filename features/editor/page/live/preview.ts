// Makes the editor look like the page that is read: markup shows only where the cursor is.

import { syntaxTree } from '@codemirror/language';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import { linkResolverFacet, linksOutdated } from '../state.ts';
import { type LiveBuild, newLiveBuild, type Span } from './build.ts';
import { decorateGaps } from './gaps.ts';
import { decorateLine } from './inline.ts';
import { decorateListBodies } from './lists.ts';
import { areMoved, linesToMend } from './mend.ts';
import { decorateTree } from './tree.ts';
import './live.css';

class LivePreview {
  decorations: DecorationSet = Decoration.none;
  /** What the cursor steps over. */
  atomic: DecorationSet = Decoration.none;
  #visible: readonly Span[] = [];
  /** Whether all of that had been parsed. */
  #isRead = false;
  /** A link is resolved once, until notes come or go. */
  readonly #resolved = new Map<string, boolean>();

  constructor(view: EditorView) {
    this.#visible = view.visibleRanges;
    this.#buildAll(view);
  }

  update(update: ViewUpdate): void {
    const { changes, docChanged, viewportChanged, selectionSet, startState, state, view } = update;
    const isParsed = syntaxTree(startState) !== syntaxTree(state);
    const areLinksOld = this.#forgetOldLinks(update);
    if (!docChanged && !viewportChanged && !selectionSet && !isParsed && !areLinksOld) return;
    const isRead = syntaxTree(state).length >= view.viewport.to;
    if (this.#isRead && !isRead && areMoved(this.#visible, view.visibleRanges, changes)) {
      // A busy computer parses a change a moment later. Plain until then, the text would jump.
      this.#visible = view.visibleRanges;
      this.decorations = this.decorations.map(changes);
      this.atomic = this.atomic.map(changes);
      return;
    }
    this.#isRead = isRead;
    const lines = areLinksOld ? undefined : linesToMend(update, this.#visible);
    this.#visible = view.visibleRanges;
    if (lines) this.#mend(update, lines);
    else this.#buildAll(view);
  }

  /** Whether any link leads somewhere that led nowhere, or the other way round. */
  #forgetOldLinks({ transactions, state }: ViewUpdate): boolean {
    const areOutdated = transactions.some(({ effects }) =>
      effects.some((e) => e.is(linksOutdated)),
    );
    const { resolveLink } = state.facet(linkResolverFacet);
    if (!areOutdated || this.#resolved.entries().every(([to, was]) => resolveLink(to) === was))
      return false;
    this.#resolved.clear();
    return true;
  }

  #buildAll(view: EditorView): void {
    const { shown, atomic } = this.#build(view, view.visibleRanges);
    this.decorations = Decoration.set(shown, true);
    this.atomic = Decoration.set(atomic, true);
  }

  /** The rest only moves. */
  #mend({ changes, view }: ViewUpdate, { from, to }: Span): void {
    const visible = view.visibleRanges.flatMap((range) => {
      const part = { from: Math.max(from, range.from), to: Math.min(to, range.to) };
      return part.from <= part.to ? [part] : [];
    });
    const { shown, atomic } = this.#build(view, visible);
    const old = { filterFrom: from, filterTo: to, filter: () => false, sort: true };
    this.decorations = this.decorations.map(changes).update({ ...old, add: shown });
    this.atomic = this.atomic.map(changes).update({ ...old, add: atomic });
  }

  #build({ state }: EditorView, visible: readonly Span[]): LiveBuild {
    const { resolveLink } = state.facet(linkResolverFacet);
    const build = newLiveBuild(state, visible, (target) => {
      let isResolved = this.#resolved.get(target);
      if (isResolved === undefined) {
        isResolved = resolveLink(target);
        this.#resolved.set(target, isResolved);
      }
      return isResolved;
    });
    for (const line of build.linesIn(0, state.doc.length)) decorateLine(build, line);
    decorateTree(build);
    decorateListBodies(build);
    decorateGaps(build);
    return build;
  }
}

export const livePreviewDecorations = ViewPlugin.fromClass(LivePreview, {
  decorations: (preview) => preview.decorations,
  provide: (plugin) =>
    EditorView.atomicRanges.of((view) => view.plugin(plugin)?.atomic ?? Decoration.none),
});
