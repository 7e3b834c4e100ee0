// Reading the text in pictures, on this machine.

import type { OcrLanguage } from '#base/common/prose/language.ts';

export interface OcrRequest {
  source:
    | {
        kind: 'pdf';
        /** In the vault. */
        rel: string;
        /** From 1. */
        page: number;
      }
    | { kind: 'image'; rel: string };
  /** From one to three. */
  langs: OcrLanguage[];
  /** Of a PDF's page, from 1 to 4: how finely it is drawn before it is read. */
  scale?: number;
}

export interface OcrResult {
  text: string;
  /** In per cent. */
  confidence: number;
  renderMs: number;
  ocrMs: number;
  /** In pixels, of a PDF's page; 0 for an image. */
  width: number;
  height: number;
  /** Of the document. */
  pages: number;
}

export interface OcrLanguageStatus {
  code: OcrLanguage;
  /** To be fetched once. */
  bytes: number;
  installed: boolean;
}

export interface OcrChannels {
  /** Fetches what is missing to read these languages. */
  'ocr:prepare': (langs: OcrLanguage[]) => { ok: true; downloaded: OcrLanguage[] };
  'ocr:langs': () => OcrLanguageStatus[];
  'ocr:recognize': (request: OcrRequest) => OcrResult;
  /** Stops the page under way and all that wait, whoever asked for them. */
  'ocr:cancel': () => { ok: true };
}
