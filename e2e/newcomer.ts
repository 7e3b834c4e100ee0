// Starts Orvane as someone who has no notes yet and takes every answer of the interview as it stands.

import { expect, onTestFinished } from 'vitest';
import { ACCEPTED_TERMS, launchOrvane } from './launch.ts';

const SCREENS = [
  ...['essentials', 'context', 'goal', 'domains', 'sources', 'archetype', 'noteform', 'topics'],
  ...['pains', 'universe', 'proposition'],
];

/** Gives the main window on the universe that was made, and where the universes lie. */
export async function arriveAsNewcomer(settings: object = {}) {
  const app = await launchOrvane({
    settings: { version: 2, general: { uiLanguage: 'fr' }, legal: ACCEPTED_TERMS, ...settings },
    onboarded: false,
    env: { ORVANE_VAULT: undefined },
  });
  onTestFinished(app.close);
  const next = app.page.locator('#onboarding-setup [data-action="next"]');
  for (const screen of SCREENS) {
    await next.press('Enter');
    await app.page.locator(`[data-screen="${screen}"]`).waitFor();
  }
  await next.press('Enter');
  await expect.poll(() => next.textContent()).toBe('Ouvrir ORVANE');
  const successor = app.successor();
  await next.press('Enter');
  const { page } = await successor;
  await expect.poll(() => page.title()).toBe('Bienvenue · Orvane');
  return { page, universes: app.folders.universes };
}
