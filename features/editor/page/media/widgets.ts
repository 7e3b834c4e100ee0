// Shows the images and videos of a note in place of their links.

import { syntaxTree } from '@codemirror/language';
import type { Range } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
  WidgetType,
} from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { nameWhenMissing } from '#features/rendering/page/missing-image.ts';
import {
  type MediaKind,
  mediaDisplayURL,
  mediaVaultRel,
  namedMediaURL,
  noteDirOf,
  splitAltWidth,
  withAltWidth,
} from '#vault/common/links/media-paths.ts';
import { notePathFacet, transcribeHookFacet } from '../state.ts';
import { isInLiteral } from '../syntax.ts';
import type { StoredMedia } from './drops.ts';
import { dragWidth } from './resize.ts';

/** Group 1 is the text between the brackets, group 2 the source. */
const MEDIA_LINK_RE = /^!\[([^\]]*)\]\((\S+?)(?:\s+(?:"[^"]*"|'[^']*'))?\s*\)$/;
/** A file by its name; its width stands behind a bar. */
const EMBED_RE = /!\[\[([^[\]\n]+)\]\]/g;

export const mediaWidgets = ViewPlugin.fromClass(
  class {
    decorations: DecorationSet;

    constructor(view: EditorView) {
      this.decorations = mediaDecorations(view);
    }

    update(update: ViewUpdate) {
      const { docChanged, viewportChanged, selectionSet, startState, state } = update;
      const isParsed = syntaxTree(startState) !== syntaxTree(state);
      if (docChanged || viewportChanged || selectionSet || isParsed) {
        this.decorations = mediaDecorations(update.view);
      }
    }
  },
  {
    decorations: (plugin) => plugin.decorations,
    provide: (plugin) =>
      EditorView.atomicRanges.of((view) => view.plugin(plugin)?.decorations ?? Decoration.none),
  },
);

function mediaDecorations({ state, visibleRanges }: EditorView): DecorationSet {
  const notePath = state.facet(notePathFacet)?.();
  if (!notePath) return Decoration.none;
  const { from, to } = state.selection.main;
  const selected = { from: state.doc.lineAt(from).from, to: state.doc.lineAt(to).to };
  const found: Range<Decoration>[] = [];
  const show = (from: number, to: number, widget: MediaWidget | null) => {
    const isTouched = from <= selected.to && to >= selected.from;
    if (widget && !isTouched) found.push(Decoration.replace({ widget }).range(from, to));
  };
  const folder = noteDirOf(notePath);
  for (const visible of visibleRanges) {
    syntaxTree(state).iterate({
      ...visible,
      enter({ name, from, to }) {
        if (name === 'Image') show(from, to, mediaWidgetFor(state.sliceDoc(from, to), folder));
      },
    });
    const text = state.sliceDoc(visible.from, visible.to);
    for (const { index, 0: embed, 1: inner = '' } of text.matchAll(EMBED_RE)) {
      const from = visible.from + index;
      if (!isInLiteral(state, from)) show(from, from + embed.length, embedWidgetFor(inner, folder));
    }
  }
  return Decoration.set(found, true);
}

function embedWidgetFor(inner: string, folder: string): MediaWidget | null {
  const { label, width } = splitAltWidth(inner);
  const shown = namedMediaURL(label.split('|', 1)[0]!, folder);
  return shown && new MediaWidget(shown.kind, shown.url, label, width, null);
}

/** Null for a link that shows as text: no media, or an address that notes do not load. */
function mediaWidgetFor(link: string, folder: string): MediaWidget | null {
  const [, alt = '', source = ''] = MEDIA_LINK_RE.exec(link) ?? [];
  const shown = source ? mediaDisplayURL(source, folder) : null;
  if (!shown) return null;
  const { label, width } = splitAltWidth(alt);
  const rel = shown.kind === 'image' ? mediaVaultRel(source, folder) : null;
  return new MediaWidget(shown.kind, shown.url, label, width, rel ? { rel, snippet: link } : null);
}

class MediaWidget extends WidgetType {
  readonly kind: MediaKind;
  readonly url: string;
  readonly label: string;
  readonly width: number | null;
  /** Set for an image of the vault: it can be transcribed. */
  readonly source: StoredMedia | null;

  constructor(
    kind: MediaKind,
    url: string,
    label: string,
    width: number | null,
    source: StoredMedia | null,
  ) {
    super();
    this.kind = kind;
    this.url = url;
    this.label = label;
    this.width = width;
    this.source = source;
  }

  override eq(other: MediaWidget): boolean {
    return (
      this.kind === other.kind &&
      this.url === other.url &&
      this.label === other.label &&
      this.width === other.width &&
      this.source?.snippet === other.source?.snippet &&
      this.source?.rel === other.source?.rel
    );
  }

  override toDOM(view: EditorView): HTMLElement {
    const dom = document.createElement('span');
    dom.className = `cm-media-widget cm-media-${this.kind}`;
    const media = this.kind === 'video' ? videoElement(this.url) : imageElement(this.url);
    // The room it takes is known only now.
    media.addEventListener(this.kind === 'video' ? 'loadedmetadata' : 'load', () =>
      view.requestMeasure(),
    );
    dom.append(media, resizeHandle(view, dom, media));
    if (this.kind === 'image') {
      media.addEventListener('mousedown', (event) => {
        event.preventDefault();
        view.dispatch({ selection: { anchor: view.posAtDOM(dom) } });
        view.focus();
      });
    }
    if (this.source && view.state.facet(transcribeHookFacet)) {
      dom.append(transcribeButton(view, dom));
    }
    this.describe(dom, media);
    return dom;
  }

  /** Keeps what has loaded while the words around it change. */
  override updateDOM(dom: HTMLElement): boolean {
    const media = dom.querySelector<HTMLElement>('img, video');
    if (!dom.classList.contains(`cm-media-${this.kind}`)) return false;
    if (media?.getAttribute('src') !== this.url) return false;
    this.describe(dom, media);
    return true;
  }

  override ignoreEvent(): boolean {
    return true;
  }

  private describe(dom: HTMLElement, media: HTMLElement) {
    media.style.width = this.width === null ? '' : `${this.width}px`;
    if (media instanceof HTMLImageElement) media.alt = this.label;
    else media.setAttribute('aria-label', this.label);
    if (this.source) Object.assign(dom.dataset, this.source);
  }
}

function imageElement(url: string): HTMLElement {
  const image = document.createElement('img');
  image.loading = 'lazy';
  image.src = url;
  nameWhenMissing(image);
  return image;
}

function videoElement(url: string): HTMLElement {
  const video = document.createElement('video');
  video.controls = true;
  video.preload = 'metadata';
  video.src = url;
  return video;
}

function resizeHandle(view: EditorView, dom: HTMLElement, media: HTMLElement): HTMLElement {
  const handle = document.createElement('span');
  handle.className = 'cm-media-handle';
  handle.title = translate('editor.media.resize');
  dragWidth(handle, media, {
    limit: () => view.contentDOM.clientWidth - 8,
    onDone: (width) => writeWidth(view, view.posAtDOM(dom), width),
  });
  return handle;
}

function transcribeButton(view: EditorView, dom: HTMLElement): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'btn-secondary cm-media-transcribe';
  button.textContent = translate('editor.transcribe.button');
  button.title = translate('editor.transcribe.buttonTitle');
  const claim = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  button.addEventListener('mousedown', claim);
  button.addEventListener('click', (event) => {
    claim(event);
    const { rel = '', snippet = '' } = dom.dataset;
    view.state.facet(transcribeHookFacet)?.(view, rel, snippet, view.posAtDOM(dom));
  });
  return button;
}

/** The width stands in the link's alt text, where reading finds it too. */
function writeWidth(view: EditorView, position: number, width: number): void {
  const { text, from: start } = view.state.doc.lineAt(position);
  const [, opening = '', alt] = /^(!\[\[?)([^\]]*)\]/.exec(text.slice(position - start)) ?? [];
  if (alt === undefined) return;
  const from = position + opening.length;
  const insert = withAltWidth(splitAltWidth(alt).label, width);
  view.dispatch({ changes: { from, to: from + alt.length, insert }, userEvent: 'input.media' });
}
