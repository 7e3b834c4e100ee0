// What follows the composition of the window: the mode shows its view, the settings reach the scene,
// newcomers are led around, and others hear what is new.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import type { OnboardingHandoff } from '#contract/channels/universe.ts';
import { applyDemoSeed, createDemoSeedStore } from '#features/universes/page/demo-seed.ts';
import { getDemoStatus, isDemoUniverse } from '#vault/page/demo-status.ts';
import { getFlashcardDeck, nextUnreadChangelogEntry, upsertGeneratedDeck } from './factories.ts';
import { applyControlSettings, applyVisualSettings, exploreStyleOf } from './scene-settings.ts';
import type { Shell } from './shell.ts';

const LAYOUT_DELAY_MS = 140;
const TOUR_DELAY_MS = 650;
const NEWS_DELAY_MS = 900;

/** The hub shows in its mode and makes room in the others. */
export function followMode(shell: Shell): void {
  let hasEnteredScene = false;
  shell.modes.onChange((mode) => {
    if (mode === 'hub') {
      showHub(shell);
      return;
    }
    shell.hub.hide();
    if (!hasEnteredScene) void applyDefaultLayout(shell);
    hasEnteredScene = true;
  });
  queueMicrotask(() => {
    if (shell.modes.getMode() === 'hub') showHub(shell);
  });
}

/** Applies the settings now and as they change. */
export function followSettings(shell: Shell): void {
  const settings = getOrvane()?.settings;
  let privacyChanges = 0;
  settings?.onChanged?.(({ settings: changed }) => {
    applyControlSettings(shell.input, changed?.controls);
    if (!changed?.privacy) return;
    privacyChanges++;
    shell.webAllowed = changed.privacy.kivoWebEnabled === true;
  });
  const applyStored = async () => {
    const before = privacyChanges;
    const stored = await settings?.read?.();
    if (!stored) return;
    applyVisualSettings(shell.input, stored.visuals);
    applyControlSettings(shell.input, stored.controls);
    // A change that arrived meanwhile is newer than what was read.
    if (before === privacyChanges) shell.webAllowed = stored.privacy?.kivoWebEnabled === true;
  };
  applyStored().catch((error) => console.error('[settings] boot apply failed', error));
}

/** Calls back once the hub can be seen: nothing of the start covers it any more. */
export function whenHubReady(callback: () => void): void {
  if (isHubReady()) {
    callback();
    return;
  }
  const observer = new MutationObserver(() => {
    if (!isHubReady()) return;
    observer.disconnect();
    callback();
  });
  observer.observe(document.body, {
    attributes: true,
    attributeFilter: ['class'],
    childList: true,
    subtree: true,
  });
}

/** Takes a new user around, once, when their universe is their own. */
export async function maybeStartFirstStepsTour({ tour }: Shell): Promise<void> {
  const isNew = () => readStoredString('TOUR_SEEN') !== '1';
  if (readStoredString('ONBOARDING_COMPLETED') !== '1' || !isNew()) return;
  if (await isDemoUniverse()) return;
  whenHubReady(() => {
    setTimeout(() => {
      if (isNew()) tour.replay('first-steps');
    }, TOUR_DELAY_MS);
  });
}

/** What the setup wizard found out goes to the main process, which opens the universe. */
export async function finishSetup(shell: Shell, profile?: OnboardingHandoff): Promise<unknown> {
  if (!profile) return undefined;
  const onboarding = getOrvane()?.onboarding;
  if (!onboarding?.finish) return maybeStartFirstStepsTour(shell);
  const answer = await onboarding.finish(profile);
  if (!answer?.ok) throw new Error('Onboarding handoff refused');
  return answer;
}

/** Shows what a new version brings, the first time it starts. */
export function announceNews(shell: Shell): void {
  if (readStoredString('ONBOARDING_COMPLETED') !== '1') return;
  whenHubReady(() => {
    setTimeout(() => {
      checkReleaseNotes(shell).catch((error) => console.warn('[changelog]', error));
    }, NEWS_DELAY_MS);
  });
}

/** Sows the demo universe and opens its ritual; false in any other universe. */
export async function startDemoUniverse({
  state,
  openRitual,
}: {
  state: Parameters<typeof createDemoSeedStore>[0];
  openRitual(): void;
}): Promise<boolean> {
  const status = await getDemoStatus();
  if (!status.isDemo) return false;
  try {
    const decks = { get: getFlashcardDeck, create: upsertGeneratedDeck };
    if (status.seed) applyDemoSeed(status.seed, createDemoSeedStore(state, decks));
  } catch (error) {
    console.warn('[demo] applyDemoSeed', error);
  }
  openRitual();
  return true;
}

async function checkReleaseNotes({ changelogBadge, changelogPopup }: Shell): Promise<void> {
  const version = (await getOrvane()?.app?.info?.())?.version;
  if (!version) return;
  const entry = nextUnreadChangelogEntry(readStoredString('LAST_SEEN_APP_VERSION'));
  writeStoredString('LAST_SEEN_APP_VERSION', version);
  if (!entry) return;
  changelogBadge.markUnread(entry.version);
  changelogPopup.open([entry]);
}

async function applyDefaultLayout({ input }: Shell): Promise<void> {
  try {
    const settings = await getOrvane()?.settings?.read?.();
    if (exploreStyleOf(settings?.behavior?.defaultMode) !== 'force') return;
    await new Promise((resolve) => setTimeout(resolve, LAYOUT_DELAY_MS));
    input.toggleForce();
  } catch (error) {
    console.warn('[mode-switcher] default-layout apply', error);
  }
}

function showHub({ hub }: Shell): void {
  hub.show().catch((error) => console.warn('[mode-switcher] automation', error));
}

let wasHubShown = false;

function isHubReady(): boolean {
  wasHubShown ||= document.body.classList.contains('tx-view-hub');
  return wasHubShown && !document.querySelector('#loader:not(.gone), #boot-overlay, #boot-error');
}
