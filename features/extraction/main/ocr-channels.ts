// Reads the text in scanned pages and images of the vault, on this machine. The only thing fetched is
// what it takes to read a language.

import { stat } from 'node:fs/promises';
import { messageOf } from '#base/common/message-of.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { textIn } from '#contract/texts/lookup.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { OCR_TEXTS } from '../texts/ocr.ts';
import { MAX_OCR_IMAGE_BYTES } from './ocr/image-info.ts';
import { ensureOcrLangs, langStore, ocrLangStatus, parseOcrLangs } from './ocr/langs.ts';
import { reasonIn } from './ocr/reasons.ts';
import { DEFAULT_OCR_SCALE, parseRecognizeRequest } from './ocr/request.ts';
import { createOcrService } from './ocr/service.ts';
import { MAX_PDF_BYTES } from './pdf/limits.ts';

export function registerOcrHandlers(vaultRoot: string, service = createOcrService()): void {
  const store = langStore(userDataPath('ocr', 'tessdata'));

  handleTyped('ocr:langs', () => ocrLangStatus(store));

  handleTyped('ocr:prepare', async (_event, langs) => {
    return { ok: true, downloaded: await ensureOcrLangs(parseOcrLangs(langs), store) };
  });

  handleTyped('ocr:recognize', async (_event, request) => {
    const { signal } = service;
    const { source, langs, scale = DEFAULT_OCR_SCALE } = parseRecognizeRequest(request);
    const path = safeVaultPath(vaultRoot, source.rel);
    const mostBytes = source.kind === 'pdf' ? MAX_PDF_BYTES : MAX_OCR_IMAGE_BYTES;
    if ((await stat(path)).size > mostBytes) {
      const values = { size: mostBytes / 1024 / 1024 };
      throw new Error(textIn(appConsentLang(), OCR_TEXTS, 'ocr.error.tooLarge', values));
    }
    await ensureOcrLangs(langs, store);
    signal.throwIfAborted();
    try {
      return await service.run({ source, scale, path, langs, langPath: store.dir });
    } catch (error) {
      console.warn('[ocr]', messageOf(error));
      throw new Error(reasonIn(appConsentLang(), messageOf(error)));
    }
  });

  handleTyped('ocr:cancel', () => {
    service.cancel();
    return { ok: true };
  });
}
