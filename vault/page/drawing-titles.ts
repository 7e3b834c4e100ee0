// Embeds know a drawing by the name of its file, which therefore stays: a new name is a new title, and a copy
// gets a name of its own.

import { handle } from '#base/page/handles.ts';
import { basenameTitle } from '../common/header/title.ts';
import { isMd } from '../common/paths/entries.ts';
import { isVisualNotePath } from '../common/paths/index-infra.ts';

type Retitle = (path: string, title: string) => Promise<void>;
/** Answers where the copy lies; undefined for a note that holds no sound drawing. */
type Copy = (path: string) => Promise<string | undefined>;

const [setDrawingRetitler, drawingRetitler] = handle<Retitle>();
const [setDrawingCopier, drawingCopier] = handle<Copy>();

export { setDrawingCopier, setDrawingRetitler };

/** What gives the drawing at `path` another title; undefined for any other note. */
export function retitlerOf(path: string): Retitle | undefined {
  return isDrawing(path) ? (drawingRetitler() ?? undefined) : undefined;
}

/** Copies the note if it is a drawing; undefined for any other. */
export async function copyDrawing(path: string): Promise<string | undefined> {
  return isDrawing(path) ? drawingCopier()?.(path) : undefined;
}

/** What one edits to rename the note. */
export function editableName(path: string, title: string | undefined): string {
  return (isDrawing(path) && title) || basenameTitle(path);
}

export function isDrawing(path: string): boolean {
  return isVisualNotePath(path) && isMd(path);
}
