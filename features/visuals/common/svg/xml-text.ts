// Text as it stands in the markup of a drawing.

const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};
const CHARACTERS = new Map(Object.entries(ENTITIES).map(([sign, entity]) => [entity, sign]));

/** What XML does not allow, and the signs that turn the direction of reading around. */
const UNSAFE =
  /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]|[\u202a-\u202e\u2066-\u2069]/u;

export function hasUnsafeCharacter(text: string): boolean {
  return UNSAFE.test(text);
}

/** Words as they enter the markup: nothing else does. */
export function xmlText(text: string): string {
  return escapeXml(stripUnsafe(text).normalize('NFC'));
}

/** One line; a blank that must not break stays, so a number keeps its unit. */
export function cleanText(text: string): string {
  return stripUnsafe(text)
    .normalize('NFC')
    .replace(/[ \t\r\n\f\v]+/g, ' ')
    .trim();
}

function stripUnsafe(text: string): string {
  return hasUnsafeCharacter(text) ? text.replace(new RegExp(UNSAFE, 'gu'), '') : text;
}

export function escapeXml(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);
}

/** For a value in double quotes. */
export function escapeAttr(text: string): string {
  return text.replace(/[&<"]/g, (sign) => ENTITIES[sign]!);
}

/** Undefined when the text names any other entity. */
export function decodeEntities(text: string): string | undefined {
  if (/&(?!(?:amp|lt|gt|quot|apos);)/.test(text)) return undefined;
  return text.replace(/&[a-z]+;/g, (entity) => CHARACTERS.get(entity)!);
}

/** Whether the text takes more bytes than that as UTF-8. */
export function isLongerThan(text: string, bytes: number): boolean {
  return text.length > bytes || new TextEncoder().encode(text).length > bytes;
}

/** For a drawing that `sanitizeSvg` let through. */
export function svgDataUrl(svg: string): string {
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}
