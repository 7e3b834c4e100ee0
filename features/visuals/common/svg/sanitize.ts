// Makes sure that a drawing can run nothing and load nothing. What leaves the whitelist is refused, never
// mended; what stays within it comes back in one form, whatever its quotes and spaces were.

import { orRefusal, refuse, type SanitizeResult } from './refusal.ts';
import { ELEMENTS, EXTERNAL, FORBIDDEN_ELEMENT, LOCAL_REFERENCE, VALUES } from './whitelist.ts';
import {
  decodeEntities,
  escapeAttr,
  escapeXml,
  hasUnsafeCharacter,
  isLongerThan,
} from './xml-text.ts';

export const SANITIZE_LIMITS = { bytes: 524_288, elements: 20_000, depth: 64 } as const;

const START = /<([A-Za-z][A-Za-z0-9]*)(?=[ \t\r\n/>])/y;
const ATTRIBUTE =
  /[ \t\r\n]+([A-Za-z][A-Za-z0-9:_.-]*)[ \t\r\n]*=[ \t\r\n]*(?:"([^"<]*)"|'([^'<]*)')/y;
const START_END = /[ \t\r\n]*(\/?)>/y;
const END = /<\/([A-Za-z][A-Za-z0-9]*)[ \t\r\n]*>/y;
const DECLARATIONS = [
  ['<!--', 'comment'],
  ['<![CDATA[', 'cdata'],
  ['<!DOCTYPE', 'doctype'],
  ['<!ENTITY', 'entity'],
] as const;

export function sanitizeSvg(svg: unknown): SanitizeResult {
  return orRefusal(() => {
    if (typeof svg !== 'string') refuse('not-a-string');
    if (isLongerThan(svg, SANITIZE_LIMITS.bytes)) refuse('too-large');
    return canonicalSvg(svg);
  });
}

interface OpenElement {
  name: string;
  /** Its start tag still waits for its end. */
  isEmpty: boolean;
}

function canonicalSvg(svg: string): string {
  const open: OpenElement[] = [];
  let written = '';
  let elements = 0;
  let at = 0;

  while (at < svg.length) {
    const markup = svg.indexOf('<', at);
    if (markup !== at) {
      const end = markup === -1 ? svg.length : markup;
      readText(svg.slice(at, end));
      at = end;
    } else if (svg[at + 1] === '!' || svg[at + 1] === '?') {
      refuse(declarationAt(svg, at));
    } else if (svg[at + 1] === '/') {
      const [, name] = take(END) ?? refuse('malformed-tag');
      const element = open.pop();
      if (element?.name !== name) refuse('mismatched-tag');
      written += element?.isEmpty ? '/>' : `</${name}>`;
    } else {
      readStartTag();
    }
  }
  if (open.length > 0) refuse('unclosed-element');
  return written === '' ? refuse('empty') : written;

  function take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = at;
    const found = pattern.exec(svg);
    if (found) at = pattern.lastIndex;
    return found;
  }

  function writeInside(markup: string): void {
    const parent = open.at(-1);
    if (parent?.isEmpty) {
      parent.isEmpty = false;
      written += '>';
    }
    written += markup;
  }

  function readText(raw: string): void {
    const parent = open.at(-1);
    const isBlank = /^[ \t\r\n]*$/.test(raw);
    if (!parent) {
      if (!isBlank) refuse('content-outside-root');
      return;
    }
    if (raw.includes(']]>')) refuse('entity-invalid');
    const text = readValue(raw);
    if (ELEMENTS.get(parent.name)!.holdsText) writeInside(escapeXml(text));
    else if (!isBlank) refuse('text-not-allowed');
  }

  function readStartTag(): void {
    const [, name = ''] = take(START) ?? refuse('malformed-tag');
    const parent = open.at(-1);
    if (FORBIDDEN_ELEMENT.test(name)) refuse(`element-forbidden:${name}`);
    if (!ELEMENTS.has(name)) refuse(`element-not-allowed:${name}`);
    if (++elements > SANITIZE_LIMITS.elements) refuse('too-many-elements');
    if (open.length === SANITIZE_LIMITS.depth) refuse('too-deep');
    if (!parent) {
      if (written !== '') refuse('content-outside-root');
      if (name !== 'svg') refuse('not-svg-root');
    } else if (!ELEMENTS.get(parent.name)!.children.includes(name)) {
      refuse(`child-not-allowed:${parent.name}>${name}`);
    }

    let tag = `<${name}`;
    const seen = new Set<string>();
    for (let found = take(ATTRIBUTE); found; found = take(ATTRIBUTE)) {
      const attribute = found[1]!;
      const value = readValue(found[2] ?? found[3]!);
      if (seen.has(attribute)) refuse(`attribute-duplicate:${attribute}`);
      seen.add(attribute);
      checkAttribute(name, attribute, value, !parent);
      tag += ` ${attribute}="${escapeAttr(value)}"`;
    }
    if (!parent && !seen.has('xmlns')) refuse('namespace-missing');
    const [, isClosed] = take(START_END) ?? refuse('malformed-tag');
    writeInside(isClosed ? `${tag}/>` : tag);
    if (!isClosed) open.push({ name, isEmpty: true });
  }
}

function readValue(raw: string): string {
  const text = decodeEntities(raw) ?? refuse('entity-invalid');
  return hasUnsafeCharacter(text) ? refuse('illegal-character') : text;
}

function declarationAt(svg: string, at: number): string {
  if (svg[at + 1] === '?') return 'processing-instruction';
  const start = svg.slice(at, at + 9).toUpperCase();
  return DECLARATIONS.find(([sign]) => start.startsWith(sign))?.[1] ?? 'markup-declaration';
}

function checkAttribute(element: string, name: string, value: string, isRoot: boolean): void {
  if (/^on|^style$|^href$|^xlink|:/i.test(name)) {
    refuse(`attribute-forbidden:${/^style$/i.test(name) ? 'style' : name}`);
  }
  if (name === 'xmlns' && !isRoot) refuse('attribute-forbidden:xmlns');
  if (!ELEMENTS.get(element)!.attributes.has(name)) refuse(`attribute-not-allowed:${name}`);
  const isExternal = name !== 'xmlns' && EXTERNAL.test(value);
  if (isExternal || (/url\(/i.test(value) && !LOCAL_REFERENCE.test(value))) {
    refuse(`url-external:${name}`);
  }
  if (!VALUES.get(name)!.test(value)) refuse(`attribute-invalid:${name}`);
}
