import { expect, test } from 'vitest';
import { writeStoredJson } from '#base/page/storage/index.ts';
import { createAssistant } from './assistant.ts';
import { createFakeController, spoken } from './chat/testing.ts';

test('orb and keys lead to the chat, docked or over the window', () => {
  writeStoredJson('KIVO_DOCK_WIDTH', 5000); // of another screen, or a damaged value
  const { controller } = createFakeController(async () => spoken('ok'));
  const { chat } = createAssistant({ controller, closeChatHost() {}, closeCommandBar: () => {} });
  const orb = document.querySelector<HTMLElement>('#kivo-orb')!;
  const press = (key: string, shiftKey = false) =>
    document.body.dispatchEvent(
      new KeyboardEvent('keydown', {
        key,
        shiftKey,
        ctrlKey: true,
        bubbles: true,
        cancelable: true,
      }),
    );
  const shown = () => (chat.isOpen() ? chat.el.dataset.mode : null);
  const { body } = document;

  expect(body.style.getPropertyValue('--kivo-dock-narrow')).toBe('');
  orb.click();
  expect([shown(), body.classList.contains('kivo-dock-open')]).toEqual(['dock', true]);
  press('A', true);
  expect([shown(), body.classList.contains('kivo-dock-open')]).toEqual(['modal', false]);
  press('l');
  expect(shown()).toBe('dock');
  press('l');
  expect(shown()).toBeNull();
  chat.destroy();
});
