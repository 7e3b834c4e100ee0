/*
 * Drives the whole setup in a real browser page, against a bridge that keeps its disk in memory.
 * Each test gets a fresh bridge, an empty localStorage and a new wizard, then clicks and types its
 * way through the steps. The results are read from three places: the folders made, the patches
 * written to the settings, and the calls of the hand-off. Texts are expected in French unless a
 * test changes the language.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { applyLanguageSetting } from '#base/page/i18n.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { readStoredJson, readStoredString, setActiveUniverseId } from '#base/page/storage/index.ts';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import type { SetupWizardOptions } from './options.ts';
import { createSetupWizard } from './wizard.ts';

/** A disk with one full folder, `/u/Plein`, and settings that remember. */
function createBridge() {
  // Both lists are handed out with the bridge, so tests can compare what reached the settings and
  // the disk, in order.
  const written: object[] = [];
  const made: string[] = [];
  const vault = {
    getUniversesDir: async () => '/u',
    inspectPath: async (path: string) => ({ exists: path === '/u/Plein', empty: false }),
    universeCandidate: async (request: object) => {
      const path = 'path' in request ? String(request.path) : '';
      const place = { parent: '/u', path, name: '' };
      // The one place that is taken. A request without a path counts as free.
      return path === '/u/Plein'
        ? { ...place, ok: false as const, code: 'exists' as const }
        : { ...place, ok: true as const };
    },
    pickStandaloneFolder: vi.fn(async () => ({ path: '/notes' }) as { path: string } | null),
    inspectStructure: async () => ({
      exists: true,
      totalNotes: 3,
      rootNotes: 0,
      truncated: false,
      folders: [{ path: 'Inbox', notes: 3 }],
    }),
    initStandaloneStructure: vi.fn(async (root: string, folders: string[]) => {
      // Only this default implementation records folders; a test that replaces it for one call
      // leaves no trace here.
      made.push(...folders);
      return { ok: true as const, root, createdFolders: folders, failed: [] as never[] };
    }),
  };
  const settings = {
    read: async () => ({}) as never,
    write: async (patch: object) => void written.push(patch) as never,
  };
  const app = { info: async () => ({ vaultRoot: '/old' }) as never };
  const bridge = { vault, settings, app } as PageBridge;
  return { bridge, vault, written, made };
}

let disk: ReturnType<typeof createBridge>;
let wizard: ReturnType<typeof createSetupWizard>;
let handOff: ReturnType<typeof vi.fn<SetupWizardOptions['onComplete']>>;

// The order matters: createSetupWizard reads the language at once and appends its window to the
// body, so both have to be ready before it.
beforeEach(() => {
  localStorage.clear();
  applyLanguageSetting('fr');
  document.body.replaceChildren();
  installOverlayFocusTracking();
  disk = createBridge();
  globalThis.orvane = disk.bridge;
  // An answer of undefined asks for no restart, so the hand-off counts as done.
  handOff = vi.fn(async () => undefined);
  wizard = createSetupWizard({ onComplete: handOff });
});
afterEach(() => {
  wizard.close();
  globalThis.orvane = undefined;
});

const find = (selector: string) => document.querySelector<HTMLButtonElement>(selector)!;
const next = () => find('[data-action="next"]');
/**
 * The name set by screenOf, which is "new-universe" and not "universe" when one more is being
 * made.
 */
const shown = () => find('.osf-section').dataset.screen;
const isOpen = () => document.querySelector('#onboarding-setup.on') !== null;

/**
 * Clicks through the screens until the wanted one shows, giving the questionnaire the two answers
 * without which it doesn't let go.
 */
async function goTo(screen: string): Promise<void> {
  while (shown() !== screen) {
    const from = shown();
    if (from === 'questionnaire') {
      find('[data-arch="order"]').click();
      find('[data-noteform="deep"]').click();
    }
    // The button can lag behind: on the universe step it stays disabled until the default parent
    // folder is known.
    await expect.poll(() => next().disabled).toBe(false);
    next().click();
    // Leaving a step may wait for a check of the place, so the next round starts only when the
    // screen has changed.
    await expect.poll(shown).not.toBe(from);
  }
}

test('it opens by itself only where no other window welcomes people', async () => {
  expect(isOpen()).toBe(false);
  await expect.poll(isOpen).toBe(true);
  wizard.close();
  // Closing stored nothing as completed, so it is the onboarding part of the bridge alone that
  // keeps the second wizard shut.
  globalThis.orvane = { ...disk.bridge, onboarding: {} };
  wizard = createSetupWizard({ onComplete: handOff });
  // A little longer than the 1500 ms after which the wizard would open.
  await new Promise((resolve) => setTimeout(resolve, 1700));
  expect(isOpen()).toBe(false);
});

test('from a welcome to a universe that opens, by keyboard; its profile waits there', async () => {
  wizard.open();
  // No click is needed, because opening puts the focus on the button that leads on.
  await userEvent.keyboard('{Enter}');
  expect(shown()).toBe('essentials');
  await userEvent.fill(find('#osf-key'), ' sk-1 ');
  await userEvent.keyboard('{ArrowRight}'); // moves the caret
  expect(shown()).toBe('essentials');
  await userEvent.selectOptions(find('#osf-lang'), 'en');
  await expect.element(page.getByRole('button', { name: 'Next →' })).toBeVisible();
  await goTo('universe');
  await userEvent.fill(find('#osf-uni-name'), '.notes'); // nobody would find it again
  await expect.element(page.getByRole('alert')).toHaveTextContent('Name your universe');
  expect(next().disabled).toBe(true);
  // The slash and the colon are dropped, which gives the path /u/abc expected below.
  await userEvent.fill(find('#osf-uni-name'), 'a/b:c');
  await goTo('proposition');
  find('[data-root="Projects"]').click();
  next().click();
  // A second click while the first is still at work; the hand-off is expected once all the same.
  next().click();
  await expect.poll(isOpen).toBe(false);
  expect(disk.made).toEqual(['Inbox', 'Topics', 'Sources']);
  expect(disk.written).toContainEqual({
    data: { vaultPath: '/u/abc' },
    general: { uiLanguage: 'en' },
    apiKeys: { deepseek: 'sk-1' },
  });
  const handoff = { intent: 'capture', vaultPath: '/u/abc', requiresRelaunch: true };
  expect(handOff.mock.calls).toEqual([[true, handoff]]);
  expect(readStoredString('ONBOARDING_COMPLETED')).toBe('1');
  // The profile is kept under the id of the new universe, so that one has to be active for reading
  // it.
  setActiveUniverseId(universeIdFromPath('/u/abc'));
  expect(readStoredJson('ONBOARDING_PROFILE', null)).toMatchObject({ structure: 'para' });
  setActiveUniverseId('');
});

test('folders that fail are named, and made by the next try; a failed hand-off makes none', async () => {
  wizard.open();
  await goTo('proposition');
  // The first folder is left out of createdFolders while failed stays empty, so the gap has to be
  // found by comparing with what was asked for.
  disk.vault.initStandaloneStructure.mockImplementationOnce(async (root, folders) => ({
    ok: true,
    root,
    createdFolders: folders.slice(1),
    failed: [],
  }));
  // Used up by the second try, as the first one stops at the missing folder and never hands off.
  handOff.mockRejectedValueOnce(new Error('refused'));
  next().click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Certains dossiers.*Inbox/);
  // The settings stay untouched as long as a folder is missing.
  expect([next().textContent, disk.written]).toEqual(['Réessayer', []]);
  next().click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('ta configuration est conservée');
  // The universe exists by now, so there is nothing left to skip.
  expect(find('[data-action="skip"]').disabled).toBe(true);
  next().click();
  await expect.poll(isOpen).toBe(false);
  // Three clicks but two calls: the last click only repeated the hand-off.
  expect(disk.vault.initStandaloneStructure).toHaveBeenCalledTimes(2);
});

test('a vault that is connected is read, and left as it is', async () => {
  wizard.open();
  await goTo('universe');
  // Null stands for a dialog that was closed without a choice, after which the mode has to be
  // "create" again.
  disk.vault.pickStandaloneFolder.mockResolvedValueOnce(null);
  find('[data-vault="obsidian"]').click(); // and the dialog is cancelled
  await expect.poll(() => find('[data-vault="create"]').ariaChecked).toBe('true');
  find('[data-vault="obsidian"]').click();
  await expect.element(page.getByText('/notes')).toBeVisible();
  await goTo('proposition');
  await expect.element(page.getByText('3 notes · 1 dossier')).toBeVisible();
  await expect.element(page.getByText('Rien à ajouter')).toBeVisible();
  next().click();
  await expect.poll(isOpen).toBe(false);
  expect(disk.made).toEqual([]);
  expect(disk.written).toMatchObject([{ data: { vaultPath: '/notes' } }]);
});

test('a method is chosen before anything else goes on, and lays out the folders', async () => {
  wizard.open();
  await goTo('questionnaire');
  find('[data-id="research"]').click();
  find('[data-id="research"]').focus();
  // The goal alone isn't enough: canAdvance wants a method or an archetype, and a note form.
  await userEvent.keyboard('{ArrowRight}'); // leads on, once there are answers
  expect(shown()).toBe('questionnaire');
  find('[data-noteform="deep"]').click();
  find('[data-action="expert"]').click();
  // While the methods are open, the screen beneath is inert and the way on is closed.
  expect([find('.osf-shell').inert, next().disabled]).toEqual([true, true]);
  // This key must not leave the step, or the method clicked next would be gone.
  await userEvent.keyboard('{ArrowLeft}');
  find('[data-system="evergreen"] button').click();
  expect(find('[data-arch="flow"]').ariaPressed).toBe('true');
  find('[data-id="research"]').focus();
  await userEvent.keyboard('{ArrowRight}');
  expect(shown()).toBe('universe');
  await goTo('proposition');
  await expect.element(page.getByText('Changer de méthode')).toBeVisible();
  expect(find('.osf-method b').textContent).toBe('Evergreen');
});

test('one more universe: a place that is taken is told, language and key stay as they are', async () => {
  wizard.openNewUniverse();
  await goTo('new-universe');
  // The name comes first here, so its field has the focus instead of the button.
  expect(document.activeElement).toBe(find('#osf-uni-name'));
  await userEvent.fill(find('#osf-uni-name'), 'Plein');
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Un dossier « Plein » existe déjà');
  await userEvent.fill(find('#osf-uni-name'), 'Libre');
  await userEvent.keyboard('{Enter}');
  await expect.poll(shown).toBe('proposition');
  next().click();
  await expect.poll(isOpen).toBe(false);
  // The whole patch is compared, so a language or a key in it would fail the test.
  expect(disk.written).toEqual([{ data: { vaultPath: '/u/Libre' } }]);
  wizard.openNewUniverse();
  await userEvent.keyboard('{Escape}');
  expect(isOpen()).toBe(false);
  wizard.open();
  await userEvent.keyboard('{Escape}');
  // Escape cancels one more universe but doesn't close the first setup.
  expect(isOpen()).toBe(true);
});
