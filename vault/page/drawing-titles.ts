// Embeds know a drawing by the name of its file, which therefore stays: a new name is a new title.

import { handle } from '#base/page/handles.ts';
import { basenameTitle } from '../common/header/title.ts';
import { isMd } from '../common/paths/entries.ts';
import { isVisualNotePath } from '../common/paths/index-infra.ts';

type Retitle = (path: string, title: string) => Promise<void>;

const [setDrawingRetitler, drawingRetitler] = handle<Retitle>();

export { setDrawingRetitler };

/** What gives the drawing at `path` another title; undefined for any other note. */
export function retitlerOf(path: string): Retitle | undefined {
  return isDrawing(path) ? (drawingRetitler() ?? undefined) : undefined;
}

/** What one edits to rename the note. */
export function editableName(path: string, title: string | undefined): string {
  return (isDrawing(path) && title) || basenameTitle(path);
}

export function isDrawing(path: string): boolean {
  return isVisualNotePath(path) && isMd(path);
}
