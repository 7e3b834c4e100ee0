// What the disk says of the places where a universe may be. Nothing here writes.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { UNIVERSE_NAME_ERROR_KEYS } from '../answers.ts';
import { archetypeInUse, onboardingPlanInputs, type SetupAnswers } from './answers.ts';
import { analyseExistingVault } from './proposal.ts';
import type { Inspection } from './state.ts';

/** Where new universes lie; empty when nobody can tell. */
export async function findDefaultParent(): Promise<string> {
  const { getUniversesDir, getDefaultStandalonePath } = getOrvane()?.vault ?? {};
  const universes = await getUniversesDir?.().catch(() => '');
  if (universes) return universes;
  const vault = await getDefaultStandalonePath?.().catch(() => '');
  return vault?.replace(/[/\\][^/\\]*$/, '') ?? '';
}

/** The key of what speaks against a new universe at `path`, if anything does. */
export async function refusalOfPlace(path: string): Promise<string | null> {
  const candidate = await getOrvane()
    ?.vault?.universeCandidate?.({ path })
    .catch(() => null);
  return (candidate?.ok === false && UNIVERSE_NAME_ERROR_KEYS.get(candidate.code)) || null;
}

/** A folder that cannot be looked at counts as free: what stands in it is kept anyway. */
export async function holdsFiles(path: string): Promise<boolean> {
  const found = await getOrvane()
    ?.vault?.inspectPath?.(path)
    .catch(() => null);
  return found ? found.exists && !found.empty : false;
}

/** Only reads. Never rejects. */
export async function inspectExisting(path: string, answers: SetupAnswers): Promise<Inspection> {
  try {
    const scan = await getOrvane()?.vault?.inspectStructure?.(path);
    if (!scan?.exists) return { status: 'unreadable', path };
    const proposal = analyseExistingVault(scan, {
      system: archetypeInUse(answers),
      lang: answers.language,
      shape: onboardingPlanInputs(answers),
    });
    return { status: 'ready', path, proposal };
  } catch (error) {
    console.error('[onboarding-setup] inspectStructure failed', error);
    return { status: 'unreadable', path };
  }
}
