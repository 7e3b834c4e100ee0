// The mental models that users write themselves: what a form must hold, and the record made from it.

import { plainSlug } from '#base/common/prose/letters.ts';
import type { Firmware } from './models.ts';
import { takesContext } from './template.ts';

export interface FirmwareDraft {
  icon: string;
  name: string;
  category: string;
  source: string;
  oneLiner: string;
  prompt: string;
}

/** The text that says what is missing. */
export type DraftFault =
  `firmware.creator.${'errName' | 'errPunchline' | 'errPrompt' | 'errContext'}`;

const MOST_SLUG_CHARS = 40;

/** `random` lies between 0 and 1. */
export function firmwareOfDraft(
  draft: Readonly<Partial<FirmwareDraft>>,
  random: number,
): { ok: true; firmware: Firmware } | { ok: false; fault: DraftFault } {
  const text = (field: keyof FirmwareDraft) => draft[field]?.trim() ?? '';
  const name = text('name');
  const oneLiner = text('oneLiner');
  const prompt = text('prompt');
  if (!name) return { ok: false, fault: 'firmware.creator.errName' };
  if (!oneLiner) return { ok: false, fault: 'firmware.creator.errPunchline' };
  if (!prompt) return { ok: false, fault: 'firmware.creator.errPrompt' };
  if (!takesContext(prompt)) return { ok: false, fault: 'firmware.creator.errContext' };
  const about = { category: text('category') || 'Décision', source: text('source') || 'Personnel' };
  return {
    ok: true,
    firmware: {
      id: customFirmwareId(name, random),
      name,
      icon: text('icon') || 'brain',
      ...about,
      oneLiner,
      principle: oneLiner,
      why: '',
      example: '',
      when: [],
      pitfalls: [],
      prompt,
      links: [],
    },
  };
}

export function customFirmwareId(name: string, random: number): string {
  const slug = plainSlug(name).slice(0, MOST_SLUG_CHARS);
  return `custom-${slug || 'firmware'}-${random.toString(36).slice(2, 6)}`;
}
