import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { readStoredString } from '#base/page/storage/index.ts';
import { isPageFree } from '#base/ui/overlays.ts';
import { createGuidedTour } from './tour.ts';

const isSeen = () => readStoredString('TOUR_SEEN') === '1';

beforeEach(() => {
  localStorage.clear();
  document.body.innerHTML = '';
});

function showHome(): void {
  document.body.innerHTML = `
    <button class="dash-qa" data-act="qa:newNote">Note</button>
    <button id="kivo-orb">Kivo</button>`;
}

test('Enter goes on, and presses the button that has the focus', async () => {
  showHome();
  const tour = createGuidedTour();
  onTestFinished(tour.close); // it would take the keys of the next one
  tour.open('first-steps');
  const first = page.getByRole('dialog', { name: 'Écrire une note' });
  await expect.element(first).toHaveFocus();
  await userEvent.click(document.querySelector('.ot-backdrop')!, {
    position: { x: 2, y: 2 },
    force: true, // the veil of the spotlight lies over it
  });
  await expect.element(first).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog', { name: 'Parler à Kivo' })).toHaveFocus();
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  await expect.element(page.getByRole('dialog', { name: 'Écrire une note' })).toHaveFocus();
  expect(isSeen()).toBe(false);
  await userEvent.keyboard('{Tab}{Enter}');
  expect(isSeen()).toBe(true);
});

test('nothing opens by itself over the tour', () => {
  showHome();
  const tour = createGuidedTour();
  tour.open('first-steps');
  expect(isPageFree()).toBe(false);
  tour.close();
  expect(isPageFree()).toBe(true);
});

test('a tour that found nothing to show was not seen', async () => {
  createGuidedTour().open('first-steps');
  await expect
    .poll(() => document.querySelector('#onboarding-tour.on'), { timeout: 5000 })
    .toBeNull();
  expect(isSeen()).toBe(false);
});
