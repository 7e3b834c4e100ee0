import { expect, test } from 'vitest';
import { cleanOcrText } from './engine.ts';
import { imageInfo, rejectImage } from './image-info.ts';
import { reasonIn } from './reasons.ts';
import { parseRecognizeRequest } from './request.ts';
import { OcrCancelledError } from './service.ts';

function png(width: number, height: number, chunk = 'IHDR'): Buffer {
  const bytes = Buffer.alloc(24);
  bytes.write(`\x89PNG\r\n\x1a\n\0\0\0\r${chunk}`, 'latin1');
  bytes.writeUInt32BE(width, 16);
  bytes.writeUInt32BE(height, 20);
  return bytes;
}
const jpeg = (...segments: number[]) => Buffer.from([0xff, 0xd8, ...segments, 0, 0]);
const FRAME = [0, 11, 8, 0, 20, 0, 10, 1];

test.each([
  ['a PNG', png(10, 20), { type: 'png', width: 10, height: 20 }],
  ['one without width', png(0, 20), undefined],
  ['one that begins with another chunk', png(10, 20, 'IDAT'), undefined],
  [
    'a JPEG',
    jpeg(0xff, 0xe0, 0, 4, 1, 1, 0xff, 0xc0, ...FRAME),
    { type: 'jpeg', width: 10, height: 20 },
  ],
  [
    'a progressive one after filling',
    jpeg(0xff, 0xff, 0xc2, ...FRAME),
    { type: 'jpeg', width: 10, height: 20 },
  ],
  ['one that never tells its size', jpeg(0xff, 0xda, ...FRAME), undefined],
  ['one cut short', jpeg(0xff, 0xc0, 0, 11), undefined],
])('%s is known by its first bytes', (_case, bytes, info) => {
  expect(imageInfo(bytes)).toEqual(info);
});

test('pictures too large to unpack are refused with their size', () => {
  expect(rejectImage(png(8000, 6250))).toBeUndefined();
  expect(rejectImage(png(8000, 6251))).toMatch('(8000 × 6251 px)');
  expect(rejectImage(Buffer.alloc((40 << 20) + 1))).toMatch('(maximum 40 Mo)');
  expect(rejectImage(Buffer.from('GIF89a'))).toMatch('(PNG ou JPEG)');
});

const pdf = { kind: 'pdf', rel: ' Scans/Lettre.PDF ', page: 1000 };
const image = { kind: 'image', rel: 'a.jpeg' };

test.each([
  [
    { source: pdf, langs: ['eng', 'fra', 'eng'], scale: 9 },
    { source: { ...pdf, rel: 'Scans/Lettre.PDF' }, langs: ['eng', 'fra'], scale: 4 },
  ],
  [
    { source: image, langs: ['fra'], scale: 2 },
    { source: image, langs: ['fra'] },
  ],
])('a request is taken as it is meant', (request, parsed) => {
  expect(parseRecognizeRequest(request)).toEqual(parsed);
});

test.each([
  [undefined, 'OCR : chemin du document manquant'],
  [{ source: { kind: 'x', rel: 'a' }, langs: [] }, 'OCR : liste de langues invalide'],
  [{ source: pdf, langs: ['fra', 'fra', 'fra', 'fra'] }, 'OCR : liste de langues invalide'],
  [{ source: pdf, langs: ['toString'] }, 'OCR : langue non prise en charge (toString)'],
  [{ source: { ...pdf, rel: 'Scans/.pdf' }, langs: ['fra'] }, 'OCR : ce document n’est pas un PDF'],
  [{ source: { ...pdf, page: '3' }, langs: ['fra'] }, 'OCR : numéro de page invalide'],
  [{ source: { ...pdf, page: 1001 }, langs: ['fra'] }, 'OCR : numéro de page invalide'],
  [
    { source: { ...image, rel: 'a.gif' }, langs: ['fra'] },
    'OCR : seules les images PNG et JPEG sont lues',
  ],
  [{ source: { kind: 'x', rel: 'a' }, langs: ['fra'] }, 'OCR : type de source inconnu'],
])('%j is refused: %s', (request, refusal) => {
  expect(() => parseRecognizeRequest(request)).toThrow(refusal);
});

test.each([
  ['en', rejectImage(png(8000, 6251)), '(8000 × 6251 px)'],
  ['es', 'Page 4 hors du document (3 pages)', 'El documento no tiene página 4 (3 páginas)'],
  ['en', new OcrCancelledError().message, 'The reading of the text was cancelled'],
  ['en', 'Error attempting to read image.', 'The text could not be read'],
] as const)('the reason is told in %s: %s', (language, said, told) => {
  expect(reasonIn(language, said!)).toContain(told);
  expect(reasonIn(language, said!)).not.toMatch(/lecture|hors du/);
});

test('recognised text has one kind of line end and no empty stretches', () => {
  expect(cleanOcrText(' \r\nun \r\n\f\n\n\n\ndeux\t\rtrois\n')).toBe('un\n\ndeux\ntrois');
});
