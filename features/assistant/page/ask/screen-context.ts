// What the user is looking at, for a model, and what a question is about, for the user.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import type { UiContext } from '#features/commands/page/ui-context.ts';
import { fenceVaultData, withoutFences } from '#features/models/common/fences.ts';
import { kivoText } from '../kivo-text.ts';

export type ScreenContext = Pick<
  UiContext,
  'noteId' | 'noteTitle' | 'selectionText' | 'selectedNodeId' | 'hubView'
>;

/** Null when the screen says nothing. What was selected is text of a note: it stands in a fence. */
export function uiContextBlock(context: ScreenContext | null): string | null {
  if (!context) return null;
  const { noteId, noteTitle, selectionText, selectedNodeId, hubView } = context;
  const say = (key: string) => kivoText(currentLanguage(), `kivo.ask.ctx.${key}`);
  const line = (key: string, text: string) => `- ${say(key)} : ${withoutFences(text)}`;
  const lines = [
    noteId && line('note', `${noteTitle || noteId} (${noteId})`),
    selectedNodeId && selectedNodeId !== noteId && line('node', selectedNodeId),
    hubView && line('view', hubView),
    selectionText && `- ${say('selection')} :\n${fenceVaultData(selectionText)}`,
  ].filter(Boolean);
  return lines.length > 0 ? [say('header'), ...lines].join('\n') : null;
}

export function askTargetLabel(context: ScreenContext | null): string {
  const { noteId, noteTitle, selectionText, selectedNodeId } = context ?? {};
  if (selectionText) return translate('kivo.ask.target.selection');
  if (noteId) return translate('kivo.ask.target.note', { title: noteTitle || noteId });
  return translate(`kivo.ask.target.${selectedNodeId ? 'node' : 'vault'}`);
}
