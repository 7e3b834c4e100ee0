import { expect, test } from 'vitest';
import { createElement } from '#base/ui/markup.ts';
import { createAddMenu } from './add-menu.ts';

test('a question that was left is still there, until "Cancel"', () => {
  const dom = createElement('<div><button class="fr-add"></button></div>');
  document.body.append(dom);
  createAddMenu({
    dom,
    button: dom.querySelector('button')!,
    notes: { list: async () => [], read: async () => null, write: async () => {} },
    model: undefined,
    isOnTop: () => true,
    showDecks() {},
    reviewDeck() {},
  });
  const press = (name: string) => document.querySelector<HTMLElement>(name)!.click();
  const question = () => document.querySelector<HTMLTextAreaElement>('.qzf-question')!;
  press('.fr-add');
  question().value = 'When do roses freeze?';
  press('.tx-backdrop');
  expect(question()).toBeNull();
  press('.fr-add');
  expect(question().value).toBe('When do roses freeze?');
  press('.qzf-cancel');
  press('.fr-add');
  expect(question().value).toBe('');
});
