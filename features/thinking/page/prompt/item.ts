// What the prompt modal runs: every thinking tool in one shape, in the interface language.

import { translate } from '#base/page/i18n.ts';
import { type DecisionAid, renderDecisionAidPrompt } from '../../common/aids.ts';
import type { Firmware } from '../../common/models.ts';
import { renderPartnerOneshot, type ThinkingPartner } from '../../common/partners.ts';
import { fillContext } from '../../common/template.ts';
import { firmwareText, firmwareTextList, partnerText } from '../catalogue.ts';

export interface PromptItem {
  kind: 'firmware' | 'partner' | 'decision' | 'ask-kivo';
  sourceId: string;
  icon: string;
  name: string;
  source?: string;
  oneLiner: string;
  inputHint: string;
  outputHint: string;
  when: readonly string[];
  /** Titles of related notes. */
  links?: readonly string[];
  pitfalls?: readonly string[];
  buildPrompt(text: string): string;
  /** A stance of its own; without one the pinned partner's counts. */
  systemPrompt?: string;
  /** In place of a call with the prompt. */
  execute?(text: string, run: PromptRun): Promise<PromptOutcome>;
}

export interface PromptRun {
  onChunk(text: string): void;
  signal: AbortSignal;
}

export interface PromptOutcome {
  /** Takes the place of what was streamed, when there is any. */
  answer?: string;
  provider?: string;
  model?: string;
  latencyMs?: number;
  /** The answer is shown elsewhere, and the modal has done its part. */
  isElsewhere?: true;
}

export function firmwarePromptItem(model: Firmware): PromptItem {
  const { id, icon, name, oneLiner, source, when, pitfalls, links, prompt } = model;
  return {
    kind: 'firmware',
    sourceId: id,
    icon,
    source,
    links,
    name: firmwareText(id, 'title', name),
    oneLiner: firmwareText(id, 'desc', oneLiner),
    when: firmwareTextList(id, 'when', when),
    pitfalls: firmwareTextList(id, 'pitfalls', pitfalls),
    inputHint: translate('pm.firmware.inputHint'),
    outputHint: translate('pm.firmware.outputHint'),
    buildPrompt: (text) => fillContext(prompt, text),
  };
}

export function partnerPromptItem(partner: ThinkingPartner): PromptItem {
  const { id, icon, description, when, pitfalls, systemPrompt } = partner;
  const name = partnerText(id, 'name', partner.name);
  return {
    kind: 'partner',
    sourceId: id,
    icon,
    name,
    systemPrompt,
    source: translate('pm.partner.source'),
    oneLiner: partnerText(id, 'desc', description),
    when: when.map((item, at) => partnerText(id, `when${at}`, item)),
    pitfalls: pitfalls.map((item, at) => partnerText(id, `pitfalls${at}`, item)),
    inputHint: translate('pm.partner.inputHint'),
    outputHint: translate('pm.partner.outputHint', { role: name.toLowerCase() }),
    buildPrompt: (text) => renderPartnerOneshot(partner, text),
  };
}

/** The aid comes in the interface language. */
export function decisionAidPromptItem(aid: DecisionAid): PromptItem {
  const { id, icon, name, description, inputHint, outputHint, when } = aid;
  return {
    kind: 'decision',
    sourceId: id,
    icon,
    name,
    inputHint,
    outputHint,
    when,
    source: translate('pm.decision.source'),
    oneLiner: description,
    buildPrompt: (text) => renderDecisionAidPrompt(aid, text),
  };
}
