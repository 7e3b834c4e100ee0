// What clicks, keys and typing do in the setup.

import type { Archetype } from '#vault/common/structure/systems.ts';
import type { NoteArchetype } from '#vault/page/profile.ts';
import { openSystemModal } from '../interview/method-dialog.ts';
import type { SetupQuiz } from './answers.ts';
import {
  answerQuiz,
  chooseArchetype,
  chooseNoteForm,
  chooseSystem,
  fillField,
  toggleAddition,
  toggleFolder,
} from './flow.ts';
import type { Setup } from './options.ts';
import { checkPlace, learnDefaultParent, pickParent, pickVault } from './place.ts';
import { goBack, goNext, skipOrCancel } from './way.ts';

export function listenToSetup(setup: Setup): void {
  const { dom } = setup;
  const body = dom.querySelector<HTMLElement>('[data-slot="body"]')!;
  body.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest('button');
    const { isBusy, applied } = setup.state;
    if (control && control.ariaDisabled !== 'true' && !isBusy && !applied) chosen(setup, control);
  });
  body.addEventListener('input', ({ target }) => {
    const { dataset, value } = target as HTMLInputElement;
    if (!dataset.field) return;
    setup.update(fillField(setup.state, dataset.field, value));
    if (dataset.field === 'uni-name') void checkPlace(setup);
  });
  const ways = { next: goNext, prev: goBack, skip: skipOrCancel };
  for (const [way, go] of Object.entries(ways)) {
    const button = dom.querySelector(`[data-action="${way}"]`)!;
    button.addEventListener('click', () => void go(setup));
  }
  window.addEventListener('keydown', (event) => {
    if (!setup.signal.aborted) pressed(setup, event);
  });
}

function chosen(setup: Setup, { dataset }: HTMLElement): void {
  const { state, update } = setup;
  const { action, arch, noteform, quiz, id, vault, root, add } = dataset;
  if (action) act(setup, action);
  else if (arch) update(chooseArchetype(state, arch as Archetype));
  else if (noteform) update(chooseNoteForm(state, noteform as NoteArchetype));
  else if (quiz && id) update(answerQuiz(state, quiz as keyof SetupQuiz, id));
  else if (root) update(toggleFolder(state, root));
  else if (add) update(toggleAddition(state, add));
  else if (vault === 'create') {
    update({ vaultMode: vault });
    if (!state.defaultParent) void learnDefaultParent(setup); // it may be there by now
  } else if (vault) void pickVault(setup, vault as 'existing' | 'obsidian');
}

function act(setup: Setup, action: string): void {
  const { state, update } = setup;
  switch (action) {
    case 'expert':
      chooseMethod(setup);
      break;
    case 'default-mode':
      update(fillField(state, 'apiKey', ''));
      void goNext(setup);
      break;
    case 'default-parent':
      update({ usesDefaultParent: !state.usesDefaultParent });
      void checkPlace(setup);
      break;
    case 'place':
      update({ showsPlace: true });
      break;
    case 'pick-parent':
      void pickParent(setup);
  }
}

function chooseMethod(setup: Setup): void {
  const { dom, state, signal, update } = setup;
  const { language, expertSystem } = state.answers;
  update({ isChoosing: true });
  openSystemModal(
    {
      host: dom,
      language,
      expertSystem,
      signal,
      isQuick: true,
      onClose: () => update({ isChoosing: false }),
    },
    (system) => update(chooseSystem(setup.state, system)),
  );
}

function pressed(setup: Setup, event: KeyboardEvent): void {
  const { key, defaultPrevented, isComposing, altKey, ctrlKey, metaKey, shiftKey } = event;
  if (defaultPrevented || isComposing || altKey || ctrlKey || metaKey || shiftKey) return;
  const control = event.target as HTMLElement;
  const isOurs = control === document.body || setup.dom.firstElementChild!.contains(control);
  if (!isOurs) return; // but of a question before it
  const isField = control.matches('input, select');
  if (key === 'Enter' && control.matches('input')) void goNext(setup);
  else if (key === 'ArrowRight' && !isField) void goNext(setup);
  else if (key === 'ArrowLeft' && !isField) goBack(setup);
  else return;
  event.preventDefault();
}
