// The only way out of a page: a script that page scripts cannot reach, between them and the shell.

import type { installMenu } from './menu.ts';
import type { FromPage } from './messages.ts';

/** What the shell calls in the relay's world, under the name `relay`. */
export interface Relay {
  receive(text: string): void;
  /** Hands the file that the shell put into `input` to the page, with the message it belongs to. */
  deliver(input: HTMLInputElement, text: string): void;
  fileInput(): HTMLInputElement;
  /** A large value that the page left here to be fetched. */
  take(id: number): Blob | undefined;
  showMenu: ReturnType<typeof installMenu>;
  /** The next right-click gets the browser's menu. Answers where the last one was. */
  letBrowserMenu(): { x: number; y: number };
}

interface TextClick {
  isField: boolean;
  x: number;
  y: number;
}

/** Runs from its source text in every frame, before any other script. */
export function installRelay(send: (text: string) => void, menu: typeof installMenu): void {
  if (window !== window.top) return;
  const kept = new Map<number, Blob>();
  const tell = (message: FromPage) => send(JSON.stringify(message));
  let page: MessagePort | undefined;

  // The page's end calls once, before any page script; both then hold the same port and use it as
  // a private place for events, which are delivered at once.
  addEventListener('shell-hello', greet, { capture: true, once: true });
  function greet(event: Event): void {
    event.stopImmediatePropagation();
    page = (event as MessageEvent).ports[0];
    page?.addEventListener('send', (event) => send((event as CustomEvent<string>).detail));
    page?.addEventListener('keep', (event) => {
      const { id, blob } = (event as MessageEvent<{ id: number; blob: Blob }>).data;
      kept.set(id, blob);
    });
    page?.addEventListener('link', (event) => {
      // Only a person opens other programs.
      const url = (event as CustomEvent<string>).detail;
      if (navigator.userActivation.isActive) tell({ kind: 'link', url });
    });
  }

  // Holds the window until the shell has decided; see how windows close.
  addEventListener('beforeunload', (event) => event.preventDefault());

  let last = '';
  for (const name of ['focus', 'blur', 'resize', 'visibilitychange']) {
    addEventListener(name, tellWindow, true);
  }
  setInterval(() => document.hasFocus() && tellWindow(), 5000); // no event tells of a move
  function tellWindow(): void {
    const message: FromPage = {
      kind: 'window',
      focused: document.hasFocus(),
      hidden: document.hidden,
      place: [screenX, screenY, outerWidth, outerHeight].join(),
    };
    if (last === (last = JSON.stringify(message))) return;
    tell(message);
  }

  addEventListener('keydown', (event) => {
    if (event.key === 'F10' && !event.shiftKey && event.isTrusted) tell({ kind: 'menu' });
  });

  let clicked = { x: 0, y: 0 };
  addEventListener('shell-text-menu', (event) => {
    if (!navigator.userActivation.isActive) return;
    const { isField, x, y } = (event as CustomEvent<TextClick>).detail;
    clicked = { x, y };
    const text = String(getSelection());
    const field = document.activeElement; // a right-click gives it the focus first
    if (isField && field instanceof HTMLElement) {
      const { readOnly = false, type } = field as HTMLInputElement;
      const isSecret = type === 'password';
      const facts = { isReadOnly: readOnly, isSecret, isSpellChecked: field.spellcheck };
      tell({ kind: 'text', text, field: facts });
    } else if (text.trim()) tell({ kind: 'text', text });
  });

  const relay: Relay = {
    showMenu: menu(),
    letBrowserMenu() {
      dispatchEvent(new Event('shell-browser-menu'));
      return clicked;
    },
    receive: (text) => page?.dispatchEvent(new CustomEvent('receive', { detail: text })),
    deliver: ({ files }, text) =>
      page?.dispatchEvent(new MessageEvent('file', { data: { text, file: files?.[0] } })),
    fileInput() {
      const input = document.createElement('input');
      input.type = 'file';
      return input;
    },
    take(id) {
      const blob = kept.get(id);
      kept.delete(id);
      return blob;
    },
  };
  Object.assign(globalThis, { relay });
}
