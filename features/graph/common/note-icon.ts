// The little picture that a note wears in the universe: an emoji of its title or header, or an image
// that its header names.

export type NodeIconSpec = { kind: 'emoji'; value: string } | { kind: 'image'; src: string };

const ICON_KEYS = ['icon', 'emoji'];
const IMAGE_KEYS = ['cover', 'banner', 'image', 'thumbnail'];
const IMAGE_SOURCE = /^(?:https?|data|orvane-vault):|\.(?:png|jpe?g|webp|gif|avif|svg)$/i;

const FIRST_PICTOGRAPH = 0x203c;

let segmenter: Intl.Segmenter | undefined;

export function resolveNodeIcon({
  title,
  frontmatter = {},
}: {
  title?: string;
  frontmatter?: Readonly<Record<string, string>>;
}): NodeIconSpec | null {
  const ofTitle = leadingEmoji(title ?? '');
  if (ofTitle) return { kind: 'emoji', value: ofTitle };
  for (const key of ICON_KEYS) {
    const value = headerText(frontmatter, key);
    const emoji = leadingEmoji(value);
    if (emoji) return { kind: 'emoji', value: emoji };
    const src = iconImageSource(value);
    if (src) return { kind: 'image', src };
  }
  for (const key of IMAGE_KEYS) {
    const src = iconImageSource(headerText(frontmatter, key));
    if (src) return { kind: 'image', src };
  }
  return null;
}

/** The address of an image, or its place in the vault; null when the text names none. */
function iconImageSource(value: string): string | null {
  const source = value
    .trim()
    .replace(/^!?\[\[/, '')
    .replace(/\]\]$/, '');
  return IMAGE_SOURCE.test(source) ? source : null;
}

function headerText(frontmatter: Readonly<Record<string, unknown>>, key: string): string {
  const value = Object.hasOwn(frontmatter, key) ? frontmatter[key] : '';
  return typeof value === 'string' ? value.trim() : '';
}

function leadingEmoji(text: string): string | null {
  const start = text.trimStart();
  // Most titles begin with a letter: no need to look closer. Only "1️⃣" and the like begin so early.
  const isKeycap = /^[\ufe0f\u20e3]/.test(start.charAt(1));
  if (start === '' || (start.charCodeAt(0) < FIRST_PICTOGRAPH && !isKeycap)) return null;
  segmenter ??= new Intl.Segmenter();
  const [first] = segmenter.segment(start.slice(0, 40));
  return first && isEmojiGrapheme(first.segment) ? first.segment : null;
}

function isEmojiGrapheme(grapheme: string): boolean {
  if (grapheme.includes('\u20e3') || /^\p{RI}{2}$/u.test(grapheme)) return true;
  return /\p{Extended_Pictographic}/u.test(grapheme) && !/^[©®™]\ufe0f?$/u.test(grapheme);
}
