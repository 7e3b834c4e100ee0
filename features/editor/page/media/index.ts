// Images and videos in the editor: shown in place, pasted, dropped.

import type { Extension } from '@codemirror/state';
import { type NotePath, notePathFacet } from '../state.ts';
import { heldPlaces, mediaPasteDrop } from './import.ts';
import { mediaWidgets } from './widgets.ts';
import './media.css';

export { openMediaPicker } from './import.ts';

export const mediaExtensions = (notePath: NotePath): Extension => [
  notePathFacet.of(notePath),
  heldPlaces,
  mediaWidgets,
  mediaPasteDrop,
];
