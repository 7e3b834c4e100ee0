// What this machine needs to read a language: fetched the first time, and trusted only byte for byte.

import { createHash } from 'node:crypto';
import { mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { OcrLanguage } from '#base/common/prose/language.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { readBody } from '#base/main/read-body.ts';
import { systemFetch } from '#base/main/system-fetch.ts';
import type { OcrLanguageStatus } from '#contract/channels/ocr.ts';
import { textIn } from '#contract/texts/lookup.ts';
import { OCR_TEXTS } from '../../texts/ocr.ts';

/** The one file that is accepted for a language. */
export interface OcrLang {
  code: OcrLanguage;
  bytes: number;
  sha256: string;
}

const VERSION = '1.0.0';

const OCR_LANGS: readonly OcrLang[] = [
  {
    code: 'fra',
    bytes: 707_406,
    sha256: 'd611139672b3752c7097e671e4a1d9209dfd37f2aeb081ef6487fba3351e9255',
  },
  {
    code: 'eng',
    bytes: 2_952_873,
    sha256: '45b4cb346724ac1774f1c36f42f182b887bcdb28ebe63e6fff90ac41f3fcff91',
  },
  {
    code: 'spa',
    bytes: 2_100_190,
    sha256: '40be52f97b5d4eb7460073dc1f94cd546b27150333c0bf854ed7e7132db6bceb',
  },
];

const MOST_LANGS = 3;
const LANG_FETCH_TIMEOUT_MS = 60_000;

export interface OcrLangStore {
  dir: string;
  /** May stop as soon as it has more than `mostBytes`. */
  fetchBytes(url: string, mostBytes: number): Promise<Uint8Array>;
  langs: readonly OcrLang[];
}

export function langStore(dir: string): OcrLangStore {
  return { dir, fetchBytes, langs: OCR_LANGS };
}

export function parseOcrLangs(value: unknown): OcrLanguage[] {
  if (!Array.isArray(value) || value.length < 1 || value.length > MOST_LANGS) {
    throw new Error('OCR : liste de langues invalide');
  }
  for (const code of value) {
    if (!OCR_LANGS.some((lang) => lang.code === code)) {
      throw new Error(`OCR : langue non prise en charge (${code})`);
    }
  }
  return [...new Set(value)];
}

export async function ocrLangStatus({ dir, langs }: OcrLangStore): Promise<OcrLanguageStatus[]> {
  return Promise.all(
    langs.map(async (lang) => {
      return { code: lang.code, bytes: lang.bytes, installed: await isInstalled(dir, lang) };
    }),
  );
}

/** All of them are there afterwards, and whole. Answers which ones had to be fetched. */
export async function ensureOcrLangs(
  codes: readonly OcrLanguage[],
  store: OcrLangStore,
): Promise<OcrLanguage[]> {
  const downloaded: OcrLanguage[] = [];
  for (const code of codes) {
    const lang = store.langs.find((known) => known.code === code)!;
    // Each time: a disk that loses bytes would make wrong words of it.
    if (await isInstalled(store.dir, lang)) continue;
    await downloadOnce(lang, store);
    downloaded.push(code);
  }
  return downloaded;
}

const underWay = new Map<string, Promise<void>>();

function downloadOnce(lang: OcrLang, store: OcrLangStore): Promise<void> {
  const path = ocrLangFile(store.dir, lang.code);
  let download = underWay.get(path);
  if (!download) {
    download = downloadLang(lang, store).finally(() => underWay.delete(path));
    underWay.set(path, download);
  }
  return download;
}

async function downloadLang(lang: OcrLang, { dir, fetchBytes }: OcrLangStore): Promise<void> {
  const reasons: string[] = [];
  for (const url of ocrLangUrls(lang.code)) {
    const { host } = new URL(url);
    const bytes = await fetchBytes(url, lang.bytes).catch((error: Error) => {
      reasons.push(`${host} : ${error.message}`);
    });
    if (!bytes) continue;
    if (matchesPin(lang, bytes)) {
      await mkdir(dir, { recursive: true, mode: 0o700 });
      return atomicWriteText(ocrLangFile(dir, lang.code), Readable.from([bytes]));
    }
    reasons.push(`${host} : empreinte différente (${bytes.length} o)`);
  }
  diagLog('ocr', `langue ${lang.code} non téléchargée — ${reasons.join(' ; ')}`);
  const reader = appConsentLang();
  const values = {
    language: new Intl.DisplayNames(reader, { type: 'language' }).of(lang.code)!,
    size: (lang.bytes / 2 ** 20).toLocaleString(reader, { maximumFractionDigits: 1 }),
  };
  throw new Error(textIn(reader, OCR_TEXTS, 'ocr.error.language', values));
}

/** The same file in two places. */
function ocrLangUrls(code: OcrLanguage): string[] {
  const path = `@tesseract.js-data/${code}@${VERSION}/4.0.0_best_int/${code}.traineddata.gz`;
  return [`https://cdn.jsdelivr.net/npm/${path}`, `https://unpkg.com/${path}`];
}

function ocrLangFile(dir: string, code: OcrLanguage): string {
  return join(dir, `${code}.traineddata.gz`);
}

async function isInstalled(dir: string, lang: OcrLang): Promise<boolean> {
  const bytes = await readFile(ocrLangFile(dir, lang.code)).catch(() => undefined);
  return bytes !== undefined && matchesPin(lang, bytes);
}

function matchesPin({ bytes: length, sha256 }: OcrLang, bytes: Uint8Array): boolean {
  return bytes.length === length && createHash('sha256').update(bytes).digest('hex') === sha256;
}

async function fetchBytes(url: string, mostBytes: number): Promise<Uint8Array> {
  const response = await systemFetch(url, { signal: AbortSignal.timeout(LANG_FETCH_TIMEOUT_MS) });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return readBody(response, mostBytes); // a longer one cannot be the right file
}
