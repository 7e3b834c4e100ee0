// PDFs of the vault: filed, read and shown.

import { readdir, readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { cutToBytes } from '#base/common/cut-to-bytes.ts';
import { utcDateIso } from '#base/common/local-date.ts';
import { messageOf } from '#base/common/message-of.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { relJoin, vaultRel } from '#vault/common/paths/vault-path.ts';
import { bytesOf, pathOf } from '#vault/main/channels/checks.ts';
import { knowledgeRootSegment } from '#vault/main/import-names.ts';
import { currentWriteContext, handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { PDF_TEXTS } from '../texts/pdf.ts';
import { MAX_PDF_BYTES } from './pdf/limits.ts';
import { runPdfTask } from './pdf/task.ts';

export function registerPdfHandlers(vaultRoot: string): void {
  handleRegisteredWrite('vault:savePDF', async (_event, filename, sentBytes, knowledgeRoot) => {
    if (typeof filename !== 'string' || filename === '') throw new Error('filename required');
    const folder = vaultRel(knowledgeRootSegment(knowledgeRoot), 'Sources/PDF');
    const bytes = bytesOf(sentBytes);
    refuseHeavyPdf(bytes.length);
    const stored = await findStoredPdf(vaultRoot, folder, bytes);
    if (stored) return { path: stored, size: bytes.length };
    const wanted = relJoin(folder, pdfFileName(filename, utcDateIso()));
    const { path } = await getWriteRegistry(vaultRoot).createUnique(
      wanted,
      bytes,
      currentWriteContext(),
    );
    return { path, size: bytes.length };
  });

  handleTyped('vault:renderPdfPage', (_event, sentPath, sentPage, sentScale) =>
    inWindowLanguage(async () => {
      const path = safeVaultPath(vaultRoot, sentPath);
      refuseHeavyPdf((await stat(path)).size);
      const page = Number.isFinite(sentPage) ? Math.max(1, Math.floor(Number(sentPage))) : 1;
      const isScale = typeof sentScale === 'number' && sentScale > 0;
      const scale = isScale ? Math.min(Math.max(sentScale, 0.5), 3) : 2;
      return runPdfTask({ path, kind: 'page', page, scale });
    }),
  );
  handleTyped('vault:parsePDF', (_event, path) =>
    inWindowLanguage(async () =>
      runPdfTask({ path: await lightPdf(vaultRoot, path), kind: 'text' }),
    ),
  );
  handleTyped('vault:extractPDFImages', (_event, path) =>
    inWindowLanguage(async () =>
      runPdfTask({ path: await lightPdf(vaultRoot, path), kind: 'images' }),
    ),
  );
}

/** Pages show why it failed. */
async function inWindowLanguage<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    const language = appConsentLang();
    const reason = Object.values(PDF_TEXTS).find(({ fr }) => messageOf(error).startsWith(fr));
    if (!reason || language === 'fr') throw error;
    throw new Error(reason[language], { cause: error });
  }
}

async function lightPdf(vaultRoot: string, sentPath: unknown): Promise<string> {
  const path = safeVaultPath(vaultRoot, pathOf(sentPath));
  if ((await stat(path)).size > MAX_PDF_BYTES) {
    throw new Error('PDF trop volumineux (maximum 50 Mo)');
  }
  return path;
}

/** The PDF of the folder that holds the same bytes, under whatever name. */
async function findStoredPdf(
  vaultRoot: string,
  folder: string,
  bytes: Uint8Array,
): Promise<string | undefined> {
  const place = safeVaultPath(vaultRoot, folder);
  const entries = await readdir(place, { withFileTypes: true }).catch(() => []);
  for (const entry of entries) {
    if (!entry.isFile() || !/\.pdf$/i.test(entry.name)) continue;
    const file = join(place, entry.name);
    const found = await stat(file).catch(() => undefined);
    if (found?.size !== bytes.length) continue;
    const known = await readFile(file).catch(() => undefined); // an unreadable one is no twin
    if (known?.equals(bytes)) return relJoin(folder, entry.name);
  }
  return undefined;
}

function refuseHeavyPdf(bytes: number): void {
  if (bytes <= MAX_PDF_BYTES) return;
  const size = Math.round(bytes / 1024 / 1024);
  throw new Error(`PDF trop volumineux : ${size} Mo (maximum 50 Mo)`);
}

/** `date` is the day on which it was uploaded. */
function pdfFileName(filename: string, date: string): string {
  const name = filename.replace(/[/\\:*?"<>|]+/g, '_').replace(/\.pdf$/i, '');
  return `${date}-${cutToBytes(name, 220)}.pdf`;
}
