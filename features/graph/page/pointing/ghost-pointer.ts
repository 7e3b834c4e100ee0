// Missing notes as the graph shows them: what they would be called, and a click that makes them.

import { Raycaster, Vector2 } from 'three';
import './ghost-pointer.css';
import type { PanelHandles } from '../assemble.ts';

const CLICK_MOVE_PX = 5;
const CLICK_MS = 400;
const TOOLTIP_GAP_PX = 12;

export function bindGhostPointer({
  camera,
  renderer,
  _vaultOverlays: overlays,
}: Pick<PanelHandles, 'camera' | 'renderer' | '_vaultOverlays'>): void {
  const canvas = renderer.domElement;
  const raycaster = new Raycaster();
  const tooltip = document.createElement('div');
  tooltip.id = 'ghost-tooltip';
  document.body.append(tooltip);
  // Infinitely long ago, so a release without a press before it fails the time test below.
  let pressed = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };

  // Ghosts are looked up on each move; one without meta counts as no ghost, and both classes go
  // off again.
  canvas.addEventListener('pointermove', (event) => {
    const ghost = ghostUnder(event);
    const meta = ghost && overlays.ghostMeta(ghost);
    tooltip.classList.toggle('on', Boolean(meta));
    canvas.classList.toggle('over-ghost', Boolean(meta));
    if (!meta) return;
    tooltip.textContent = `${meta.concept}  ·  ${meta.count}×`;
    const [x, y] = [event.clientX + TOOLTIP_GAP_PX, event.clientY + TOOLTIP_GAP_PX];
    tooltip.style.transform = `translate3d(${x}px, ${y}px, 0)`;
  });
  const hideTooltip = () => tooltip.classList.remove('on');
  canvas.addEventListener('pointerleave', hideTooltip);
  canvas.addEventListener(
    'pointerdown',
    ({ clientX: x, clientY: y }) => {
      pressed = { x, y, at: performance.now() };
    },
    true,
  );
  // Listens in the capture phase, so that a hit on a ghost is stopped before bubbling listeners
  // take the same release for a click of their own. A miss passes on untouched.
  canvas.addEventListener(
    'pointerup',
    (event) => {
      const moved = Math.hypot(event.clientX - pressed.x, event.clientY - pressed.y);
      if (moved > CLICK_MOVE_PX || performance.now() - pressed.at > CLICK_MS) return;
      const ghost = ghostUnder(event);
      if (!ghost) return;
      event.stopPropagation();
      event.preventDefault();
      hideTooltip();
      overlays.triggerGhostClick(ghost);
    },
    true,
  );

  // Measured against the canvas, not the window: with left 100 and width 800, clientX 300 becomes
  // -0.5. A canvas point runs from -1 to 1 with y upwards, as the raycaster expects.
  function ghostUnder({ clientX, clientY }: PointerEvent) {
    if (!overlays.isOn('lacunes') || overlays.ghosts.length === 0) return undefined;
    const { left, top, width, height } = canvas.getBoundingClientRect();
    const x = ((clientX - left) / width) * 2 - 1;
    const y = 1 - ((clientY - top) / height) * 2;
    raycaster.setFromCamera(new Vector2(x, y), camera);
    // Hits come sorted by distance, so the first is the nearest ghost; children of a ghost are not
    // tested.
    return raycaster.intersectObjects([...overlays.ghosts], false)[0]?.object;
  }
}
