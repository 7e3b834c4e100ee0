// Switches that the page keeps itself, since it needs them before the settings are read.

import { applyNoteFullWidth } from '#base/page/appearance.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { setTryskVisible } from '#base/page/handles.ts';
import { writeStoredString } from '#base/page/storage/index.ts';
import {
  setLivePreviewEnabled,
  setNoteFooterVisible,
  setStrictLineBreaks,
} from '#features/rendering/page/display-prefs.ts';

export function setNoteFullWidth(isFull: boolean): void {
  writeStoredString('NOTE_FULL_WIDTH', isFull ? '1' : '0');
  applyNoteFullWidth(isFull);
}

export function setSpatialEdges(on: boolean): void {
  writeStoredString('SPATIAL_EDGES', String(on));
  eventBus.emit('visuals:spatial-edges', { on });
}

/** As they are before anybody has touched them. */
export function resetPageSwitches(): void {
  setNoteFullWidth(false);
  setLivePreviewEnabled(true);
  setStrictLineBreaks(false);
  setNoteFooterVisible(true);
  setTryskVisible(true);
  setSpatialEdges(true);
}
