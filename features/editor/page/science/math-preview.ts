// Shows the formula under the cursor above its line.

import { type EditorState, StateField } from '@codemirror/state';
import { showTooltip, type Tooltip } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { mathAtCursor } from '../math-at-cursor.ts';
import { renderMathInto } from './typeset.ts';
import './science.css';

/** Longer notes get no help with formulas: it would cost more than it gives. */
export const SCI_ASSIST_MAX_DOC_LENGTH = 300_000;

interface MathPreview {
  tex: string;
  display: boolean;
  tooltip: Tooltip;
}

export const mathPreviewTooltip = StateField.define<MathPreview | null>({
  create: (state) => previewOf(state, null),
  update: (preview, { docChanged, selection, state }) =>
    docChanged || selection ? previewOf(state, preview) : preview,
  provide: (field) => showTooltip.from(field, (preview) => preview?.tooltip ?? null),
});

/** In one formula the tooltip stays the same and follows what is typed. */
function previewOf(state: EditorState, last: MathPreview | null): MathPreview | null {
  const { empty, head } = state.selection.main;
  if (!empty || state.doc.length > SCI_ASSIST_MAX_DOC_LENGTH) return null;
  const math = mathAtCursor(state.doc, head);
  if (!math || math.tex.trim() === '') return null;
  const { from, tex, display } = math;
  const tooltip = last?.tooltip.pos === from ? last.tooltip : tooltipAt(from);
  return { tex, display, tooltip };
}

function tooltipAt(pos: number): Tooltip {
  return {
    pos,
    above: true,
    arrow: false,
    create({ state }) {
      const dom = document.createElement('div');
      dom.className = 'cm-math-preview';
      dom.ariaLabel = translate('editor.sciAssist.preview');
      let shown: string | undefined;
      const show = (state: EditorState) => {
        const preview = state.field(mathPreviewTooltip);
        if (!preview || preview.tex === shown) return;
        shown = preview.tex;
        renderMathInto(dom, preview.tex, preview.display);
      };
      show(state);
      return { dom, update: ({ state }) => show(state), offset: { x: 0, y: 4 } };
    },
  };
}
