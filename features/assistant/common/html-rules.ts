// What a page that the assistant makes may not hold: it must load nothing and run nothing. Asked when
// a page is made, and again before it is written.

interface HtmlRule {
  id: string;
  /** What breaks the rule. */
  pattern: RegExp;
  /** The text as this rule sees it. */
  prepare?: (html: string) => string;
}

const HTML_RULES: readonly HtmlRule[] = [
  { id: 'script-tag', pattern: /<script\b/i },
  { id: 'inline-handler', pattern: /[\s"'/]on[a-z]+\s*=/i },
  {
    id: 'javascript-url',
    // Only where a value begins: "JavaScript : les bases" is a title.
    pattern: /(?:^|["'`=(;,])[\s\x00-\x1f]*javascript\s*:/i,
    prepare: withBlanksWritten,
  },
  { id: 'external-url', pattern: /https?:\/\//i, prepare: withoutNamespaces },
  { id: 'protocol-relative-url', pattern: /(?:src|href)\s*=\s*["']?\/\//i },
  { id: 'external-stylesheet', pattern: /<link\b(?:(?!<link\b)[^>])*rel\s*=\s*["']?stylesheet/i },
  { id: 'embedded-frame', pattern: /<(?:iframe|object|embed)\b/i },
  { id: 'css-protocol-relative-url', pattern: /url\(\s*["']?\/\//i },
  { id: 'css-import', pattern: /@import\b/i },
];

/** `violations` are the ids of the broken rules, in their order. */
export function validateHtml(html = ''): { ok: boolean; violations: string[] } {
  const violations = HTML_RULES.filter(({ pattern, prepare }) =>
    pattern.test(prepare ? prepare(html) : html),
  ).map(({ id }) => id);
  return { ok: violations.length === 0, violations };
}

/** `&#9` and `&Tab;` are blanks, which an address may begin with. */
function withBlanksWritten(html: string): string {
  return html.replace(
    /&(?:#0*(?:[0-9]|[12]\d|3[0-2])(?!\d);?|#x0*(?:1?[\da-f]|20)(?![\da-f]);?|tab;|newline;)/gi,
    ' ',
  );
}

/** The address of an XML namespace is a name: nothing is ever loaded from it. */
function withoutNamespaces(html: string): string {
  return html.replace(/(\sxmlns(?::[a-z][\w.-]*)?\s*=\s*)(["'])[^"']*\2/gi, '$1$2$2');
}
