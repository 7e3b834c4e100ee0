/** Files dropped before anybody can take them are dropped again once the answered function is called. */
export function holdEarlyDrops(): () => void {
  const held: File[] = [];
  const hold = (event: DragEvent) => void held.push(...(event.dataTransfer?.files ?? []));
  window.addEventListener('drop', hold);
  return () => {
    window.removeEventListener('drop', hold);
    if (held.length === 0) return;
    const dataTransfer = new DataTransfer();
    for (const file of held) dataTransfer.items.add(file);
    document.body.dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
  };
}
