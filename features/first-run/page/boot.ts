// Builds the page of the small first window: the interview, or the choice of another universe when the
// last one is lost.

import '#features/universes/page/first-window.css';
import { applyFontFamily } from '#base/page/appearance.ts';
import { offerEditMenu } from '#base/page/edit-menu.ts';
import {
  applyLanguageSetting,
  persistUiLanguageSetting,
  resolveLanguageFromNavigator,
} from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import { initUniverseStorage, readStoredString } from '#base/page/storage/index.ts';
import { installTooltips } from '#base/ui/tooltips.ts';
import { createUniversePicker } from '#features/universes/page/picker.ts';
import { followWindowTheme } from '#features/universes/page/window-theme.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { createBridgedInterview } from './bridge.ts';
import type { InterviewOptions } from './interview/options.ts';
import { ensureTermsAccepted } from './terms-gate.ts';

export async function bootOnboardingWindow(): Promise<void> {
  applyFontFamily(readStoredString('UI_FONT_FAMILY'));
  const { vaultRoot = '', uiLanguage } = await readAppInfo();
  initUniverseStorage(vaultRoot);
  const { lang, needsSettingsBackfill } = applyLanguageSetting(uiLanguage);
  if (needsSettingsBackfill) persistUiLanguageSetting(lang);
  resolveLanguageFromNavigator();
  relocalizeMarkup();
  await followWindowTheme();
  installTooltips();
  offerEditMenu();
  await ensureTermsAccepted();
  const universesDir = await readUniversesDir();

  const mode = new URLSearchParams(location.search).get('mode');
  if (mode !== 'pickUniverse') {
    const another = mode === 'newUniverse' ? await forAnotherUniverse() : {};
    createBridgedInterview({ universesDir, ...another }).open();
    document.querySelector<HTMLElement>('[data-action="next"]')?.focus(); // Enter begins
    return;
  }
  const interview = createBridgedInterview({
    universesDir,
    onCancel() {
      interview.close();
      picker.show();
    },
  });
  const picker = createUniversePicker({ onStartFromScratch: interview.open });
  await picker.open();
}

/** Language and key stay as they are; who has only seen the demo was never asked for them. */
async function forAnotherUniverse(): Promise<Pick<InterviewOptions, 'onCancel' | 'beginAt'>> {
  const beginAt = (await isDemoUniverse()) ? 'welcome' : 'context';
  return { beginAt, onCancel: () => window.close() };
}

async function readAppInfo(): Promise<{ vaultRoot?: string; uiLanguage?: string }> {
  try {
    return (await getOrvane()?.app?.info?.()) ?? {};
  } catch (error) {
    console.error('[onboarding-window] app.info() a échoué — repli sur le dernier univers:', error);
    return {};
  }
}

async function readUniversesDir(): Promise<string> {
  const asked = getOrvane()?.vault?.getUniversesDir?.();
  return (await asked?.catch(() => undefined)) ?? ''; // unknown: places are shown by their names
}
