import { expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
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

test('a web research leaves with the conversation that it belongs to', () => {
  const { controller } = createFakeController(async () => spoken('ok'));
  const { chat } = createAssistant({ controller, closeChatHost() {}, closeCommandBar: () => {} });
  chat.open();
  const at = Date.now() - 10_000;
  const plan = { type: 'plan', question: 'Et les baleines ?', lang: 'fr' } as const;
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  eventBus.emit('crawler:event', { ...plan, researchId: 'r-1', at });
  vi.advanceTimersByTime(1);
  const research = chat.el.querySelector<HTMLElement>('#crawler-panel')!;
  expect(research.hidden).toBe(false);
  chat.el.querySelector<HTMLElement>('.kchat-new')!.click();
  expect(research.hidden).toBe(true);
  chat.destroy();
});
