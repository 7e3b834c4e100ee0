// Lets the user's vision model write down what stands in an image.

import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { LLM_EMPTY_RESPONSE } from '#features/models/common/results.ts';
import type { LlmAnswer, LlmImage } from '#features/models/common/types.ts';
import { llmFailureMessage } from '#features/models/page/client.ts';
import { cleanAnswer } from './answer.ts';
import {
  loadNoteImage,
  loadPageImage,
  type PageSource,
  reencodeAsJpeg,
  TranscribeError,
} from './images.ts';

export interface Transcription {
  text: string;
  /** The model that read the image; empty when unknown. */
  model: string;
}

const PAGE_TRANSCRIBE_PROMPT = `Transcribe all the text visible in this page image, verbatim and in reading order.
- Keep the language of the page: never translate, summarise or correct.
- Keep paragraph breaks as blank lines.
- Write mathematical expressions in LaTeX: inline as $…$, standalone equations as $$…$$ on their own lines, chemical formulas as $\\ce{…}$.
- Output ONLY the transcribed text: no commentary, no heading of your own, no code fences. If the page has no readable text, output nothing.`;

const NOTES_TRANSCRIBE_PROMPT = `Transcribe this image of notes (handwritten or printed) into Markdown, in reading order.
- Keep the language of the notes: never translate, summarise, correct or complete.
- Write every mathematical expression in LaTeX: inline as $…$, standalone equations as $$…$$ on their own lines. Write chemical formulas and reactions as $\\ce{…}$.
- Keep the visible structure: headings, bulleted or numbered lists, tables as Markdown tables.
- Write [?] for a word or symbol you cannot read.
- Leave out drawings and figures.
- Output ONLY the Markdown: no commentary, no code fence around the answer. If nothing is readable, output nothing.`;

/** The caller has made sure that the user lets images go to a model. */
export async function transcribePageImage(
  bridge: PageBridge,
  source: PageSource,
): Promise<Transcription> {
  const answer = await askVision(
    bridge,
    PAGE_TRANSCRIBE_PROMPT,
    await loadPageImage(bridge, source),
  );
  if (!answer?.ok) throw new Error(answer?.error || 'Lecture par le modèle vision impossible');
  return { text: cleanAnswer(wholeText(answer)), model: answer.model };
}

/** Fails with a `TranscribeError`, or with the refusal of the call. */
export async function transcribeNoteImage(bridge: PageBridge, rel: string): Promise<Transcription> {
  const image = await loadNoteImage(bridge, rel, reencodeAsJpeg);
  const answer = await askVision(bridge, NOTES_TRANSCRIBE_PROMPT, image);
  if (!answer?.ok) throw new TranscribeError('llm', answer && llmFailureMessage(answer));
  const text = cleanAnswer(wholeText(answer)).trimEnd();
  if (text === '') throw new TranscribeError('empty');
  return { text, model: answer.model };
}

/** Half a page in a note would pass for the whole one. */
function wholeText({ text, code }: LlmAnswer): string {
  if (code && code !== LLM_EMPTY_RESPONSE)
    throw new TranscribeError('llm', llmFailureMessage({ code }));
  return text;
}

function askVision({ llm }: PageBridge, prompt: string, image: LlmImage) {
  return llm?.complete?.({
    origin: 'user',
    tier: 'vision',
    identity: false,
    temperature: 0,
    messages: [{ role: 'user', content: prompt }],
    images: [image],
  });
}
