// The stack of blocks: shown, hidden, resized, and put in another order by their handles.

import { BLOCK_SIZES, HUB_BLOCKS } from './catalogue.ts';
import {
  type BlockStackLayout,
  blockSize,
  DEFAULT_BLOCK_STACK,
  loadBlockStack,
  saveBlockStack,
  visibleHubBlocks,
} from './layout.ts';

export type BlockStack = ReturnType<typeof createBlockStack>;

interface Drop {
  block: HTMLElement;
  side: 'before' | 'after';
}

export function createBlockStack(container: HTMLElement) {
  let layout = loadBlockStack();
  let dragged: HTMLElement | undefined;
  let drop: Drop | undefined;
  const listeners = new AbortController();

  const blocks = () => [...container.querySelectorAll<HTMLElement>(':scope > .vh-block')];
  const blockOf = (id: string | undefined) =>
    blocks().find(({ dataset }) => dataset.section === id) ?? null;

  function apply(): void {
    const visible = visibleHubBlocks(layout);
    for (const block of blocks()) {
      const id = block.dataset.section!;
      const isShown = visible.includes(id);
      block.hidden = !isShown;
      if (isShown) block.removeAttribute('aria-hidden');
      else block.ariaHidden = 'true';
      block.dataset.size = blockSize(layout, id);
      block.querySelector('.vh-block-size')!.textContent = block.dataset.size;
    }
    container.append(...visible.map((id) => blockOf(id)!));
  }

  function change(changed: Partial<BlockStackLayout>): void {
    layout = { ...layout, ...changed };
    saveBlockStack(layout);
    apply();
  }

  /** Before another block, or to the end. */
  function moveBefore(block: HTMLElement, next: Element | null): void {
    container.insertBefore(block, next);
    layout = { ...layout, order: blocks().map(({ dataset }) => dataset.section!) };
    saveBlockStack(layout);
  }

  function mark(next?: Drop): void {
    drop?.block.classList.remove(`vh-block-drop-${drop.side}`);
    drop = next;
    drop?.block.classList.add(`vh-block-drop-${drop.side}`);
  }

  function on<Name extends 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel'>(
    name: Name,
    listener: (event: PointerEvent) => void,
  ): void {
    container.addEventListener(name, listener, { signal: listeners.signal });
  }

  on('pointerdown', (event) => {
    const handle = (event.target as Element).closest('.vh-block-handle');
    const block = handle?.closest<HTMLElement>('.vh-block');
    if (!handle || !block) return;
    event.preventDefault();
    dragged = block;
    block.classList.add('vh-block-dragging');
    handle.setPointerCapture(event.pointerId);
  });
  on('pointermove', ({ clientX, clientY }) => {
    if (!dragged) return;
    const below = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('.vh-block');
    if (!below || below === dragged || below.parentElement !== container) {
      mark();
      return;
    }
    const { left, top, width, height } = below.getBoundingClientRect();
    const isBefore = (clientX - left + clientY - top) * 2 < width + height;
    mark({ block: below, side: isBefore ? 'before' : 'after' });
  });
  const end = () => {
    dragged?.classList.remove('vh-block-dragging');
    if (dragged && drop) {
      moveBefore(dragged, drop.side === 'before' ? drop.block : drop.block.nextElementSibling);
    }
    dragged = undefined;
    mark();
  };
  on('pointerup', end);
  on('pointercancel', end);

  return {
    apply,
    hiddenIds: () => [...layout.hidden],
    allIds: () => HUB_BLOCKS.map(({ id }) => id),
    getSize: (id: string) => blockSize(layout, id),
    cycleSize(id: string): void {
      const next =
        BLOCK_SIZES[(BLOCK_SIZES.indexOf(blockSize(layout, id)) + 1) % BLOCK_SIZES.length]!;
      change({ sizes: { ...layout.sizes, [id]: next } });
    },
    hideBlock(id: string): void {
      const hidden = [...new Set([...layout.hidden, id])];
      change({ hidden, order: layout.order.filter((other) => other !== id) });
    },
    showBlock(id: string): void {
      const hidden = layout.hidden.filter((other) => other !== id);
      change({ hidden, order: [...new Set([...layout.order, id])] });
    },
    moveBlock(id: string, beforeId?: string): void {
      const block = blockOf(id);
      if (block) moveBefore(block, beforeId === undefined ? null : blockOf(beforeId));
    },
    reset: () => change(DEFAULT_BLOCK_STACK),
    destroy: () => listeners.abort(),
  };
}
