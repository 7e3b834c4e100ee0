// How what somebody typed gets into the prompt of a thinking tool.

const PLACE = '{{context}}';
const NO_CONTEXT_PLACEHOLDER = '(pas de contexte fourni)';

/** Fills the first place; the text goes in as it is, whatever signs it holds. */
export function fillContext(template: string, context: string): string {
  return template.replace(PLACE, () => context.trim() || NO_CONTEXT_PLACEHOLDER);
}

export function takesContext(template: string): boolean {
  return template.includes(PLACE);
}

const MOST_LEAD_IN_CHARS = 200;

/**
 * A prompt for one text as a standing instruction: without its place, and without the line that only
 * announces what stands there.
 */
export function withoutContextPlace(template: string): string {
  const prompt = template.trim();
  const at = prompt.indexOf(PLACE);
  if (at < 0) return prompt;
  const before = prompt
    .slice(0, at)
    .trim()
    .split(/\n{2,}/);
  const last = before.at(-1)?.trim() ?? '';
  if (before.length > 1 && last.length <= MOST_LEAD_IN_CHARS && /[:：]$/.test(last)) before.pop();
  const after = prompt.slice(at + PLACE.length).trim();
  return [before.join('\n\n').trim(), after].filter(Boolean).join('\n\n');
}
