// Which files are images and videos for a note, and the names they get beside it.

import { cutToBytes } from '#base/common/cut-to-bytes.ts';
import { mediaKindOf } from '#vault/common/links/media-paths.ts';

type FileLike = Pick<File, 'name' | 'type'>;

/** The extension under which a file is stored; null when notes cannot show it. */
export function mediaExtension({ name, type }: FileLike): string | null {
  const named = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
  if (isMedia(named)) return named;
  const subtype = type.slice(type.lastIndexOf('/') + 1).toLowerCase();
  const typed = subtype === 'jpeg' ? 'jpg' : subtype === 'quicktime' ? 'mov' : subtype;
  return isMedia(typed) ? typed : null;
}

/** Images and videos, those included that no note can show, such as HEIC photos. */
export function mediaFilesOf(files: Iterable<File>): File[] {
  return [...files].filter(
    (file) => /^(?:image|video)\//.test(file.type) || mediaExtension(file) !== null,
  );
}

export function clipboardMediaFiles(clipboard: DataTransfer | null): File[] {
  if (!clipboard) return [];
  if (clipboard.files.length > 0) return mediaFilesOf(clipboard.files);
  const items = [...clipboard.items].filter(({ kind }) => kind === 'file');
  return mediaFilesOf(items.map((item) => item.getAsFile()).filter((file) => file !== null));
}

/** `20260305-090702-image.png`; `index` is the file's rank in its batch, from 0. */
export function mediaFileName(file: FileLike, index: number, date: Date): string | null {
  const extension = mediaExtension(file);
  if (extension === null) return null;
  const name = (withoutExtension(file.name) || 'colle')
    .normalize('NFC')
    .replace(/[^\p{L}\p{M}\p{N}._-]+/gu, '-');
  const base = cutToBytes([...name].slice(0, 60).join(''), 200);
  return `${timeStamp(date)}-${base}${index > 0 ? `-${index + 1}` : ''}.${extension}`;
}

/** What stands between the brackets of the file's link. */
export function mediaLabel({ name }: Pick<File, 'name'>): string {
  return (
    withoutExtension(name)
      .replace(/[[\]|()\\\r\n]/g, ' ')
      .trim() || 'media'
  );
}

function isMedia(extension: string): boolean {
  return mediaKindOf(`x.${extension}`) !== null;
}

function withoutExtension(name: string): string {
  return name.replace(/\.[^.]*$/, '');
}

function timeStamp(date: Date): string {
  const two = (value: number) => String(value).padStart(2, '0');
  const day = `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`;
  return `${day}-${two(date.getHours())}${two(date.getMinutes())}${two(date.getSeconds())}`;
}
