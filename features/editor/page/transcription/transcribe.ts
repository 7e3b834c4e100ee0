// Writes out an image of text below its link in the note.

import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorText } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { tellPage } from '#base/page/page-events.ts';
import { llmFailureMessage } from '#features/models/page/client.ts';
import { findPrivateSource } from '#vault/page/private-sources.ts';
import { importAtCursor, mediaNotePath, pickFiles } from '../media/import.ts';
import { notePathFacet, transcribeHookFacet } from '../state.ts';
import { TranscribeError } from './images.ts';
import { transcribeNoteImage } from './vision.ts';

const TRANSCRIBE_TOAST_MS = 12_000;
const OPT_IN_TOAST_MS = 8000;

/** Images of the vault that a model is reading now. */
const busyImages = new Set<string>();

/** `snippet` is the image's link as written. True when a transcription was added to the note. */
export async function transcribeIntoNote(
  view: EditorView,
  rel: string,
  snippet: string,
  position = view.state.selection.main.head,
): Promise<boolean> {
  const bridge = getOrvane();
  if (!bridge?.llm?.complete || !bridge.vault?.readBinary) return tellUnavailable();
  if (busyImages.has(rel)) {
    eventBus.emit('toast:info', { message: translate('editor.transcribe.busy') });
    return false;
  }
  busyImages.add(rel);
  const key = `transcribe:${rel}`; // the outcome takes the place of the notice that it runs
  try {
    if (!(await isVisionOn())) return false;
    const notePath = view.state.facet(notePathFacet)?.();
    const near = nearestOccurrence(view.state.doc.toString(), snippet, position);
    eventBus.emit('toast:info', {
      message: translate('editor.transcribe.running'),
      sub: translate('editor.transcribe.runningSub'),
      duration: TRANSCRIBE_TOAST_MS,
      key,
    });
    const { text, model } = await transcribeNoteImage(bridge, rel);
    const warning = await privacyWarning(notePath, rel);
    if (!view.dom.isConnected || view.state.facet(notePathFacet)?.() !== notePath) {
      throw new Error(translate('editor.transcribe.err.closed'));
    }
    insertTranscription(view, snippet, text, near ?? view.state.selection.main.head);
    const sub = warning ?? (model && translate('editor.transcribe.doneSub', { model }));
    eventBus.emit(warning ? 'toast:warn' : 'toast:info', {
      message: translate('editor.transcribe.done'),
      ...(sub && { sub }),
      ...(warning && { duration: TRANSCRIBE_TOAST_MS }),
      key,
    });
    return true;
  } catch (error) {
    const sub = transcribeErrorText(error);
    eventBus.emit('toast:error', { message: translate('editor.transcribe.failed'), sub, key });
    return false;
  } finally {
    busyImages.delete(rel);
  }
}

/** For the words of a private image in a note that may be published. */
async function privacyWarning(
  notePath: string | null | undefined,
  rel: string,
): Promise<string | undefined> {
  const title = await findPrivateSource([rel]);
  if (title === undefined || !notePath) return undefined;
  const isKept = (await findPrivateSource([notePath])) !== undefined;
  return isKept ? undefined : translate('keptPrivate.mayRepeat', { title });
}

/** Lets the user choose an image, stores it in the note and writes it out. */
export function pickAndTranscribeImage(view: EditorView): boolean {
  if (mediaNotePath(view) === null) return tellUnavailable();
  pickFiles('image/*', false, async (files) => {
    view.focus();
    if (files.length === 0 || !(await isVisionOn())) return;
    const [image] = await importAtCursor(view, files, view.state.selection.main.head);
    if (image) await transcribeIntoNote(view, image.rel, image.snippet);
  });
  return true;
}

export const transcribeHook: Extension = transcribeHookFacet.of(transcribeIntoNote);

function tellUnavailable(): false {
  const sub = translate('editor.transcribe.unavailableSub');
  eventBus.emit('toast:info', { message: translate('editor.transcribe.unavailable'), sub });
  return false;
}

/** No image goes to a model unless the user said so; told here, where they can change it. */
async function isVisionOn(): Promise<boolean> {
  const settings = await getOrvane()
    ?.settings?.read?.()
    .catch(() => null);
  if (settings?.privacy?.ocrVisionEnabled === true) return true;
  const label = translate('settings.privacy.ocrVision');
  eventBus.emit('toast:info', {
    message: translate('editor.transcribe.optIn'),
    sub: translate('editor.transcribe.optInSub', { label }),
    duration: OPT_IN_TOAST_MS,
    action: {
      label: translate('editor.transcribe.openSettings'),
      onClick: () => tellPage('orvane:settings-open', { anchor: 'privacy' }),
    },
  });
  return false;
}

function transcribeErrorText(error: unknown): string {
  if (!(error instanceof TranscribeError)) {
    return llmFailureMessage({ error: ipcErrorText(error) || String(error) });
  }
  const text = translate(`editor.transcribe.err.${error.code}`);
  return error.code === 'llm' && error.detail ? `${text} ${error.detail}` : text;
}

/** Below the image, in a paragraph of its own; below the cursor's line when the link is gone. */
function insertTranscription(view: EditorView, snippet: string, text: string, near: number): void {
  const { doc, selection } = view.state;
  const at = nearestOccurrence(doc.toString(), snippet, near);
  const line = doc.lineAt(at === null ? selection.main.head : at + snippet.length);
  const isFollowed = line.number < doc.lines && doc.line(line.number + 1).text.trim() !== '';
  view.dispatch({
    changes: { from: line.to, insert: `\n\n${text}${isFollowed ? '\n' : ''}` },
    effects: EditorView.scrollIntoView(line.to + 2),
    userEvent: 'input.transcribe',
  });
}

/** The start of the copy closest to `position`; of two equally close, the earlier one. */
function nearestOccurrence(text: string, part: string, position: number): number | null {
  if (part === '') return null;
  const before = text.lastIndexOf(part, position);
  const after = text.indexOf(part, Math.max(0, position));
  if (before === -1 || after === -1)
    return before === -1 && after === -1 ? null : Math.max(before, after);
  return position - before <= after - position ? before : after;
}
