// The role that a conversation is held under, and how a mental model becomes one.

import type { Firmware } from './models.ts';
import { withoutContextPlace } from './template.ts';

export interface ChatRole {
  id: string;
  name: string;
  icon: string;
  oneLiner: string;
  /** Joins the prompts of a turn. */
  systemPromptAddendum: string;
  /** Made by the user. */
  isCustom?: true;
}

const MENTAL_MODEL_ROLE_PREFIX = 'fw-';

const CONVERSATION_RULE =
  "Le contexte arrive par les messages successifs de l'utilisateur. N'exige pas un énoncé unique : travaille avec ce qui vient, et redemande ce qui manque quand il n'y a pas de quoi appliquer le modèle.";
const OWN_PITFALLS =
  "PIÈGES DE CE MODÈLE — ce sont les tiens, pas ceux de l'utilisateur : signale toi-même quand tu tombes dans l'un d'eux.";

/** In French, whatever the interface speaks: it is read by a model. */
export function mentalModelRole(model: Firmware): ChatRole {
  const { id, name, icon, oneLiner, prompt, when, pitfalls, links } = model;
  const noteLinks = filled(links).map((title) => `[[${title}]]`);
  const blocks = [
    `RÔLE — ${name} (modèle mental).`,
    withoutContextPlace(prompt),
    CONVERSATION_RULE,
    listed("QUAND CE MODÈLE S'APPLIQUE :", when),
    listed(OWN_PITFALLS, pitfalls),
    noteLinks.length > 0 &&
      `NOTES DU VAULT — cite ces notes quand elles aident, ne les invente jamais si elles sont absentes : ${noteLinks.join(' · ')}`,
  ];
  return {
    id: mentalModelRoleId(id),
    name,
    icon,
    oneLiner,
    systemPromptAddendum: blocks.filter(Boolean).join('\n\n'),
  };
}

export function mentalModelRoleId(modelId: string): string {
  return MENTAL_MODEL_ROLE_PREFIX + modelId;
}

/** Null for the roles that are no mental model. */
export function modelIdOfRole(roleId: unknown): string | null {
  if (typeof roleId !== 'string' || !roleId.startsWith(MENTAL_MODEL_ROLE_PREFIX)) return null;
  return roleId.slice(MENTAL_MODEL_ROLE_PREFIX.length) || null;
}

function listed(heading: string, items: readonly string[]): string | false {
  const lines = filled(items).map((item) => `- ${item}`);
  return lines.length > 0 && [heading, ...lines].join('\n');
}

function filled(items: readonly string[]): string[] {
  return items.filter((item) => item.trim());
}
