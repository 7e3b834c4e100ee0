// What the pointer does on the universe: it names notes, chooses them, picks several, opens menus.

import type { GraphScene } from '../graph-scene.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';
import { pickNote } from './picking.ts';

export interface ClickModifiers {
  meta: boolean;
  ctrl: boolean;
  shift: boolean;
  alt: boolean;
}

export interface PointerCallbacks {
  onClickNode(id: string, modifiers: ClickModifiers): void;
  onDblClickNode(id: string): void;
  onContextMenuNode(id: string, event: MouseEvent): void;
  /** True when the click was used up. */
  onClickBackground(): boolean;
}

interface PointerContext extends PointerCallbacks {
  setup: SceneSetup;
  graph: GraphScene;
  state: GraphViewState;
  isLocked(): boolean;
}

interface PointerActions {
  selectNode(id: string): void;
  clearSelection(): void;
  hover(note: NoteNode | null, x: number, y: number): void;
}

/** A press that moves further, or lasts longer, is no click. */
const CLICK_PX = 5;
const CLICK_MS = 400;
/**
 * Least time between two hover picks, since each pick walks through the notes.
 */
const HOVER_MS = 33;

/** Returns the picking, for others that need it. */
export function bindPointer(
  { setup, graph, state, isLocked, ...callbacks }: PointerContext,
  { selectNode, clearSelection, hover }: PointerActions,
): (event: MouseEvent) => NoteNode | null {
  const canvas = setup.renderer.domElement;
  // Stands for no press at all: its time is infinitely long ago, so `isAt` is false for it at any
  // point.
  const nowhere = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };
  let press = nowhere;
  /** The flight that a click begins must not move the note away from a second click. */
  let click = { ...nowhere, note: null as NoteNode | null };
  // Decided at each press: whether it falls within 5 pixels and 400 ms of the last click. If so,
  // `noteAt` answers with that click's note, even if that was none, instead of picking again.
  let isSecond = false;
  let hoveredAt = 0;

  const pick = (event: MouseEvent) => pickNote(graph.notes, setup.camera, event);
  const isAt = ({ x, y, at }: typeof press, { clientX, clientY, timeStamp }: MouseEvent) =>
    Math.hypot(clientX - x, clientY - y) <= CLICK_PX && timeStamp - at <= CLICK_MS;
  const placeOf = ({ clientX: x, clientY: y, timeStamp: at }: MouseEvent) => ({ x, y, at });
  const noteAt = (event: MouseEvent) => (isSecond ? click.note : pick(event));

  canvas.addEventListener('pointerdown', (event) => {
    // A press made while locked is not remembered, so its release is no click even if the lock has
    // ended by then.
    press = isLocked() ? nowhere : placeOf(event);
    isSecond = isAt(click, event);
    if (!isLocked()) state.focusing = false;
  });
  canvas.addEventListener('pointerup', (event) => {
    // From (100, 100) to (103, 104) is exactly 5 pixels and still a click.
    if (isLocked() || !isAt(press, event)) return;
    const note = noteAt(event);
    click = { ...placeOf(event), note };
    // Shift is asked first, so a shift click on empty space clears the picked notes and leaves the
    // chosen one alone.
    if (event.shiftKey) pickSeveral(note);
    else if (note) choose(note, event);
    else if (!callbacks.onClickBackground()) clearSelection();
  });
  canvas.addEventListener('dblclick', (event) => {
    const note = isLocked() ? null : noteAt(event);
    if (note) callbacks.onDblClickNode(note.userData.id);
  });
  canvas.addEventListener('contextmenu', (event) => {
    const note = isLocked() ? null : noteAt(event);
    if (!note) return;
    // Only over a note; elsewhere the browser's own menu is not held back.
    event.preventDefault();
    callbacks.onContextMenuNode(note.userData.id, event);
  });
  canvas.addEventListener('wheel', leaveNote, { passive: true });
  canvas.addEventListener('pointermove', (event) => {
    // A press that has become a drag drops the hover at once, before the time limit below can
    // return early.
    if (event.buttons !== 0 && !isAt(press, event)) leaveNote();
    if (isLocked() || event.buttons !== 0 || event.timeStamp - hoveredAt < HOVER_MS) return;
    hoveredAt = event.timeStamp;
    const note = pick(event);
    const id = note?.userData.id ?? null;
    // Tells only of a change, so moving about within one note does not call `hover` again.
    if (id !== state.hoverId) hover(note, event.clientX, event.clientY);
  });
  // The folder card lies in this layer. Going onto it keeps the hover, as leaving the canvas would
  // otherwise end it.
  canvas.addEventListener('pointerleave', ({ relatedTarget }) => {
    const isOnMarker = relatedTarget instanceof Element && relatedTarget.closest('#anchor-layer');
    if (!isOnMarker && state.hoverId !== null) hover(null, 0, 0);
  });
  // The bare pick, without the memory of a second click.
  return pick;

  /** The universe moves away below the pointer. */
  function leaveNote(): void {
    if (!isLocked() && state.hoverId !== null) hover(null, 0, 0);
  }

  function choose({ userData: { id } }: NoteNode, event: PointerEvent): void {
    const { metaKey: meta, ctrlKey: ctrl, shiftKey: shift, altKey: alt } = event;
    selectNode(id);
    callbacks.onClickNode(id, { meta, ctrl, shift, alt });
  }

  // Adds the note or, if it was picked already, takes it out. No note clears the whole set; with
  // nothing to clear, no change is reported.
  function pickSeveral(note: NoteNode | null): void {
    const { synthSelected } = state;
    if (note) {
      const { id } = note.userData;
      if (!synthSelected.delete(id)) synthSelected.add(id);
    } else if (synthSelected.size === 0) return;
    else synthSelected.clear();
    // Marks are set anew on all notes, since clearing can affect many at once.
    for (const { userData } of graph.meshes.values()) {
      userData._synthHighlight = synthSelected.has(userData.id);
    }
    state._lerpDirty = true;
    state.onSynthSelChange?.();
  }
}
