// Images and videos in notes. None are drawn or taken in yet.

import type { Extension } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { type NotePath, notePathFacet } from '../state.ts';

export const mediaExtensions = (notePath: NotePath): Extension => notePathFacet.of(notePath);

/** False when there is nothing to pick files for. */
export const openMediaPicker = (
  _view: EditorView,
  _kind: 'image' | 'video' | 'media' = 'media',
  _options: { quiet?: boolean } = {},
): boolean => false;
