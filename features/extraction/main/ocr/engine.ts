// Reads the text of one picture after the other. Runs in a process of its own, which may be ended at any
// moment.

import { readFile } from 'node:fs/promises';
import type { Worker as Recogniser } from 'tesseract.js';
import type { OcrLanguage } from '#base/common/prose/language.ts';
import type { OcrResult } from '#contract/channels/ocr.ts';
import { rejectImage } from './image-info.ts';
import { createPdfPages } from './pdf-pages.ts';

export interface OcrTask {
  source: { kind: 'image' } | { kind: 'pdf'; page: number };
  /** Of a PDF's page, from 1 to 4. */
  scale: number;
  /** On the disk. */
  path: string;
  langs: OcrLanguage[];
  /** Folder of the languages' data. */
  langPath: string;
}

const LSTM_ONLY = 1; // the only models in the languages' data

/** Preparing a language costs more than reading a page: it is kept until others are asked for. */
export function createOcrEngine() {
  const pdfPages = createPdfPages();
  let prepared: { key: string; recogniser: Recogniser } | undefined;

  async function recogniserFor({ langs, langPath }: OcrTask): Promise<Recogniser> {
    const key = langs.join('+');
    if (prepared?.key === key) return prepared.recogniser;
    await prepared?.recogniser.terminate();
    prepared = undefined;
    prepared = { key, recogniser: await createRecogniser(key, langPath) };
    return prepared.recogniser;
  }

  async function pictureOf({ path, source, scale }: OcrTask) {
    if (source.kind === 'pdf') return pdfPages.draw(path, source.page, scale);
    const data = await readFile(path);
    const refusal = rejectImage(data);
    if (refusal) throw new Error(refusal);
    return { data, width: 0, height: 0, pages: 1 };
  }

  return {
    async run(task: OcrTask): Promise<OcrResult> {
      const start = performance.now();
      const { data: picture, ...size } = await pictureOf(task);
      const renderMs = Math.round(performance.now() - start);
      const recogniser = await recogniserFor(task);
      const begin = performance.now();
      const data = await readEitherWay(recogniser, Buffer.from(picture));
      const ocrMs = Math.round(performance.now() - begin);
      const confidence = Math.round(data.confidence) || 0;
      return { text: cleanOcrText(data.text), confidence, renderMs, ocrMs, ...size };
    },
  };
}

/** A page that lies upside down reads as words of no language. */
const SURE_OF_TEXT = 60;

async function readEitherWay(recogniser: Recogniser, picture: Buffer) {
  // Photographed pages are seldom straight.
  const { data } = await recogniser.recognize(picture, { rotateAuto: true });
  if (data.confidence >= SURE_OF_TEXT || data.text.trim() === '') return data;
  const { data: turned } = await recogniser.recognize(picture, { rotateRadians: Math.PI });
  return turned.confidence > data.confidence ? turned : data;
}

/** No word is corrected: the text can be checked against the picture. */
export function cleanOcrText(text: string): string {
  return text
    .replace(/\r\n?|\f/g, '\n')
    .split('\n')
    .map((line) => line.trimEnd())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

async function createRecogniser(langs: string, langPath: string): Promise<Recogniser> {
  const { createWorker, PSM } = await loadLibrary();
  const recogniser = await new Promise<Recogniser>((resolve, reject) => {
    createWorker(langs, LSTM_ONLY, {
      langPath,
      gzip: true,
      cacheMethod: 'none', // else it leaves copies where the process runs
      errorHandler: reject, // a language that cannot be loaded is told here alone
    }).then(resolve, reject);
  });
  await recogniser.setParameters({ tessedit_pageseg_mode: PSM.AUTO }); // columns stay apart
  return recogniser;
}

async function loadLibrary() {
  try {
    return (await import('tesseract.js')).default;
  } catch (cause) {
    const reason = 'Moteur de lecture du texte absent de cette installation';
    throw new Error(`${reason} (dépendance tesseract.js)`, { cause });
  }
}
