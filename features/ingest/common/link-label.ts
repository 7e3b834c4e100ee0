/** What may stand inside a link. */
export function plainLabel(text: string): string {
  return text.replace(/[[\]|\r\n]/g, ' ').trim();
}
