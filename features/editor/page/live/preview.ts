// Makes the editor look like the page that is read: markup shows only where the cursor is.

import { syntaxTree } from '@codemirror/language';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import { linkResolverFacet } from '../state.ts';
import { newLiveBuild } from './build.ts';
import { decorateGaps } from './gaps.ts';
import { decorateLine } from './inline.ts';
import { decorateListBodies } from './lists.ts';
import { decorateTree } from './tree.ts';
import './live.css';

class LivePreview {
  decorations: DecorationSet = Decoration.none;
  /** What the cursor steps over. */
  atomic: DecorationSet = Decoration.none;
  /** A link is resolved once for each editor: a note made since then shows in the next one. */
  readonly #resolved = new Map<string, boolean>();

  constructor(view: EditorView) {
    this.#build(view);
  }

  update({ docChanged, viewportChanged, selectionSet, startState, state, view }: ViewUpdate): void {
    const isParsed = syntaxTree(startState) !== syntaxTree(state);
    if (docChanged || viewportChanged || selectionSet || isParsed) this.#build(view);
  }

  #build({ state, visibleRanges }: EditorView): void {
    const { resolveLink } = state.facet(linkResolverFacet);
    const build = newLiveBuild(state, visibleRanges, (target) => {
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
    ({ decorations: this.decorations, atomic: this.atomic } = build.finish());
  }
}

export const livePreviewDecorations = ViewPlugin.fromClass(LivePreview, {
  decorations: (preview) => preview.decorations,
  provide: (plugin) =>
    EditorView.atomicRanges.of((view) => view.plugin(plugin)?.atomic ?? Decoration.none),
});
