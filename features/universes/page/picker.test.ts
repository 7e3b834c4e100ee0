import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { KnownUniverse } from '#contract/channels/universe.ts';
import { createUniversePicker } from './picker.ts';

const HOME = '/home/u/Documents/ORVANE';
const button = (name: string) => page.getByRole('button', { name });

let picker: ReturnType<typeof createUniversePicker>;
afterEach(() => {
  picker.destroy();
  globalThis.orvane = undefined;
});

async function open(recents: KnownUniverse[]) {
  const choose = vi.fn(async () => ({ ok: false as const, code: 'not-found' }));
  const createUniverse = vi.fn(async () => ({ ok: true, root: `${HOME}/Neuf`, name: 'Neuf' }));
  globalThis.orvane = {
    universe: {
      missingInfo: async () => null,
      recoveryList: async () => ({ universesDir: HOME, inParent: [], recents: [...recents] }),
      choose,
      forget: async (path) => {
        recents.splice(
          recents.findIndex(({ absPath }) => absPath === path),
          1,
        );
        return { ok: true };
      },
    },
    vault: {
      universeCandidate: async (request) => {
        const name = 'name' in request ? request.name : '';
        const place = { parent: HOME, path: `${HOME}/${name}`, name };
        return name === 'Carnets'
          ? { ...place, ok: false, code: 'exists' }
          : { ...place, ok: true };
      },
      createUniverse: createUniverse as never,
    },
  };
  picker = createUniversePicker({ onStartFromScratch() {} });
  await picker.open();
  return { choose, createUniverse };
}

test('a universe that went meanwhile can be taken off the list, and the last one gone asks for a new one', async () => {
  const carnets = { name: 'Carnets', absPath: `${HOME}/Carnets`, present: true };
  const recents = [carnets];
  const { choose } = await open(recents);
  recents[0] = { ...carnets, present: false };
  await userEvent.click(button('Carnets'));
  expect(choose).toHaveBeenCalledWith(`${HOME}/Carnets`);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ce dossier n’existe plus');
  await userEvent.click(button('Retirer de la liste'));
  await expect.element(page.getByText(/Aucun autre univers dans ~\/Documents/)).toBeVisible();
});

test('with nothing to open, a name is asked for first, and told at once when it is taken', async () => {
  const { choose, createUniverse } = await open([]);
  const field = page.getByLabelText('Nom de l’univers');
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{Escape}{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Donne un nom à ton univers.');
  await userEvent.fill(field, 'Carnets');
  await expect.element(page.getByRole('alert')).toHaveTextContent('« Carnets » existe déjà');
  await userEvent.fill(field, 'Neuf');
  await expect.element(page.getByText('~/Documents/ORVANE/Neuf')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => choose).toHaveBeenCalledWith(`${HOME}/Neuf`);
  expect(createUniverse).toHaveBeenCalledOnce();
  await expect.element(button('Créer et ouvrir')).toBeEnabled(); // it could not be opened
});
