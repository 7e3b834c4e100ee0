// The notes that say by their names that they are maps of content.

import type { MapOfContent } from '#contract/channels/vault-scans.ts';
import { baseName } from '../paths/entries.ts';

export function mapsOfContent(paths: readonly string[]): MapOfContent[] {
  return paths.flatMap((path) => {
    const topic = /^moc[\s\-—]+(.+?)\.md$/is.exec(baseName(path))?.[1];
    return topic === undefined ? [] : { path, topic: topic.trim() };
  });
}
