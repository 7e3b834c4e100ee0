// What the user allows to be worked out and remembered.

import { loadSettings } from '#base/main/settings/settings.ts';

export async function isSemanticEnabled(): Promise<boolean> {
  const { semantic, privacy } = await loadSettings();
  return semantic.enabled && privacy.semanticIndexEnabled !== false;
}

export async function isHotMemoryEnabled(): Promise<boolean> {
  const { privacy } = await loadSettings();
  return (await isSemanticEnabled()) && privacy.hotMemoryEnabled !== false;
}
