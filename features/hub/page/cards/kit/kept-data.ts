// What cards read last, so that the next start begins with it.

import { recordOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';

const MOST_CHARACTERS = 6000;

export function keptCardData<Data>(id: string): { data: Data } | undefined {
  const kept = recordOf(readStoredJson<unknown>('DASHBOARD_CARDS', null));
  return Object.hasOwn(kept, id) ? { data: kept[id] as Data } : undefined;
}

export function keepCardData(id: string, data: unknown): void {
  const kept = recordOf(readStoredJson<unknown>('DASHBOARD_CARDS', null));
  const text = JSON.stringify(data) ?? '';
  if (JSON.stringify(kept[id]) === text) return;
  const { [id]: _old, ...others } = kept;
  const isSmall = text !== '' && text.length <= MOST_CHARACTERS;
  writeStoredJson('DASHBOARD_CARDS', isSmall ? { ...others, [id]: data } : others);
}
