// Notes and folders that the user hid: they stay in the vault, but neither the tree nor the graph
// shows them.

import { eventBus } from '#base/page/event-bus.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { matchesProvenanceView } from './provenance-view.ts';

/** Offered at most in the menu that shows hidden paths again. */
export const HIDDEN_MENU_LIMIT = 20;

type PathSet = ReadonlySet<string>;

let hidden: PathSet | undefined;

/** The set is replaced on each change, never edited. */
export function readHiddenPaths(): PathSet {
  if (hidden) return hidden;
  const stored = readStoredJson<unknown>('HIDDEN_PATHS', []);
  hidden = new Set(Array.isArray(stored) ? stored.map(cleanVaultPath).filter(Boolean) : []);
  return hidden;
}

/** The path itself or a folder above it is hidden. */
export function isHiddenPath(path: string): boolean {
  return isUnderAnyPath(path, readHiddenPaths());
}

function saveHiddenPaths(paths: PathSet): void {
  hidden = paths;
  writeStoredJson('HIDDEN_PATHS', [...paths]);
  eventBus.emit('paths:hidden-changed', { paths: [...paths] });
}

export function hidePath(path: string): void {
  hidePaths([path]);
}

/** All in one change. */
export function hidePaths(paths: readonly string[]): void {
  const before = readHiddenPaths();
  const after = paths.reduce(
    (set, path) => (isUnderAnyPath(path, set) ? set : withHiddenPath(set, path)),
    before,
  );
  if (after !== before) saveHiddenPaths(after);
}

/** Nothing happens to a path that is hidden only through its folder. */
export function unhidePath(path: string): void {
  const paths = readHiddenPaths();
  if (paths.has(cleanVaultPath(path))) saveHiddenPaths(withoutHiddenPath(paths, path));
}

export function clearHiddenPaths(): void {
  if (readHiddenPaths().size > 0) saveHiddenPaths(new Set());
}

export function renameHiddenPath(from: string, to: string): void {
  const before = readHiddenPaths();
  const after = renamedHiddenPaths(before, from, to);
  if (after !== before) saveHiddenPaths(after);
}

/** A note in the graph, as far as its visibility goes. */
export interface Hideable {
  visible: boolean;
  userData: { wantVisible?: boolean; [more: string]: unknown };
}

let visibilityChanged = false;

/** What the caller wants counts until it wants otherwise; hidden paths and the view come on top. */
export function setMeshVisibility(mesh: Hideable, path: string, wanted: boolean): void {
  mesh.userData.wantVisible = wanted;
  const visible = wanted && !isHiddenPath(path) && matchesProvenanceView(path);
  if (visible === mesh.visible) return;
  mesh.visible = visible;
  visibilityChanged = true;
}

/** Tells others once about all that changed since the last time. */
export function flushVisibilityChange(reason: string): void {
  if (!visibilityChanged) return;
  visibilityChanged = false;
  eventBus.emit('graph:visibility-changed', { reason });
}

export function applyHiddenPaths(meshes: ReadonlyMap<string, Hideable>): void {
  for (const [path, mesh] of meshes) {
    setMeshVisibility(mesh, path, mesh.userData.wantVisible !== false);
  }
  flushVisibilityChange('hidden');
}

/** One written form for each path; empty for what is no path. */
export function cleanVaultPath(value: unknown): string {
  if (typeof value !== 'string') return '';
  const segments = value.trim().replaceAll('\\', '/').split('/');
  return segments.filter((segment) => segment !== '' && segment !== '.').join('/');
}

function isUnderAnyPath(path: unknown, folders: PathSet): boolean {
  if (folders.size === 0) return false;
  const clean = cleanVaultPath(path);
  if (folders.has(clean)) return clean !== '';
  for (let end = clean.indexOf('/'); end !== -1; end = clean.indexOf('/', end + 1)) {
    if (folders.has(clean.slice(0, end))) return true;
  }
  return false;
}

/** Takes the place of what lies below it. */
function withHiddenPath(paths: PathSet, path: string): PathSet {
  const clean = cleanVaultPath(path);
  if (clean === '') return paths;
  return new Set([...paths].filter((other) => !other.startsWith(`${clean}/`))).add(clean);
}

function withoutHiddenPath(paths: PathSet, path: string): PathSet {
  const clean = cleanVaultPath(path);
  return new Set([...paths].filter((other) => other !== clean));
}

/** The same set when nothing in it moved. */
function renamedHiddenPaths(paths: PathSet, from: string, to: string): PathSet {
  const [old, now] = [cleanVaultPath(from), cleanVaultPath(to)];
  if (old === '' || now === '' || old === now) return paths;
  const isMoved = (path: string) => path === old || path.startsWith(`${old}/`);
  if (![...paths].some(isMoved)) return paths;
  return new Set([...paths].map((path) => (isMoved(path) ? now + path.slice(old.length) : path)));
}

/** The end of a long path tells it from others. */
export function shortPathLabel(path: string, max = 48): string {
  const clean = cleanVaultPath(path);
  if (clean.length <= max) return clean;
  const segments = clean.split('/');
  return segments.length > 2 ? `…/${segments.slice(-2).join('/')}` : `…${clean.slice(1 - max)}`;
}

/** The highest first, then by name. */
export function sortPathsByDepth(paths: Iterable<string>): string[] {
  const depth = (path: string) => path.split('/').length;
  return [...paths].sort((a, b) => depth(a) - depth(b) || a.localeCompare(b));
}
