// Embeds know a drawing by the name of its file, which therefore stays: a new name is a new title.

import { handle } from '#base/page/handles.ts';
import { isVisualNotePath } from '../common/paths/index-infra.ts';

type Retitle = (path: string, title: string) => Promise<void>;

const [setDrawingRetitler, drawingRetitler] = handle<Retitle>();

export { setDrawingRetitler };

/** What gives the drawing at `path` another title; undefined for any other note. */
export function retitlerOf(path: string): Retitle | undefined {
  return isVisualNotePath(path) && /\.md$/i.test(path)
    ? (drawingRetitler() ?? undefined)
    : undefined;
}
