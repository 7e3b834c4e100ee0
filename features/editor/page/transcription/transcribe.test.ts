import { EditorView } from '@codemirror/view';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import type { LlmCompleteResult, LlmRequest, Shortfall } from '#features/models/common/types.ts';
import { notePathFacet } from '../state.ts';
import { transcribeIntoNote } from './transcribe.ts';
import { transcribePageImage } from './vision.ts';

const LINK = '![scan](assets/scan.png)';

let toasts: Toast[];
let isOn: boolean;
let files: Map<string, Uint8Array>;
let asked: LlmRequest[];
let answer: (request: LlmRequest) => Promise<string> | string;
let shortfall: Shortfall | undefined;
let view: EditorView;

for (const topic of ['toast:info', 'toast:warn', 'toast:error'] as const) {
  eventBus.on(topic, (toast) => toasts.push(toast));
}

beforeEach(() => {
  toasts = [];
  isOn = true;
  files = new Map();
  asked = [];
  answer = () => 'Read text';
  shortfall = undefined;
  globalThis.orvane = {
    settings: { read: async () => ({ privacy: { ocrVisionEnabled: isOn } }) as never },
    vault: {
      readSafe: async () => LINK,
      readBinary: async (path) => {
        const bytes = files.get(path);
        if (!bytes) return { ok: false, reason: 'missing', size: 0, limit: 0 };
        return { ok: true, bytes, size: bytes.length };
      },
    },
    llm: {
      complete: async (request) => {
        asked.push(request);
        const text = await answer(request);
        return { ok: true, text, model: 'eye-1', code: shortfall } as LlmCompleteResult;
      },
    },
  };
});

afterEach(() => {
  view?.destroy();
  globalThis.orvane = undefined;
});

function open(doc: string): void {
  view = new EditorView({
    doc,
    extensions: notePathFacet.of(() => 'F/N.md'),
    parent: document.body,
  });
}

async function picture(type: string, side: number, padding = 0): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(side, side / 2);
  canvas.getContext('2d')!.fillRect(0, 0, 1, 1);
  const bytes = new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer());
  const padded = new Uint8Array(bytes.length + padding); // decoders stop at the image's own end
  padded.set(bytes);
  return padded;
}

const subs = () => toasts.map(({ message, sub }) => sub ?? message);

test('the text lands below its image, though one goes on writing above', async () => {
  files.set('F/assets/scan.png', await picture('image/png', 8));
  open(`a\n\n${LINK}\nb\n\n${LINK}`);
  answer = () => {
    view.dispatch({ changes: { from: 0, insert: 'more\n\n' } });
    return '```markdown\n# Read\n```';
  };
  expect(await transcribeIntoNote(view, 'F/assets/scan.png', LINK, 3)).toBe(true);
  expect(view.state.doc.toString()).toBe(`more\n\na\n\n${LINK}\n\n# Read\n\nb\n\n${LINK}`);
  expect(subs().at(-1)).toContain('eye-1');
  expect(toasts[1]!.key).toBe(toasts[0]!.key); // it no longer says that one is at it
});

test('the words of a private image do not come into a public note without a word', async () => {
  const image = 'Journal/assets/scan.png';
  files.set(image, await picture('image/png', 8));
  open(LINK);
  expect(await transcribeIntoNote(view, image, LINK)).toBe(true);
  expect(subs().at(-1)).toContain('scan.png');
});

test('without the opt-in nothing is read or sent', async () => {
  isOn = false;
  open(LINK);
  expect(await transcribeIntoNote(view, 'F/assets/scan.png', LINK)).toBe(false);
  expect(asked).toEqual([]);
  let anchor: unknown;
  onTestFinished(onPageEvent('orvane:settings-open', (at) => void (anchor = at?.anchor)));
  toasts[0]!.action!.onClick();
  expect(anchor).toBe('privacy');
});

test('an image that is being read is not sent twice', async () => {
  files.set('a.png', await picture('image/png', 8));
  open(LINK);
  const first = transcribeIntoNote(view, 'a.png', LINK);
  expect(await transcribeIntoNote(view, 'a.png', LINK)).toBe(false);
  expect(await first).toBe(true);
  expect(asked).toHaveLength(1);
});

test.each([
  ['a small PNG is sent unchanged', 'image/png', 8, 0, 'image/png', 8],
  ['a heavy PNG becomes a smaller JPEG', 'image/png', 4000, 3_000_000, 'image/jpeg', 2048],
  ['a WebP becomes a JPEG of its size', 'image/webp', 100, 0, 'image/jpeg', 100],
])('%s', async (_case, type, side, padding, sentType, sentSide) => {
  files.set('a', await picture(type, side, padding));
  open(LINK);
  await transcribeIntoNote(view, 'a', LINK);
  const [image] = asked[0]!.images!;
  expect(image!.mediaType).toBe(sentType);
  const sent = await fetch(`data:${sentType};base64,${image!.data}`);
  expect((await createImageBitmap(await sent.blob())).width).toBe(sentSide);
});

test.each([
  ['a HEIC photo', new TextEncoder().encode('\0\0\0\0ftypheic'), 'HEIC'],
  ['a text', new TextEncoder().encode('hello'), 'Format d’image'],
  ['a missing file', undefined, 'introuvable'],
])('%s is refused before anything is sent', async (_case, bytes, message) => {
  if (bytes) files.set('a', bytes);
  open(LINK);
  expect(await transcribeIntoNote(view, 'a', LINK)).toBe(false);
  expect(subs().at(-1)).toContain(message);
  expect(asked).toEqual([]);
});

test('a model that reads nothing leaves the note as it was', async () => {
  files.set('a', await picture('image/png', 8));
  open(LINK);
  answer = () => ' ';
  expect(await transcribeIntoNote(view, 'a', LINK)).toBe(false);
  expect(view.state.doc.toString()).toBe(LINK);
});

test('a text that stopped half-way is not written', async () => {
  files.set('a', await picture('image/png', 8));
  open(LINK);
  shortfall = 'truncated';
  expect(await transcribeIntoNote(view, 'a', LINK)).toBe(false);
  expect(view.state.doc.toString()).toBe(LINK);
  expect(subs().at(-1)).toContain('la fin de la réponse manque');
});

test('a page beyond the end of a PDF says so', async () => {
  const bridge = { vault: { renderPdfPage: async () => null } };
  await expect(transcribePageImage(bridge, { kind: 'pdf', rel: 'a.pdf', page: 9 })).rejects.toThrow(
    'Page non rendue',
  );
});
