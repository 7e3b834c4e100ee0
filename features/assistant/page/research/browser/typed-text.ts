// Texts that are typed letter by letter: what is typed so far stays until all of it is there.

export function typeText(element: HTMLElement, text: string): void {
  element.dataset.typing = 'true';
  element.textContent = text;
}

export function endTyping(element: HTMLElement): void {
  delete element.dataset.typing;
}

export function showUnlessTyped(element: HTMLElement, text: string): void {
  if (!element.dataset.typing) element.textContent = text;
}
