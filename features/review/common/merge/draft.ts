// The text that two notes give together, as it is proposed: the frame is that of the first.

import { frontmatterBody, frontmatterYaml } from '#vault/common/header/frontmatter.ts';
import { plainHeader } from '#vault/common/header/properties.ts';
import { maskCodeSpans, unmaskCodeSpans } from '#vault/common/links/code-mask.ts';
import { relocateLinks } from '#vault/common/links/relocated-links.ts';
import { similarityTitleOf } from '#vault/common/similarity.ts';
import { isNeverPublished } from '#vault/common/structure/private-notes.ts';
import { type BodyReport, mergeBodies, renderMergeBody } from './body.ts';
import { type HeaderConflict, mergeHeaders } from './header.ts';

export interface NoteText {
  path: string;
  content: string;
}

export interface MergeDraft {
  title: string;
  content: string;
  report: BodyReport & {
    conflicts: HeaderConflict[];
    aliasesAdded: string[];
    /** Only one of the notes may be published: the merged one may not. */
    staysPrivate: boolean;
  };
}

export function buildMergeDraft(
  primary: NoteText,
  secondary: NoteText,
  wishedTitle?: string,
): MergeDraft {
  const [first, second] = [primary, secondary].map(({ content }) =>
    content.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n'),
  ) as [string, string];
  const titles = [
    similarityTitleOf(primary.path, first),
    similarityTitleOf(secondary.path, second),
  ];
  const title = wishedTitle?.trim() || titles[0]!;
  const moved = relocateLinks(second, secondary.path, primary.path);
  const staysPrivate =
    isNeverPublished(primary.path, plainHeader(first)) !==
    isNeverPublished(secondary.path, plainHeader(second));
  const yamls = [frontmatterYaml(first), frontmatterYaml(moved)] as const;
  const header = mergeHeaders(...yamls, title, titles, staysPrivate);
  const body = frontmatterBody(first);
  const merged = mergeBodies(body, renumberFootnotes(frontmatterBody(moved), body));
  const heading = merged.body.title === null ? undefined : title;
  const { yaml, conflicts, aliasesAdded } = header;
  return {
    title,
    content: (yaml === null ? '' : `---\n${yaml}\n---\n`) + renderMergeBody(merged.body, heading),
    report: { ...merged.report, conflicts, aliasesAdded, staysPrivate },
  };
}

const FOOTNOTE = /\[\^([^\]\s]+)\]/g;

/** Footnotes that say something else in the other text get a number of their own. */
function renumberFootnotes(text: string, other: string): string {
  const taken = new Set(Array.from(other.matchAll(FOOTNOTE), ([, label]) => label!));
  if (taken.size === 0) return text;
  const { text: masked, store } = maskCodeSpans(text);
  const own = new Set(Array.from(masked.matchAll(FOOTNOTE), ([, label]) => label!));
  const renamed = new Map<string, string>();
  let number = 0;
  for (const label of own) {
    if (!taken.has(label) || footnote(masked, label) === footnote(other, label)) continue;
    while (taken.has(String(++number)) || own.has(String(number)));
    renamed.set(label, String(number));
  }
  const renumbered = masked.replace(
    FOOTNOTE,
    (_mark, label: string) => `[^${renamed.get(label) ?? label}]`,
  );
  return unmaskCodeSpans({ text: renumbered, store });
}

function footnote(text: string, label: string): string | undefined {
  const start = `[^${label}]:`;
  return text
    .split('\n')
    .find((line) => line.startsWith(start))
    ?.slice(start.length)
    .trim();
}
