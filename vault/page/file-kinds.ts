// What kind of file a file is, by its extension, and how each kind looks.

import type { UiIcon } from '#base/common/icons.ts';
import { baseName } from '../common/paths/entries.ts';
import { SEMANTIC_PALETTE, type SemanticKey } from './semantic-colors.ts';

export type FileKind = keyof typeof FILE_KIND_STYLES;

export interface FileKindStyle {
  icon: UiIcon;
  /** Its key in the semantic palette, and the colour there. */
  palette: SemanticKey;
  color: string;
}

const FILE_KIND_STYLES = {
  note: style('doc', 'knowledge'),
  image: style('fileImage', 'media'),
  pdf: style('filePdf', 'books'),
  sheet: style('fileSheet', 'trading'),
  code: style('fileCode', 'systems'),
  web: style('fileWeb', 'navigation'),
  audio: style('fileAudio', 'ai'),
  video: style('fileVideo', 'projects'),
  quiz: style('question', 'mental-models'),
  other: style('fileOther', 'archive'),
} as const;

const EXTENSIONS: Readonly<Partial<Record<FileKind, string>>> = {
  note: 'md markdown txt rtf',
  image: 'png jpg jpeg gif webp svg avif bmp heic tiff ico',
  pdf: 'pdf epub djvu',
  sheet: 'csv tsv xlsx xls xlsm ods numbers',
  code:
    'ts tsx js jsx mjs cjs py rb rs go java kt swift c h cpp cs php sh zsh bash sql json jsonc ' +
    'yml yaml toml ini css scss',
  web: 'html htm xml webloc url',
  audio: 'mp3 wav m4a flac ogg oga aac aiff opus',
  video: 'mp4 mov mkv webm avi m4v wmv',
};

const KIND_BY_EXTENSION = new Map(
  Object.entries(EXTENSIONS).flatMap(([kind, extensions]) =>
    extensions.split(' ').map((extension) => [extension, kind as FileKind]),
  ),
);

/** In lower case, without its dot; empty for a name without one, as ".env". */
export function fileExtensionOf(path: string): string {
  const name = baseName(path);
  const dot = name.lastIndexOf('.');
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : '';
}

export function fileKindOf(path: string): FileKind {
  if (/\.quiz\.json$/i.test(path)) return 'quiz';
  return KIND_BY_EXTENSION.get(fileExtensionOf(path)) ?? 'other';
}

export function fileKindStyleOf(path: string): FileKindStyle {
  return FILE_KIND_STYLES[fileKindOf(path)];
}

function style(icon: UiIcon, palette: SemanticKey): FileKindStyle {
  return { icon, palette, color: SEMANTIC_PALETTE[palette].color };
}
