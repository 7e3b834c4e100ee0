// The way from the welcome into the demo universe, without an interview.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { inUniverse, writeStoredString } from '#base/page/storage/index.ts';
import type { OpenedDemo } from '#contract/channels/universe.ts';
import type { Language } from '#contract/texts/languages.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { saveProfilePreferences } from '#vault/page/profile.ts';
import { failed, finishOnboardingHandoff, openAtNextStart, type Refused, refuse } from './build.ts';

/** Never throws. */
export async function openFirstRunDemo(
  language: Language,
): Promise<{ ok: true; root: string } | Refused> {
  const openDemo = getOrvane()?.universe?.openDemo;
  if (!openDemo) return refuse('unavailable');
  let demo: OpenedDemo;
  try {
    const context = buildWriteContext('user', 'demo-universe', ['.', '.orvane']);
    demo = await openDemo({ language }, context);
  } catch (error) {
    return failed('openDemo', error);
  }
  if (!demo.ok) return refuse(demo.code === 'universes-root' ? demo.code : 'failed');
  const { root, name } = demo;
  try {
    inUniverse(root, () => saveProfilePreferences({ outputLanguage: language }));
  } catch (error) {
    console.warn('[interview] demo profile:', error);
  }
  try {
    await openAtNextStart(root, name, language);
  } catch (error) {
    return failed('demo settings/vaultPath', error);
  }
  writeStoredString('ONBOARDING_COMPLETED', '1');
  const handoff = await finishOnboardingHandoff(root);
  return handoff.ok ? { ok: true, root } : handoff;
}
