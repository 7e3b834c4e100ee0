/**
 * Call it before `button` is disabled or goes. What it answers hands the focus on, unless the user
 * went elsewhere meanwhile.
 */
export function focusOf(button: HTMLElement): (next: HTMLElement) => void {
  const hadFocus = button === document.activeElement;
  return (next) => {
    const { activeElement } = document;
    if (hadFocus && (activeElement === button || activeElement === document.body)) next.focus();
  };
}
