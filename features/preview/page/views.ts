// How each kind of file shows. A view paints the stage; one that fails says so in its place.

import { formatBytes } from '#base/common/format-bytes.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { quizRuntime } from '#features/editor/page/blocks/runtimes.ts';
import { fileKindStyleOf } from '#vault/page/file-kinds.ts';
import type { PreviewContext } from './context.ts';
import { htmlView } from './html-view.ts';
import { attachOcrToggle } from './ocr-toggle.ts';
import { readsPictures } from './page-loader.ts';
import { pdfView } from './pdf-view.ts';
import { previewStateBlock } from './state-block.ts';
import { sheetView, textView } from './text-views.ts';

export type PreviewView = (stage: HTMLElement, context: PreviewContext) => Promise<void> | void;

export function previewViewFor({ kind, ext }: PreviewContext): PreviewView {
  return guarded(viewOf(kind, ext));
}

function viewOf(kind: PreviewContext['kind'], ext: string): PreviewView {
  switch (kind) {
    case 'image':
      return imageView;
    case 'video':
      return videoView;
    case 'audio':
      return audioView;
    case 'pdf':
      return ext === 'pdf' ? pdfView : fallbackView;
    case 'sheet':
      return ext === 'csv' || ext === 'tsv' ? sheetView : fallbackView;
    case 'web':
      return ext === 'html' || ext === 'htm' ? htmlView : textView;
    case 'code':
    case 'note':
      return textView;
    case 'quiz':
      return quizView;
    case 'other':
      return fallbackView;
  }
}

function guarded(view: PreviewView): PreviewView {
  return async (stage, context) => {
    try {
      await view(stage, context);
    } catch (error) {
      const block = previewStateBlock(
        'warn',
        translate('preview.error.title'),
        ipcErrorMessage(error),
      );
      block.classList.add('fpv-state-error');
      stage.replaceChildren(block);
    }
  };
}

/** For a type that Orvane does not show. */
export async function fallbackView(stage: HTMLElement, context: PreviewContext): Promise<void> {
  const bytes = context.size || (await context.statSize());
  const size = formatBytes(bytes);
  const message =
    bytes > 0 ? translate('preview.unknown.msgSized', { size }) : translate('preview.unknown.msg');
  const { icon, color } = fileKindStyleOf(context.path);
  const block = previewStateBlock(icon, context.name, message);
  block.style.setProperty('--kind', color);
  stage.replaceChildren(block);
  if (bytes > 0) context.setDetail(size);
}

async function imageView(stage: HTMLElement, context: PreviewContext): Promise<void> {
  const matte = document.createElement('div');
  matte.className = 'fpv-matte';
  const image = new Image();
  image.className = 'fpv-media';
  image.alt = context.name;
  image.decoding = 'async';
  image.addEventListener('load', () => {
    const { naturalWidth, naturalHeight } = image;
    if (naturalWidth > 0) context.setDetail(`${naturalWidth} × ${naturalHeight}`);
  });
  image.addEventListener('error', () => {
    matte.replaceChildren(
      previewStateBlock('warn', translate('preview.image.failed'), context.name),
    );
  });
  image.src = context.url;
  matte.append(image);
  stage.append(matte);
  if (!/^(?:png|jpe?g)$/.test(context.ext) || !(await readsPictures())) return;
  attachOcrToggle(stage, context, {
    total: () => 1,
    current: () => 1,
    hidden: [matte],
    loadImage: async () => ({ url: context.url }),
  });
}

function videoView(stage: HTMLElement, context: PreviewContext): void {
  const matte = document.createElement('div');
  matte.className = 'fpv-matte';
  const video = document.createElement('video');
  video.className = 'fpv-media';
  video.controls = true;
  video.preload = 'metadata';
  video.addEventListener('loadedmetadata', () => {
    const { videoWidth, videoHeight } = video;
    if (videoWidth > 0) context.setDetail(`${videoWidth} × ${videoHeight}`);
  });
  video.src = context.url;
  matte.append(video);
  stage.append(matte);
  context.onDispose(() => release(video));
}

/** Lets the file go. */
function release(player: HTMLMediaElement): void {
  player.pause();
  player.removeAttribute('src');
  player.load();
}

function audioView(stage: HTMLElement, context: PreviewContext): void {
  const { playAudio } = context;
  const hint = playAudio ? translate('preview.audio.hint') : '';
  const block = previewStateBlock('music', context.name, hint);
  block.classList.add('fpv-state-audio');
  block.style.setProperty('--kind', fileKindStyleOf(context.path).color);
  stage.append(block);
  if (!playAudio) {
    const player = new Audio(context.url);
    player.controls = player.autoplay = true;
    block.append(player);
    context.onDispose(() => release(player));
    return;
  }
  const play = (plays: boolean) => playAudio(context.path, { title: context.name, plays });
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'fpv-state-btn btn-secondary';
  button.textContent = translate('preview.audio.play');
  button.addEventListener('click', () => play(true));
  block.append(button);
  play(false);
}

async function quizView(stage: HTMLElement, context: PreviewContext): Promise<void> {
  await textView(stage, context);
  const body = await context.readText();
  if (body === null) return;
  const card = quizRuntime()?.renderQuizCard({
    path: context.path,
    ordinal: 0,
    title: null,
    noteTitle: null,
    body,
  });
  if (!card) return;
  card.classList.add('fpv-quiz');
  stage.prepend(card);
}
