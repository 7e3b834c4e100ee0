// Shows the images and videos of a note in place of their links.

import { syntaxTree } from '@codemirror/language';
import type { EditorState, Range } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
  WidgetType,
} from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import {
  type MediaKind,
  mediaDisplayURL,
  mediaVaultRel,
  noteDirOf,
  splitAltWidth,
  withAltWidth,
} from '#vault/common/links/media-paths.ts';
import { notePathFacet, transcribeHookFacet } from '../state.ts';
import type { StoredMedia } from './drops.ts';
import { dragWidth } from './resize.ts';

/** Group 1 is the text between the brackets, group 2 the source. */
const MEDIA_LINK_RE = /^!\[([^\]]*)\]\(([^)\s]+)(?:\s+"[^"]*")?\s*\)$/;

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
  for (const visible of visibleRanges) {
    syntaxTree(state).iterate({
      ...visible,
      enter({ name, from, to }) {
        if (name !== 'Image' || (from <= selected.to && to >= selected.from)) return;
        const widget = mediaWidgetFor(state.sliceDoc(from, to), noteDirOf(notePath));
        if (widget) found.push(Decoration.replace({ widget }).range(from, to));
      },
    });
  }
  return Decoration.set(found, true);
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
  const image = imageNodeAt(view.state, position);
  const alt = image && /^!\[([^\]]*)\]/.exec(view.state.sliceDoc(image.from, image.to))?.[1];
  if (!image || alt === undefined || alt === null) return;
  const from = image.from + 2;
  const insert = withAltWidth(splitAltWidth(alt).label, width);
  view.dispatch({ changes: { from, to: from + alt.length, insert }, userEvent: 'input.media' });
}

function imageNodeAt(state: EditorState, position: number) {
  let node = syntaxTree(state).resolveInner(position, 1);
  while (node.name !== 'Image' && node.parent) node = node.parent;
  return node.name === 'Image' ? node : null;
}
