// The background that the user chose for the chat, the same in every universe.

import { readStoredJson, removeStoredKey, writeStoredJson } from '#base/page/storage/index.ts';
import { parseBackgroundRef, sameBackgroundRef } from './theme.ts';
import type { BackgroundRef } from './types.ts';

type Listener = (ref: BackgroundRef | null) => void;

const listeners = new Set<Listener>();

/** Null for no background. */
export function readBackgroundRef(): BackgroundRef | null {
  return parseBackgroundRef(readStoredJson('KIVO_BG', null));
}

export function setBackgroundRef(ref: BackgroundRef | null): void {
  if (sameBackgroundRef(readBackgroundRef(), ref)) return;
  if (ref) writeStoredJson('KIVO_BG', ref);
  else removeStoredKey('KIVO_BG');
  for (const listener of [...listeners]) listener(ref);
}

export function onBackgroundRefChange(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
