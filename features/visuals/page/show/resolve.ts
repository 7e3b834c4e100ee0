// From the name that an embed gives to the drawing, and to what became of the note it was drawn from.

import { parseWikilinkTarget, wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { baseName, noteBaseName } from '#vault/common/paths/entries.ts';
import type { VisualSpec } from '../../common/spec/format.ts';
import { canReanchor } from '../../common/text/anchors.ts';
import { type AnchorFreshness, anchorFreshness } from '../../common/text/freshness.ts';
import { parseVisualNote, sourceNameOf, visualNotePath } from '../../common/text/note-file.ts';
import type { VisualIo } from './runtime.ts';

export interface VisualRequest {
  /** As the embed has it. */
  target: string;
  /** The note with the embed; empty for none. */
  hostPath: string;
  /** What that note says now, if that may differ from the file. */
  hostText?: string | undefined;
}

export interface ResolvedVisual {
  state: 'ok';
  path: string;
  /** The drawing as its note has it. */
  json: string;
  spec: VisualSpec;
  sourcePath?: string;
  /** Null when there is no such note any more. */
  sourceText: string | null;
  freshness: AnchorFreshness;
  canReanchor: boolean;
}

export type VisualResolution =
  | ResolvedVisual
  | { state: 'not-a-visual' | 'invalid-spec' | 'unsupported-version'; path: string }
  | { state: 'ref-missing' };

/** Where the drawing of that name would lie; undefined for what is no such name. */
export function embedTargetPath(target: string): string | undefined {
  const name = parseWikilinkTarget(target);
  const isName = name !== '' && name.length <= 120 && !/^\.\.?$|[/\\\u0000-\u001f]/.test(name);
  return isName ? visualNotePath(name) : undefined;
}

/** Rejects when a note cannot be read. */
export async function resolveVisual(
  request: VisualRequest,
  io: VisualIo,
): Promise<VisualResolution> {
  const path = embedTargetPath(request.target);
  const note = path === undefined ? null : await readOnce(path, io);
  if (path === undefined || note === null) return { state: 'ref-missing' };
  const parsed = parseVisualNote(note);
  if (!parsed.ok) return { state: parsed.state, path };
  const { spec, json } = parsed;
  const { anchor } = spec.source;

  const textOf = async (source: string) =>
    source === request.hostPath && request.hostText !== undefined
      ? request.hostText
      : readOnce(source, io);
  let sourcePath = sourcePathOf(spec, sourceNameOf(note), path, request.hostPath, io);
  let sourceText = sourcePath === undefined ? null : await textOf(sourcePath);
  if (sourceText === null && request.hostPath !== '') {
    // Another program may have renamed the source: its words tell.
    const hostText = await textOf(request.hostPath);
    if (anchorFreshness(hostText, anchor) === 'fresh') {
      [sourcePath, sourceText] = [request.hostPath, hostText];
    }
  }
  return {
    state: 'ok',
    path,
    json,
    spec,
    sourceText,
    ...(sourcePath !== undefined && { sourcePath }),
    freshness: anchorFreshness(sourceText, anchor),
    canReanchor: sourceText !== null && canReanchor(sourceText, anchor),
  };
}

function sourcePathOf(
  { source: { path } }: VisualSpec,
  name: string,
  visualPath: string,
  hostPath: string,
  io: VisualIo,
): string | undefined {
  const target = parseWikilinkTarget(name);
  if (hostPath !== '' && (target === '' ? hostPath === path : names(target, hostPath))) {
    return hostPath;
  }
  const linked = target === '' ? null : io.resolveLink(target, visualPath);
  if (linked !== null) return linked;
  const isPlausible = /^(?!\.)[^\\]+\.md$/i.test(path) && !/(?:^|\/)(?:\/|\.|$)/.test(path);
  return isPlausible ? path : undefined;
}

/** Whether a link with that name may mean the note. */
function names(target: string, path: string): boolean {
  const key = wikilinkKey(target);
  const pathKey = wikilinkKey(path.replace(/\.md$/i, '').normalize('NFC'));
  if (target.includes('/')) return pathKey === key || pathKey.endsWith(`/${key}`);
  return wikilinkKey(noteBaseName(baseName(path))) === key;
}

/** Figures of one note ask for the same files at the same moment. */
const reads = new Map<string, Promise<string | null>>();

function readOnce(path: string, io: VisualIo): Promise<string | null> {
  const pending = reads.get(path);
  if (pending) return pending;
  const reading = io.readNote(path).finally(() => {
    if (reads.get(path) === reading) reads.delete(path);
  });
  reads.set(path, reading);
  return reading;
}

/** After a change: what is being read may be the text of before. */
export function forgetRead(path: string): void {
  reads.delete(path);
}
