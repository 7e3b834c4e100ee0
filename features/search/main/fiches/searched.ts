// The cards that searches may use: none where the settings say so.

import { recordOf } from '#base/common/records.ts';
import { loadSettings, onSettingsSaved } from '#base/main/settings/settings.ts';
import { ficheStore, onFichePut } from '../fiche-channels.ts';
import type { FicheContext } from './store.ts';

export async function searchedCards(): Promise<FicheContext[]> {
  const store = ficheStore();
  if (!store || !(await isFicheSearchOn())) return [];
  await store.load();
  return store.contexts();
}

/** For as long as the application runs: each new card, and when others count than before. */
export function followSearchedCards(onCard: (card: FicheContext) => void, onAll: () => void): void {
  onFichePut(async (card) => {
    if (await isFicheSearchOn()) onCard(card);
  });
  let wasOn = isFicheSearchOn();
  onSettingsSaved(async (settings) => {
    const before = wasOn;
    wasOn = Promise.resolve(isOnIn(settings));
    if ((await before) !== isOnIn(settings)) onAll();
  });
}

async function isFicheSearchOn(): Promise<boolean> {
  return isOnIn(await loadSettings().catch(() => undefined));
}

/** On unless it is switched off; no tab of the settings shows it. */
function isOnIn(settings: unknown): boolean {
  return recordOf(recordOf(recordOf(settings).kivo).fiches).search !== false;
}
