/*
 * Runs the switcher in a real browser page against a stub of the bridge, and reads what the user
 * would see. The dialog tests open it and go on by clicks and keys; the last test calls
 * switchToUniverse directly and listens to the toasts on the event bus. Each test gets a new
 * dialog and a new stub, and both are taken away afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { eventBus } from '#base/page/event-bus.ts';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import { switchToUniverse } from './switch.ts';
import { createVaultSwitcher } from './switcher.ts';

const DIR = '/home/u/Documents/ORVANE';
const write = vi.fn();
const said = vi.fn();
let switcher: ReturnType<typeof createVaultSwitcher>;
let unsubscribe: (() => void)[];

beforeEach(() => {
  installOverlayFocusTracking();
  // The reset also takes away the rejection that an earlier row of the table may have set.
  write.mockReset().mockResolvedValue({});
  said.mockReset();
  // The event bus outlives a test, so the functions that end each subscription are kept for
  // afterEach.
  unsubscribe = (['toast:info', 'toast:error'] as const).map((topic) =>
    eventBus.on(topic, ({ message }) => said(message)),
  );
  // Holds just the calls these tests need. There is no registerVaultVisit, for one: the code asks
  // for it with ?. and goes on without it.
  globalThis.orvane = {
    app: {
      info: async () => ({ vaultRoot: `${DIR}/Mine`, vaultName: 'Mine' }),
      listSecondaryVaults: async () => [{ name: 'Travail', absPath: `${DIR}/Travail` }],
      // Starting anew never succeeds here, so a switch that was written ends with the toast about
      // the next start.
      relaunch: async () => ({ relaunched: false }),
    },
    settings: { write },
    vault: {
      getUniversesDir: async () => DIR,
      pickStandaloneFolder: async () => ({
        error: 'universes-root',
        universes: [{ name: 'Travail', absPath: `${DIR}/Travail` }],
      }),
    },
  } as never;
  switcher = createVaultSwitcher();
});

afterEach(() => {
  switcher.destroy();
  for (const end of unsubscribe) end();
  globalThis.orvane = undefined;
});

test('the folder of the universes is no universe: those in it are offered, and Escape leads back', async () => {
  switcher.open();
  await page.getByRole('button', { name: 'Ouvrir un dossier existant' }).click();
  await expect
    .element(page.getByRole('heading', { name: 'Ouvre plutôt l’un d’eux' }))
    .toBeVisible();
  // In the inner view onEscape goes back to the list and answers true; in the list it answers
  // false, and the dialog closes.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Gérer mes univers')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(switcher.isOpen()).toBe(false);
});

test('who begins anew chooses that and goes on with Enter, as the window says', async () => {
  const reopen = vi.fn(async () => {});
  Object.assign(globalThis.orvane!, { onboarding: { reopen } });
  switcher.open();
  await page.getByRole('button', { name: 'Créer un nouvel univers' }).click();
  await page.getByRole('radio', { name: /Repartir de zéro/ }).click();
  // Choosing the radio only changes the mode. Enter on the chosen one then presses the primary
  // button.
  expect(reopen).not.toHaveBeenCalled();
  await userEvent.keyboard('{Enter}');
  expect(reopen).toHaveBeenCalledWith({ mode: 'newUniverse' });
});

test('a universe without a name is asked for one, and nothing is made', async () => {
  switcher.open();
  await page.getByRole('button', { name: 'Créer un nouvel univers' }).click();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Donne un nom à ton univers.');
  expect(write).not.toHaveBeenCalled();
});

// Each row gives the path, the error that the write fails with (null: it succeeds) and the toast
// (null: silence). The first path is the active root, so nothing is written at all.
test.each([
  ['the active universe', `${DIR}/Mine`, null, 'Cet univers est déjà actif'],
  ['a refusal in the native box', '/n', 'Error: vault-root-declined', null],
  ['a folder that is no universe', '/n', 'x: universes-root', /^C’est le dossier qui contient/],
  ['a full disk', '/n', 'ENOSPC', 'Impossible de changer d’univers'],
  ['a run that cannot start anew', '/n', null, /prochain démarrage/],
])('switching to or with %s', async (_case, path, failure, message) => {
  if (failure) write.mockRejectedValue(new Error(failure));
  await switchToUniverse(path);
  if (message) expect(said).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(message));
  else expect(said).not.toHaveBeenCalled();
});
