// What newcomers may hand over as their first text.

import { cutAtWord } from '#base/common/prose/cuts.ts';
import {
  DUMP_MIN_CHARS,
  DUMP_PDF_MAX_BYTES,
  DUMP_TITLE_MAX_CHARS,
} from '#vault/common/young-vault.ts';

export type DumpInput =
  | { kind: 'text'; title: string; text: string; file?: TextFile; former?: string }
  | { kind: 'url'; title: string }
  | { kind: 'pdf'; title: string; name: string; bytes: Uint8Array };

interface TextFile {
  name: string;
  bytes: Uint8Array<ArrayBuffer>;
}

export type InputError = 'empty' | 'tooShort' | 'unsupported' | 'pdfTooBig';

/** A single word that is a web address counts as what can be read there. */
export function readDumpText(typed: string, defaultTitle: string): DumpInput | InputError {
  const text = typed.trim();
  if (text === '') return 'empty';
  const url = parseDumpUrl(text);
  if (url !== undefined) return { kind: 'url', title: url };
  if (text.length < DUMP_MIN_CHARS) return 'tooShort';
  const [line = ''] = text.split('\n', 1);
  const heading = line.replace(/^\s*#+\s*/, '').trim();
  const isName = /[\p{L}\p{N}\p{S}]/u.test(heading); // a line such as "---" is none
  return { kind: 'text', text, title: isName ? shortTitle(heading) : defaultTitle };
}

/** The sentences that fit, else the words. */
function shortTitle(line: string): string {
  if (line.length <= DUMP_TITLE_MAX_CHARS) return line;
  const most = line.slice(0, DUMP_TITLE_MAX_CHARS + 1);
  const sentences = /^.{10,}[.!?…](?=\s)|^.{5,}?[。！？]/.exec(most)?.[0];
  return sentences?.replace(/[.。]$/, '') ?? cutAtWord(line, DUMP_TITLE_MAX_CHARS).trim();
}

export function parseDumpUrl(word: string): string | undefined {
  const text = /^www\./i.test(word) ? `https://${word}` : word;
  const url = /^https?:\/\/\S+$/i.test(text) ? URL.parse(text) : null;
  const isNamed = url && (url.hostname.includes('.') || url.hostname === 'localhost');
  return isNamed ? url.href : undefined;
}

interface GivenFile {
  name: string;
  type: string;
  size: number;
}

/** The first PDF, else the first text. */
export function pickDumpFile<File extends GivenFile>(
  files: readonly File[],
): { kind: 'pdf' | 'text'; file: File } | InputError {
  const isPdf = ({ name, type }: File) => /\.pdf$/i.test(name) || type === 'application/pdf';
  const isText = ({ name, type }: File) =>
    /\.(?:txt|md|markdown)$/i.test(name) || type.startsWith('text/');
  const pdfs = files.filter(isPdf);
  const pdf = pdfs.find(({ size }) => size <= DUMP_PDF_MAX_BYTES);
  if (pdf) return { kind: 'pdf', file: pdf };
  const text = files.find((file) => !isPdf(file) && isText(file));
  if (text) return { kind: 'text', file: text };
  if (files.length === 0) return 'empty';
  return isPdf(files[0]!) ? 'pdfTooBig' : 'unsupported';
}
