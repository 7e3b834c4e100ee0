// Makes and changes drawings in one pane. Every change of the note goes through its editor, as if it had been
// typed: it can be undone, and it is saved like the rest.

import type { EditorView } from '@codemirror/view';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { isLanguage } from '#contract/texts/languages.ts';
import type { VisualizeOptions } from '#features/notes/page/note/additions.ts';
import type { NodeMap } from '#vault/common/links/wikilinks.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { showUndoToast } from '#vault/page/undo-toast.ts';
import type { VisualGenerationInput } from '../../common/generate/candidates.ts';
import { boundPassage, drawableBody, withoutDrawings } from '../../common/generate/passage.ts';
import type { VisualSource, VisualSpec } from '../../common/spec/format.ts';
import {
  anchorSelection,
  locateAnchoredPassage,
  type TextRange,
  VisualAnchorError,
} from '../../common/text/anchors.ts';
import {
  changeEmbedDisplay,
  type EmbedPlace,
  embedRemovalRanges,
  inlineInsertionPoint,
  placeEmbed,
} from '../../common/text/edits.ts';
import { type EmbedDisplay, findVisualEmbeds } from '../../common/text/embeds.ts';
import { isVisualNote } from '../../common/text/note-file.ts';
import { type VisualGenerationService, visualServices } from '../services.ts';
import { type ResolvedVisual, resolveVisual } from '../show/resolve.ts';
import { visualsRuntime } from '../show/runtime.ts';
import { writeFailureCode } from '../write-errors.ts';
import { createVisualsDrawer, type DrawerRequest } from './drawer.ts';
import { createVisualSpecEditor } from './editor.ts';
import { generateVisualCandidates, refineVisualCandidate } from './generation.ts';
import { visualSourceLink } from './source-link.ts';

export type VisualizeSession = ReturnType<typeof createVisualizeSession>;

/** What the drawer was opened for. */
type Task =
  | {
      kind: 'insert';
      service: VisualGenerationService;
      place: EmbedPlace;
      path: string;
      original: string;
    }
  /** `json` is the drawing as it was read. */
  | { kind: 'replace'; service: VisualGenerationService; path: string; json: string };

export function createVisualizeSession(host: VisualizeOptions) {
  const { sheet, restoreFocus } = host;
  let isOver = false;
  let task: Task | undefined;
  let drawer: ReturnType<typeof createVisualsDrawer> | undefined;
  let editor: ReturnType<typeof createVisualSpecEditor> | undefined;

  return {
    visualize,
    edit,
    regenerate,
    reanchor,
    remove,
    setDisplay,
    isOpen: () => (drawer?.isOpen() || editor?.isOpen()) ?? false,
    close(): void {
      drawer?.close();
      editor?.leave();
    },
    destroy(): void {
      isOver = true;
      task = undefined;
      drawer?.destroy();
      editor?.destroy();
    },
  };

  /** The whole note without a range. */
  function visualize(
    { path, text }: { path: string | null; text: string | null },
    range?: TextRange,
  ) {
    const services = visualServices();
    if (!services) return tell('error', 'error.unavailable');
    if (hasUnsavedEdits() || path === null || text === null) return;
    if (isVisualNote(path, text)) return tell('error', 'error.visualNote');
    let source: VisualSource;
    try {
      source = anchorSelection(text, range ?? 'whole', path);
    } catch (error) {
      if (!(error instanceof VisualAnchorError)) throw error;
      if (error.code === 'empty-selection') tell('info', 'error.blocked');
      else tell('info', 'create.unmapped', 'create.unmappedSub');
      return;
    }
    const noteBody = drawableBody(text);
    const original = range ? text.slice(range.from, range.to) : text;
    const place = { range: range ?? null, insertAt: range?.to ?? text.length };
    task = { kind: 'insert', service: services.generation, place, path, original };
    openDrawer({
      input: inputOf(source, range ? original : noteBody, !range, noteBody),
      scope: range ? 'selection' : 'note',
      inline: range !== undefined && inlineInsertionPoint(text, range) !== undefined,
    });
  }

  function inputOf(
    source: VisualSource,
    passage: string,
    wholeNote: boolean,
    noteBody: string,
  ): VisualGenerationInput {
    const lang = host.lang();
    const outputLanguage = isLanguage(lang) ? lang : 'fr';
    return { source, passage, wholeNote, noteBody, outputLanguage };
  }

  function openDrawer(request: DrawerRequest): void {
    editor?.leave();
    drawer ??= createVisualsDrawer({
      sheet,
      restoreFocus,
      place,
      generate: (input) =>
        generateVisualCandidates(task!.service, input, { asksAnew: task?.kind === 'replace' }),
      refine: (input, candidate) => refineVisualCandidate(task!.service, input, candidate),
    });
    drawer.open(request);
  }

  async function place(spec: VisualSpec, display: EmbedDisplay): Promise<string | undefined> {
    const error = await (task?.kind === 'replace' ? replace(task, spec) : insert(spec, display));
    if (error && !drawer?.isOpen()) tell('error', `error.${error}`);
    return error;
  }

  async function replace(
    { path, json }: Extract<Task, { kind: 'replace' }>,
    spec: VisualSpec,
  ): Promise<string | undefined> {
    try {
      await visualServices()!.writes.replace(path, spec, json);
    } catch (error) {
      return writeFailureCode(error);
    }
    tell('success', 'create.replaced');
    return undefined;
  }

  /** Nothing goes into a text that has changed since the drawing was asked for. */
  async function insert(spec: VisualSpec, display: EmbedDisplay): Promise<string | undefined> {
    if (task?.kind !== 'insert') return 'unavailable';
    const { path, original, place: where } = task;
    const { range } = where;
    const isSame = (text: string | null | undefined) =>
      typeof text === 'string' && (range ? text.slice(range.from, range.to) : text) === original;
    const isUntouched = () => !isOver && host.hostPath() === path && isSame(host.markdown());
    if (!isUntouched()) return 'hostChanged';
    let name: string;
    try {
      const sourceLink = visualSourceLink(path, host.nodes as NodeMap);
      ({ name } = await visualServices()!.writes.create(spec, { sourceLink }));
    } catch (error) {
      return writeFailureCode(error);
    }
    const view = isUntouched() ? host.editView() : null;
    const text = view?.state.doc.toString();
    const placed = isSame(text) ? placeEmbed(text!, where, name, display) : undefined;
    if (!view || !placed) return 'hostChanged';
    const selection = { anchor: placed.caret };
    view.dispatch({ changes: placed.change, selection, scrollIntoView: true });
    view.focus();
    tell('success', 'create.inserted');
    return undefined;
  }

  async function edit(path: string): Promise<void> {
    if (hasUnsavedEdits()) return;
    const found = await read(path);
    if (!found) return;
    drawer?.close();
    task = undefined;
    editor ??= createVisualSpecEditor({ sheet, restoreFocus, save });
    const { json, spec, sourceText } = found;
    editor.open({
      path,
      json,
      spec,
      source: sourceText === null ? undefined : sourceOf(spec, sourceText),
    });
  }

  async function save(path: string, spec: VisualSpec, before: string): Promise<string | undefined> {
    try {
      await visualServices()!.writes.saveSpec(path, spec, before);
    } catch (error) {
      return writeFailureCode(error);
    }
    tell('success', 'editor.saved');
    return undefined;
  }

  async function regenerate(path: string): Promise<void> {
    const services = visualServices();
    if (!services) return tell('error', 'error.unavailable');
    if (hasUnsavedEdits()) return;
    const found = await read(path);
    if (!found) return;
    if (found.sourceText === null) return tell('error', 'error.sourceMissing');
    const passage = currentPassage(found);
    if (!passage) return tell('info', 'create.reselect', 'create.reselectSub');
    const newId = () => found.spec.id;
    task = { kind: 'replace', service: { ...services.generation, newId }, path, json: found.json };
    const { source, text, isWhole } = passage;
    const input = inputOf(source, text, isWhole, drawableBody(found.sourceText));
    openDrawer({ input, scope: 'regenerate', inline: false });
  }

  async function reanchor(path: string): Promise<void> {
    const found = await read(path);
    if (!found) return;
    if (found.sourceText === null) return tell('error', 'error.sourceMissing');
    const passage = currentPassage(found);
    if (!passage) return tell('error', 'error.reanchorFailed');
    try {
      await visualServices()!.writes.reanchor(path, passage.source.anchor);
    } catch (error) {
      return tell('error', `error.${writeFailureCode(error)}`);
    }
    tell('success', 'create.reanchored');
  }

  /** The note of the drawing, and every place of this note that shows it. */
  async function remove(path: string): Promise<void> {
    const services = visualServices();
    if (!services) return tell('error', 'error.unavailable');
    let undo: (() => Promise<void>) | undefined;
    try {
      undo = await services.writes.remove(path);
    } catch (error) {
      console.warn('[visuals] suppression en échec', error);
      return tell('error', 'error.deleteFailed');
    }
    const name = noteBaseName(path);
    if (undo) showUndoToast({ message: translate('visuals.create.deleted'), undo });
    else {
      const message = translate('vaultOps.deletedForGood', { title: name });
      eventBus.emit('toast:success', { message });
    }
    if (isOver || embedRemovalRanges(host.markdown() ?? '', name).length === 0) return;
    const view = host.editView();
    view?.dispatch({ changes: embedRemovalRanges(view.state.doc.toString(), name) });
  }

  function setDisplay(path: string, display: EmbedDisplay, figure: HTMLElement): void {
    const name = noteBaseName(path);
    const place = placeOf(figure, name);
    const view = host.editView();
    if (!view) return;
    const text = view.state.doc.toString();
    const embeds = findVisualEmbeds(text).filter(({ target }) => target === name);
    const embed = 'at' in place ? embeds.find(({ end }) => end > place.at) : embeds[place.index];
    if (!embed) return;
    const changes = changeEmbedDisplay(text, embed, display);
    if (!changes) {
      tell('info', 'inline.cannotPlace');
      return;
    }
    if (changes.length === 0) return;
    view.dispatch({ changes });
    view.focus();
  }

  /** Which of the embeds with that name the figure stands for: asked before the note is edited. */
  function placeOf(figure: HTMLElement, name: string): { at: number } | { index: number } {
    const editor = figure.closest('.cm-editor');
    const view: EditorView | null = editor ? host.editView() : null;
    if (view) return { at: view.posAtDOM(figure) };
    const shown = host.mount.querySelectorAll(`[data-target="${CSS.escape(name)}"]`);
    const embeds = [...shown].filter(
      (element) =>
        !element.matches('a') || element.previousSibling?.textContent?.endsWith('!') === true,
    );
    return { index: Math.max(0, embeds.indexOf(figure)) };
  }

  /** The drawing and its source as they are now. Undefined when that cannot be; the user knows why. */
  async function read(path: string): Promise<ResolvedVisual | undefined> {
    const runtime = visualsRuntime();
    const hostPath = host.hostPath();
    if (!runtime || !visualServices()) {
      tell('error', 'error.unavailable');
      return undefined;
    }
    const hostText = host.markdown() ?? undefined;
    const request = { target: noteBaseName(path), hostPath: hostPath ?? '', hostText };
    const found = await resolveVisual(request, runtime.io).catch((error) => {
      console.warn('[visuals] lecture du visuel impossible', error);
      return undefined;
    });
    if (isOver || host.hostPath() !== hostPath) return undefined;
    if (found?.state === 'ok') return found;
    const isGone = found?.state === 'ref-missing';
    tell('error', `error.${!found ? 'unavailable' : isGone ? 'notFound' : 'invalidSpec'}`);
    return undefined;
  }

  /** The passage of a drawing as it reads now. */
  function currentPassage({ path, spec, sourcePath, sourceText }: ResolvedVisual) {
    if (sourceText === null || sourcePath === undefined) return undefined;
    const name = noteBaseName(path);
    const embed = findVisualEmbeds(sourceText).find(({ target }) => target === name);
    const hint = sourcePath === host.hostPath() ? embed?.start : undefined;
    const located = locateAnchoredPassage(sourceText, spec.source.anchor, hint);
    if (!located) return undefined;
    const { kind, range } = located;
    const isWhole = kind === 'whole';
    try {
      const source = anchorSelection(sourceText, isWhole ? 'whole' : range, sourcePath);
      return { source, isWhole, text: withoutDrawings(sourceText.slice(range.from, range.to)) };
    } catch (error) {
      if (error instanceof VisualAnchorError) return undefined;
      throw error;
    }
  }

  function hasUnsavedEdits(): boolean {
    if (!editor?.isOpen() || !editor.isDirty()) return false;
    tell('info', 'editor.unsaved');
    return true;
  }
}

/** What an edited drawing may say without its words being the user's own. */
function sourceOf({ source: { anchor } }: VisualSpec, text: string): string {
  const located = locateAnchoredPassage(text, anchor);
  const isPassage = located?.kind === 'passage';
  const { from, to } = located?.range ?? { from: 0, to: text.length };
  return boundPassage(withoutDrawings(text.slice(from, to)), !isPassage).text;
}

function tell(kind: 'info' | 'success' | 'error', key: string, subKey?: string): void {
  const sub = subKey === undefined ? {} : { sub: translate(`visuals.${subKey}`) };
  eventBus.emit(`toast:${kind}`, { message: translate(`visuals.${key}`), ...sub });
}
