// A card that is drawn aside: to the left it is done, to the right it is passed.

const START_PX = 8;
const FAR_PX = 110;
const CONTROLS = 'button, a, input, textarea, select, summary, label, [contenteditable="true"]';

export function followSwipe(card: HTMLElement, onSwipe: (side: 'left' | 'right') => void): void {
  let start: { x: number; y: number } | undefined;
  let isDragged = false;

  card.addEventListener('pointerdown', (event) => {
    if (event.button !== 0 || (event.target as Element).closest(CONTROLS)) return;
    start = { x: event.clientX, y: event.clientY };
  });
  card.addEventListener('pointermove', ({ clientX, clientY, pointerId }) => {
    if (!start) return;
    const [x, y] = [clientX - start.x, clientY - start.y];
    if (!isDragged) {
      if (Math.abs(x) < START_PX) return;
      if (Math.abs(y) > Math.abs(x)) {
        start = undefined;
        return;
      }
      isDragged = true;
      card.setPointerCapture(pointerId);
    }
    card.style.translate = `${x}px`;
    card.style.rotate = `${x * 0.03}deg`;
    card.style.opacity = String(Math.max(0.3, 1 - Math.abs(x) / 500));
  });
  const end = ({ clientX, type }: PointerEvent) => {
    const x = start && isDragged && type === 'pointerup' ? clientX - start.x : 0;
    start = undefined;
    isDragged = false;
    card.style.translate = card.style.rotate = card.style.opacity = '';
    if (Math.abs(x) >= FAR_PX) onSwipe(x < 0 ? 'left' : 'right');
  };
  card.addEventListener('pointerup', end);
  card.addEventListener('pointercancel', end);
}
