// How the editor itself looks: caret, selection, lists of proposals, and Markdown in source mode.

import { HighlightStyle } from '@codemirror/language';
import { EditorView } from '@codemirror/view';
import { tags } from '@lezer/highlight';
import './widgets.css';

/** The colours of source mode. They follow the page's theme. */
const EDITOR_PALETTE = {
  background: 'transparent',
  text: 'var(--txt-1)',
  textMute: 'var(--txt-3)',
  markerDim: 'var(--txt-3)',
  caret: 'var(--tx-accent)',
  accent: 'var(--tx-accent)',
  selection: 'color-mix(in srgb, var(--tx-accent) 26%, transparent)',
  activeLn: 'var(--fill-hover)',
  heading: 'var(--txt-1)',
  violet: 'var(--code-keyword)',
  blue: 'var(--code-name)',
  mono: 'var(--code-name)',
  quote: 'var(--txt-2)',
  danger: 'var(--danger)',
} as const;

const { caret, selection } = EDITOR_PALETTE;

const textMarks = {
  '&.cm-focused': { outline: 'none' },
  '.cm-cursor, .cm-dropCursor': { borderLeft: `2px solid ${caret}`, marginLeft: '-1px' },
  '.cm-selectionBackground, &.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground':
    { background: selection },
  '.cm-gutters': { display: 'none' },
  // A blank hangs over the end of a line, as while one reads: else a click there leads to another word.
  '.cm-lineWrapping': { whiteSpace: 'pre-wrap' },
  '.cm-placeholder': { color: EDITOR_PALETTE.textMute },
};

/** One writes in the type of the page around the editor. */
export const liveTheme = EditorView.theme({
  ...textMarks,
  '&': { background: 'transparent', fontSize: 'inherit' },
  '.cm-scroller': { overflow: 'visible', fontFamily: 'inherit', lineHeight: 'inherit' },
  '.cm-content': { padding: '0', caretColor: caret },
  '.cm-line': { padding: '0' },
});

export const sourceTheme = EditorView.theme({
  ...textMarks,
  '&': {
    height: '100%',
    background: EDITOR_PALETTE.background,
    color: EDITOR_PALETTE.text,
    fontSize: '17px',
  },
  '.cm-scroller': { fontFamily: 'var(--font-body)', lineHeight: '1.76' },
  '.cm-content': { maxWidth: 'var(--zr-measure)', caretColor: caret },
  '.cm-activeLine': { background: EDITOR_PALETTE.activeLn },
  '.cm-wikilink': { borderBottom: '1px solid', color: EDITOR_PALETTE.blue },
  '.cm-wikilink-broken': { borderBottomStyle: 'dashed', color: EDITOR_PALETTE.danger },
  '.cm-md-task': { cursor: 'default' },
});

/** Menus of proposals, in both modes. */
export const completionTheme = EditorView.theme({
  '.cm-tooltip': {
    border: '0',
    borderRadius: 'var(--radius-3)',
    background: 'var(--slash-bg)',
    boxShadow: 'var(--slash-shadow)',
    color: 'var(--slash-text)',
  },
  '.cm-tooltip.cm-tooltip-autocomplete > ul': {
    minWidth: '300px',
    maxHeight: '21em',
    padding: '5px',
    font: '14px / 1.45 var(--font-body)',
    '& > li, & > completion-section': { margin: '0', padding: '0 var(--space-2)' },
    '& > li': {
      display: 'flex',
      alignItems: 'center',
      gap: '10px',
      minHeight: 'var(--row-h)',
      borderRadius: 'var(--radius-1)',
      cursor: 'default',
    },
    '& > li:hover': { background: 'var(--fill-hover)' },
    '& > li[aria-selected]': { background: 'var(--slash-sel)', color: 'inherit' },
    '& > completion-section': {
      display: 'block',
      paddingBlock: '5px',
      borderBottom: '0',
      opacity: '1',
      color: 'var(--slash-mute)',
      fontSize: 'var(--fs-small)',
      fontWeight: 'var(--fw-title)',
    },
    '& > li + completion-section': {
      marginTop: '5px',
      borderTop: '1px solid var(--slash-divider)',
    },
  },
  '.cm-completionLabel': { flex: '1', overflow: 'hidden', textOverflow: 'ellipsis' },
  '.cm-completionMatchedText': { color: 'var(--accent-ink)', textDecoration: 'none' },
  '.cm-completionDetail': {
    margin: '0',
    color: 'var(--slash-mute)',
    font: 'var(--fs-caption) var(--font-mono)',
  },
  '.cm-slash-icon': {
    minWidth: '24px',
    color: 'var(--slash-icon)',
    fontFamily: 'var(--font-mono)',
    textAlign: 'center',
  },
  '.cm-slash-icon-strike': { textDecoration: 'line-through' },
});

/** Read once, when an editor is made. */
export function prefersDarkEditor(): boolean {
  return typeof document === 'undefined' || document.body.dataset.theme !== 'light';
}

/** The rest of the live look belongs to the live preview's own classes. */
export const liveHighlightStyle = HighlightStyle.define([
  {
    tag: [tags.processingInstruction, tags.meta, tags.contentSeparator, tags.comment],
    class: 'cm-lp-syntax',
  },
]);

const heading = { color: EDITOR_PALETTE.heading, fontWeight: '700' };

export const sourceHighlightStyle = HighlightStyle.define([
  { tag: tags.heading1, ...heading, fontWeight: '800', fontSize: '1.5em' },
  { tag: tags.heading2, ...heading, fontSize: '1.28em' },
  { tag: tags.heading3, ...heading, fontSize: '1.12em' },
  { tag: [tags.heading4, tags.heading5, tags.heading6], ...heading },
  { tag: tags.strong, color: EDITOR_PALETTE.text, fontWeight: '700' },
  { tag: tags.emphasis, color: EDITOR_PALETTE.violet, fontStyle: 'italic' },
  { tag: tags.strikethrough, color: EDITOR_PALETTE.textMute, textDecoration: 'line-through' },
  { tag: [tags.link, tags.url], color: EDITOR_PALETTE.accent, textDecoration: 'underline' },
  { tag: tags.monospace, color: EDITOR_PALETTE.mono, fontFamily: 'var(--font-mono)' },
  { tag: tags.quote, color: EDITOR_PALETTE.quote, fontStyle: 'italic' },
  { tag: tags.list, color: EDITOR_PALETTE.violet },
  {
    tag: [tags.contentSeparator, tags.processingInstruction, tags.meta],
    color: EDITOR_PALETTE.markerDim,
  },
]);
